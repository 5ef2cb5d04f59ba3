import type * as phones from './links'

export const links: typeof phones.links = { open: () => {} }
