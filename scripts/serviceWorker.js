/**
 * Keeps the page's files, so that it opens without a network. The build writes `build` in front of this text: its name,
 * the text of its index, and the paths of its files, whose names change with their content.
 */
/* global build */

addEventListener('install', (event) => event.waitUntil(keepFiles()))
addEventListener('activate', (event) => event.waitUntil(forgetOldBuilds()))
addEventListener('fetch', (event) => {
  const { request } = event
  const { origin, pathname } = new URL(request.url)
  // Everything else is a call to the server.
  if (request.method !== 'GET' || origin !== location.origin) return
  if (request.destination === 'document' && pathname === '/') event.respondWith(index())
  else if (/^\/(_expo|assets)\//.test(pathname)) event.respondWith(file(request))
})

async function keepFiles() {
  const cache = await caches.open(build.name)
  await cache.addAll(build.files)
  await skipWaiting()
}

/** A page of the former build may still be open, and need its files. */
async function forgetOldBuilds() {
  const names = await caches.keys()
  await Promise.all(names.slice(0, -2).map((name) => caches.delete(name)))
}

function index() {
  return new Response(build.index, { headers: { 'content-type': 'text/html; charset=utf-8' } })
}

async function file(request) {
  return (await caches.match(request)) ?? fetch(request)
}
