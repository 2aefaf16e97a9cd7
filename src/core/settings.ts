import { store } from '@/platform/store'

// The build's settings. Each can be set at build time by the variable named; in development they point at the
// stand-in servers that `npm start` brings along.

const local = (path: string) => `${location.origin}/servers/${path}`

const servers = {
  release: import.meta.env.VITE_SERVER_RELEASE || local('main'),
  test: import.meta.env.VITE_SERVER_TEST || local('test'),
  training: import.meta.env.VITE_SERVER_TRAINING || local('training'),
}

export const settings = {
  /** Time-outs in milliseconds: every ordinary request; order creation and the requests that name it. */
  isTimeOut: 30_000,
  isLongTimeOut: 40_000,
  qdrServerUrlRelease: servers.release,
  qdrServerUrlBeta: servers.test,
  qdrServerUrlTraining: servers.training,
  /** The back-end's base address, as chosen on this phone. */
  get serverUrl() {
    return store.get('SURL') ?? servers.release
  },
}
