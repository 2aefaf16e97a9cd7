import type { CapacitorConfig } from '@capacitor/cli'
import { loadEnv } from 'vite'
import { dependencies } from './package.json'

const settings = loadEnv('production', process.cwd())

const config: CapacitorConfig = {
  appId: 'com.quendry.app',
  appName: 'Quendry',
  webDir: 'dist',
  // Only hidden screens use speech recognition. A store may refuse an app that asks for the microphone without need.
  includePlugins: Object.keys(dependencies).filter(name => name !== '@capgo/capacitor-speech-recognition'),
  android: {
    // Lets the app show pictures from servers with `http:`. The page itself counts as `https:`.
    allowMixedContent: Object.values(settings).some(address => address.startsWith('http:')),
  },
  plugins: {
    // Push messages change the number on the app's icon without this plugin. If the plugin stored the number, it would
    // restore an old one at the next start.
    Badge: { persist: false },
    // The servers don't support CORS, and send the login's token in a response header.
    CapacitorHttp: { enabled: true },
    CapacitorWechat: { appId: settings.VITE_WECHAT_APP_ID, universalLink: settings.VITE_WECHAT_LINK },
    LiveUpdate: {
      // With an empty key, the app installs no package. Without a key, it would install any.
      publicKey: settings.VITE_UPDATE_KEY ?? '',
      // A new package must start within this time. Otherwise the next start goes back to the old one.
      readyTimeout: 30_000,
      autoBlockRolledBackBundles: true,
      autoDeleteBundles: true,
    },
    LocalNotifications: { smallIcon: 'notification', iconColor: '#d8232a' },
    SplashScreen: { launchShowDuration: 1000 },
    // The text is dark, because the white headers of the screens reach up beneath it.
    SystemBars: { style: 'LIGHT', insetsHandling: 'native', initialViewportFitValueHint: 'cover' },
  },
}

export default config
