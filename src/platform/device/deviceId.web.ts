import type * as phones from './deviceId'
import { randomUUID } from '../uuid'

const NAME = 'deviceId'

export const getDeviceId: typeof phones.getDeviceId = async () => {
  const id = localStorage.getItem(NAME) ?? randomUUID()
  localStorage.setItem(NAME, id)
  return id
}
