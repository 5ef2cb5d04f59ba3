import type * as phones from './deviceFacts'

export const deviceFacts: typeof phones.deviceFacts = {
  appVersion: '1.0.0',
  system: 'Node',
  systemVersion: process.version,
  model: '',
  getUniqueId: async () => 'node',
}
