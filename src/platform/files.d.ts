/// <reference lib="dom.asynciterable" />

/** The bundler's names for packaged files: an address in the browser, a number on phones. */
declare module '*.db' {
  const file: string | number
  export default file
}

declare module '*.wasm' {
  const address: string
  export default address
}

declare module '*/sqlite3-node.mjs' {
  export { default } from '@sqlite.org/sqlite-wasm'
}

/** Leaves `sqlite3InitModule` in `globalThis`. */
declare module '*/sqlite3.js' {}

declare module '*.png' {
  const image: number
  export default image
}

/** Only workers have it. */
interface FileSystemFileHandle {
  createSyncAccessHandle(): Promise<{ write(bytes: Uint8Array, options: { at: number }): number; close(): void }>
}

declare module '@pendo/agent' {
  interface Agent {
    identify(session: { visitor: object; account: object }): void
    track(event: string): void
  }
  export function initialize(options: object): Promise<Agent>
}

declare module 'rn-pendo-sdk/plugin/build/consts' {
  /** As Gradle names it. */
  export const DEFAULT_PENDO_REPO: string
}
