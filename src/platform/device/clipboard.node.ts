import type * as phones from './clipboard'

export const clipboard: typeof phones.clipboard = { write: async () => {} }
