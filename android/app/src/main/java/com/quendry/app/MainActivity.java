package com.quendry.app;

import android.os.Bundle;
import androidx.activity.EdgeToEdge;
import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {

    @Override
    protected void onCreate(Bundle savedInstanceState) {
        registerPlugin(PhonePlugin.class);
        registerPlugin(AlipayPlugin.class);
        super.onCreate(savedInstanceState);
        // Draws the app behind the system's bars, as newer versions of Android do by default.
        EdgeToEdge.enable(this);
    }
}
