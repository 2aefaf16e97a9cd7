import type { CapacitorConfig } from '@capacitor/cli'
import { loadEnv } from 'vite'

const config: CapacitorConfig = {
  appId: 'com.quendry.app',
  appName: 'Quendry',
  webDir: 'dist',
  plugins: {
    // The servers know no CORS, and the login's token comes in a response header.
    CapacitorHttp: { enabled: true },
    LiveUpdate: {
      // With an empty key no package is installed; without any, all would be.
      publicKey: loadEnv('production', process.cwd()).VITE_UPDATE_KEY ?? '',
      // So long a package has to start; the next start is without it.
      readyTimeout: 30_000,
      autoBlockRolledBackBundles: true,
      autoDeleteBundles: true,
    },
    SplashScreen: { launchShowDuration: 1000, backgroundColor: '#ffffff' },
    // Dark text on the white of the screens' headers.
    StatusBar: { style: 'LIGHT', backgroundColor: '#ffffff', overlaysWebView: false },
  },
}

export default config
