import Capacitor

class MainViewController: CAPBridgeViewController {
    override func capacitorDidLoad() {
        bridge?.registerPluginInstance(PhonePlugin())
        bridge?.registerPluginInstance(AlipayPlugin())
    }
}
