import type { CapacitorConfig } from '@capacitor/cli'
import { loadEnv } from 'vite'
import { dependencies } from './package.json'

const settings = loadEnv('production', process.cwd())

const config: CapacitorConfig = {
  appId: 'com.quendry.app',
  appName: 'Quendry',
  webDir: 'dist',
  // Only hidden screens listen, and a store may refuse an app that asks for the microphone for nothing.
  includePlugins: Object.keys(dependencies).filter(name => name !== '@capgo/capacitor-speech-recognition'),
  android: {
    // The page itself counts as `https:`, and would get no picture from a server without.
    allowMixedContent: Object.values(settings).some(address => address.startsWith('http:')),
  },
  plugins: {
    // Push messages change the number without it: at the next start it would set its old one.
    Badge: { persist: false },
    // The servers know no CORS, and the login's token comes in a response header.
    CapacitorHttp: { enabled: true },
    CapacitorWechat: { appId: settings.VITE_WECHAT_APP_ID, universalLink: settings.VITE_WECHAT_LINK },
    LiveUpdate: {
      // With an empty key no package is installed; without any, all would be.
      publicKey: settings.VITE_UPDATE_KEY ?? '',
      // So long a package has to start; the next start is without it.
      readyTimeout: 30_000,
      autoBlockRolledBackBundles: true,
      autoDeleteBundles: true,
    },
    LocalNotifications: { smallIcon: 'notification', iconColor: '#d8232a' },
    SplashScreen: { launchShowDuration: 1000 },
    // Dark text on the white of the screens' headers, which reach up beneath it.
    SystemBars: { style: 'LIGHT', insetsHandling: 'native', initialViewportFitValueHint: 'cover' },
  },
}

export default config
