import Capacitor
import CoreTelephony
import UIKit

/// Tells what no npm package tells about the phone. src/platform/phone.ts describes the methods.
@objc(PhonePlugin)
class PhonePlugin: CAPPlugin, CAPBridgedPlugin {
    let identifier = "PhonePlugin"
    let jsName = "Phone"
    let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "getGeneration", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "getBadge", returnType: CAPPluginReturnPromise)
    ]

    @objc func getGeneration(_ call: CAPPluginCall) {
        let telephony = CTTelephonyNetworkInfo()
        let card = telephony.dataServiceIdentifier ?? ""
        let technology = telephony.serviceCurrentRadioAccessTechnology?[card]
        call.resolve(technology.map { ["generation": generation(of: $0)] } ?? [:])
    }

    private func generation(of technology: String) -> String {
        switch technology {
        case CTRadioAccessTechnologyGPRS, CTRadioAccessTechnologyEdge, CTRadioAccessTechnologyCDMA1x: return "2G"
        case CTRadioAccessTechnologyLTE: return "4G"
        case CTRadioAccessTechnologyNRNSA, CTRadioAccessTechnologyNR: return "5G"
        default: return "3G"
        }
    }

    @objc func getBadge(_ call: CAPPluginCall) {
        DispatchQueue.main.async {
            call.resolve(["count": UIApplication.shared.applicationIconBadgeNumber])
        }
    }
}
