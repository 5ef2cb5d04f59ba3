import type * as phones from './deviceFacts'

export const deviceFacts: typeof phones.deviceFacts = {
  appVersion: '1.0.0',
  buildNumber: '1',
  system: 'Node',
  systemVersion: process.version,
  model: '',
  isTablet: false,
  getFontScale: () => 1,
  getUniqueId: async () => 'node',
}
