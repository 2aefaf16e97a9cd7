package com.quendry.app;

import com.alipay.sdk.app.PayTask;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;

/** Pays an order with Alipay's library, and returns the status code of the payment. */
@CapacitorPlugin(name = "Alipay")
public class AlipayPlugin extends Plugin {

    @PluginMethod
    public void pay(PluginCall call) {
        String order = call.getString("order");
        // The library blocks its thread until the user has paid.
        new Thread(() -> {
            String status = new PayTask(getActivity()).payV2(order, true).get("resultStatus");
            call.resolve(new JSObject().put("status", status));
        }).start();
    }
}
