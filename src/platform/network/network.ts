import { addNetworkStateListener, getNetworkStateAsync, NetworkStateType } from 'expo-network'
import { Platform } from 'react-native'

/** As far as the device can tell: whether the server answers is another matter. */
export interface NetworkState {
  isConnected: boolean
  type: 'wifi' | 'other'
}

type Listener = (state: NetworkState) => void

const listeners = new Set<Listener>()
let watching = false
let replaced: NetworkState | undefined

export async function getNetworkState(): Promise<NetworkState> {
  return replaced ?? read(await getNetworkStateAsync())
}

/** Calls the listener at each change, until the function that it gives is called. */
export function onNetworkChange(listener: Listener): () => void {
  // The library is asked once and for all: when its last listener has gone, iOS never reports again.
  if (!watching) addNetworkStateListener((state) => tell(read(state)))
  watching = true
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** For tests. */
export function replaceNetworkState(state: NetworkState) {
  replaced = state
  tell(state)
}

function tell(state: NetworkState) {
  for (const listener of listeners) listener(state)
}

/** `npm start` serves the page and plays its server on the same computer, which needs no network for that. */
const isServedHere = globalThis.document?.location.hostname === '127.0.0.1'

/** Browsers don't tell Wi-Fi from other networks: there each counts as Wi-Fi. */
export const canTellWifi = Platform.OS !== 'web'

function read({ isConnected, type }: Awaited<ReturnType<typeof getNetworkStateAsync>>): NetworkState {
  const isWifi = !canTellWifi || type === NetworkStateType.WIFI
  return { isConnected: Boolean(isConnected) || isServedHere, type: isWifi ? 'wifi' : 'other' }
}
