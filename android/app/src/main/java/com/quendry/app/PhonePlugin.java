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

/** What no package tells of the phone; src/platform/phone.ts describes it. */
@CapacitorPlugin(name = "Phone")
public class PhonePlugin extends Plugin {

    /** Shows letters in a size that the user has just chosen: the web view reads the size only when it is made. */
    @Override
    protected void handleOnConfigurationChanged(Configuration configuration) {
        bridge.getWebView().getSettings().setTextZoom(Math.round(100 * configuration.fontScale));
    }

    @PluginMethod
    public void getGeneration(PluginCall call) {
        call.resolve(new JSObject().put("generation", generation()));
    }

    /** Whoever asks the telephony service needs a permission that reads as one to make calls. */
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

    /** Firebase leaves its number among the app's texts when it is built with google-services.json. */
    @PluginMethod
    public void canReceivePush(PluginCall call) {
        Context app = getContext();
        int number = app.getResources().getIdentifier("google_app_id", "string", app.getPackageName());
        call.resolve(new JSObject().put("value", number != 0));
    }
}
