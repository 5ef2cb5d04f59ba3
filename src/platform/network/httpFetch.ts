import { fetch as send, type FetchRequestInit } from 'expo/fetch'

type Reply = Pick<Response, 'status' | 'ok' | 'headers' | 'body' | 'type'>

/** Phones and browser. React Native's own fetch would hold the whole reply in memory. */
export function fetch(url: string, request: FetchRequestInit): Promise<Reply> {
  // A photo that was drawn on keeps its address, so the browser must not answer with what it knows.
  return send(url, { ...request, cache: 'no-store' } as FetchRequestInit)
}
