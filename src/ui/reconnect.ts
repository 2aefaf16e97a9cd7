import { onScopeDispose } from 'vue'
import { isCutOff } from '@/core/server/request'
import { onConnected } from '@/platform/network'

/** For what shows a failure: where only the connection was missing, it is tried again once the phone has one. */
export const useReconnect = (failure: () => string, retry: () => void) =>
  onScopeDispose(onConnected(() => isCutOff(failure()) && retry()))
