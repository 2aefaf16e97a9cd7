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
        // Newer versions of Android do so by themselves.
        EdgeToEdge.enable(this);
    }
}
