import type * as phones from './network'

export const canTellWifi: typeof phones.canTellWifi = true

let state: phones.NetworkState = { isConnected: true, type: 'wifi' }

export const getNetworkState: typeof phones.getNetworkState = async () => state

export const replaceNetworkState: typeof phones.replaceNetworkState = (next) => {
  state = next
}

export const onNetworkChange: typeof phones.onNetworkChange = () => () => {}
