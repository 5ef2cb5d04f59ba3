/** Ends a call with a status and a text. */
export class Failure extends Error {
  constructor(
    readonly status: number,
    text: string,
  ) {
    super(text)
  }
}

/** Ends a call without any reply. */
export class ConnectionCut extends Error {}

export function reply(body: string | Uint8Array, contentType: string, status = 200): Response {
  const bytes = typeof body === 'string' ? Buffer.from(body) : body
  const headers = { 'content-type': contentType, 'content-length': String(bytes.length) }
  return new Response(bytes as BodyInit, { status, headers })
}

export const json = (value: unknown) => reply(JSON.stringify(value), 'application/json')
export const text = (value: string, status?: number) => reply(value, 'text/plain; charset=utf-8', status)

/** The key `r` of the query names the route; addresses without it go by their path. */
export function routeOf(url: string): string {
  const { pathname, searchParams } = new URL(url)
  return searchParams.get('r') ?? pathname
}

/** The parts of a multipart form by name. React Native's types hide that a form can be read. */
export async function readForm(request: Request): Promise<Map<string, string | Blob>> {
  return new Map((await request.formData()) as unknown as Iterable<[string, string | Blob]>)
}
