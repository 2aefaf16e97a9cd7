import { onScopeDispose } from 'vue'
import { isConnectionFailureText } from '@/core/server/request'
import { onConnected } from '@/platform/network'

/** Calls `retry` when the phone is connected again, if only the missing connection has caused the failure. */
export const useRetryOnReconnect = (failure: () => string, retry: () => void) =>
  onScopeDispose(onConnected(() => isConnectionFailureText(failure()) && retry()))
