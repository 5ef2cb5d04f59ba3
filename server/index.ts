import { fillDemo, fillSeason } from './demo/demoShows'
import { serveFile } from './files'
import { Folder } from './folder'
import { listen } from './listen'
import { LocalServer } from './localServer'

const { CONTROLS, DATA, PORT, SEASON, SSO = '' } = process.env

/** The browser keeps data by address, so it is always the same. */
const port = Number(PORT || 4180)
const folder = DATA ? new Folder(DATA) : null
const fill = SEASON ? fillSeason : fillDemo

const server = new LocalServer({
  fill: (state) => void (folder?.load(state) || fill(state)),
  settings: { singleSignOn: SSO },
  withControls: Boolean(CONTROLS),
})

async function answer(request: Request): Promise<Response> {
  if (!server.isCall(request.url)) return serveFile('dist/page', request)
  const response = await server.handle(request)
  folder?.save(server.state)
  return response
}

listen(answer, port).then(
  () => {
    console.log(`Marlowen is ready: http://127.0.0.1:${port}`)
    console.log('Sign in as demo@example.com with the password demo')
  },
  (error) => {
    const taken = `Port ${port} is taken. Is Marlowen running already? Else choose another port: PORT=4181 npm start`
    console.error(error.code === 'EADDRINUSE' ? taken : error)
    process.exitCode = 1
  },
)
