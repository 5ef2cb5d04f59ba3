import { createServer, type IncomingMessage, type Server } from 'node:http'
import { Readable } from 'node:stream'
import { buffer } from 'node:stream/consumers'
import type { ReadableStream } from 'node:stream/web'
import { ConnectionCut, text } from './messages'

export type Handler = (request: Request) => Promise<Response>

/** The page of `npm run dev` comes from an address of its own. */
const openToDevelopment = {
  'access-control-allow-origin': 'http://localhost:8081',
  'access-control-allow-headers': 'authorization, content-type',
}

/** Serves the handler on this machine only. Port 0 takes a free one. */
export function listen(handler: Handler, port: number): Promise<Server> {
  const server = createServer(async (message, reply) => {
    if (message.method === 'OPTIONS') return void reply.writeHead(204, openToDevelopment).end()
    const response = await readRequest(message).then(handler).catch(answerFailure)
    if (!response) return void message.socket.destroy()
    reply.writeHead(response.status, { ...Object.fromEntries(response.headers), ...openToDevelopment })
    if (response.body) Readable.fromWeb(response.body as ReadableStream).pipe(reply)
    else reply.end()
  })
  return new Promise((resolve, reject) => {
    server.once('error', reject)
    server.listen(port, '127.0.0.1', () => resolve(server))
  })
}

/** Without an answer the connection is cut. */
function answerFailure(error: unknown): Response | null {
  if (error instanceof ConnectionCut) return null
  console.error(error)
  return text('The server has failed.', 500)
}

/** With the whole body: who gets an answer while still sending a photo takes the connection for broken. */
async function readRequest(message: IncomingMessage): Promise<Request> {
  const { method = 'GET', headers, url } = message
  const body = method === 'GET' || method === 'HEAD' ? undefined : await buffer(message)
  return new Request(`http://${headers.host}${url}`, { method, headers: headers as Record<string, string>, body })
}
