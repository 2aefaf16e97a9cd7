import type { CapacitorConfig } from '@capacitor/cli'

const config: CapacitorConfig = {
  appId: 'com.quendry.app',
  appName: 'Quendry',
  webDir: 'dist',
  android: { adjustMarginsForEdgeToEdge: 'auto' },
  plugins: {
    // The servers know no CORS, and the login's token comes in a response header.
    CapacitorHttp: { enabled: true },
    // From Android 15 on the keyboard would cover the lower half of every form.
    Keyboard: { resizeOnFullScreen: true },
    SplashScreen: { launchShowDuration: 1000, backgroundColor: '#ffffff' },
    // Dark text on the white of the screens' headers.
    StatusBar: { style: 'LIGHT', backgroundColor: '#ffffff', overlaysWebView: false },
  },
}

export default config
