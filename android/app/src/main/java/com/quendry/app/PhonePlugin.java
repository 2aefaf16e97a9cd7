package com.quendry.app;

import android.content.Context;
import android.content.res.Configuration;
import android.net.ConnectivityManager;
import android.net.NetworkInfo;
import android.telephony.TelephonyManager;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;

/** Tells what no npm package tells about the phone. src/platform/phone.ts describes the methods. */
@CapacitorPlugin(name = "Phone")
public class PhonePlugin extends Plugin {

    /** Applies a new text size of the phone. By itself, the web view reads the size only when it is created. */
    @Override
    protected void handleOnConfigurationChanged(Configuration configuration) {
        bridge.getWebView().getSettings().setTextZoom(Math.round(100 * configuration.fontScale));
    }

    @PluginMethod
    public void getGeneration(PluginCall call) {
        call.resolve(new JSObject().put("generation", generation()));
    }

    /**
     * Returns the generation of the mobile network, such as "4G". The telephony service would tell it, too, but needs a
     * permission that users read as one to make calls.
     */
    @SuppressWarnings("deprecation")
    private String generation() {
        ConnectivityManager networks = (ConnectivityManager) getContext().getSystemService(Context.CONNECTIVITY_SERVICE);
        NetworkInfo mobile = networks.getNetworkInfo(ConnectivityManager.TYPE_MOBILE);
        switch (mobile == null ? TelephonyManager.NETWORK_TYPE_UNKNOWN : mobile.getSubtype()) {
            case TelephonyManager.NETWORK_TYPE_GSM:
            case TelephonyManager.NETWORK_TYPE_GPRS:
            case TelephonyManager.NETWORK_TYPE_EDGE:
            case TelephonyManager.NETWORK_TYPE_CDMA:
            case TelephonyManager.NETWORK_TYPE_1xRTT:
                return "2G";
            case TelephonyManager.NETWORK_TYPE_UMTS:
            case TelephonyManager.NETWORK_TYPE_TD_SCDMA:
            case TelephonyManager.NETWORK_TYPE_HSDPA:
            case TelephonyManager.NETWORK_TYPE_HSUPA:
            case TelephonyManager.NETWORK_TYPE_HSPA:
            case TelephonyManager.NETWORK_TYPE_HSPAP:
            case TelephonyManager.NETWORK_TYPE_EVDO_0:
            case TelephonyManager.NETWORK_TYPE_EVDO_A:
            case TelephonyManager.NETWORK_TYPE_EVDO_B:
            case TelephonyManager.NETWORK_TYPE_EHRPD:
                return "3G";
            case TelephonyManager.NETWORK_TYPE_LTE:
                return "4G";
            case TelephonyManager.NETWORK_TYPE_NR:
                return "5G";
            default:
                return null;
        }
    }

    /** Tells whether the app was built with google-services.json. Firebase then adds its id to the app's texts. */
    @PluginMethod
    public void canReceivePush(PluginCall call) {
        Context app = getContext();
        int number = app.getResources().getIdentifier("google_app_id", "string", app.getPackageName());
        call.resolve(new JSObject().put("value", number != 0));
    }
}
