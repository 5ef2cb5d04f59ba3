import { vi } from 'vitest'
import type { LocalServer } from '../../server/localServer'
import { routeOf } from '../../server/messages'
import type { SqlRow, SqlValue } from '../../src/platform/sqliteTypes'

type Client = typeof import('./client')

/** The application on a phone or tablet, with a database, files and a store of its own. */
export async function startDevice(server: LocalServer, name = 'phone'): Promise<Device> {
  vi.resetModules()
  return new Device(await import('./client'), server, name)
}

export class Device {
  /** Routes of the calls that the server has got. */
  calls: string[] = []
  private held: { route: string; released: Promise<void> } | undefined

  constructor(
    readonly client: Client,
    readonly server: LocalServer,
    name: string,
  ) {
    client.replaceSetting('AUTH_URL', 'http://server/')
    client.deviceFacts.getUniqueId = async () => name
    client.replaceNetwork(async (request) => {
      const route = routeOf(request.url)
      this.calls.push(route)
      const response = await server.handle(request)
      if (this.held?.route === route) await this.held.released
      return response
    })
  }

  get state() {
    return this.client.store.getState()
  }

  async signIn(email = 'demo@example.com') {
    const { signInWithPassword, store, syncPerms } = this.client
    await store.dispatch(signInWithPassword(email, 'demo'))
    await store.dispatch(syncPerms())
  }

  /** Makes the show the selected one and synchronises it. */
  async open(showId: number) {
    await this.client.store.dispatch(this.client.selectEpisodic(showId))
    await this.sync()
  }

  async sync(auto = false) {
    const { store, syncEpisodic, SyncStatus } = this.client
    await store.dispatch(syncEpisodic(this.state.episodics[this.state.selectedEpisodic!]!, auto))
    return SyncStatus[this.state.episodicSync.status]
  }

  /** The open dialog, which the user then closes. */
  readDialog(): string | undefined {
    const { title, message } = this.state.rootModal
    this.client.store.dispatch(this.client.closeRootModal())
    return title && `${title}: ${message}`
  }

  /** The server's next replies to this route stay on their way until the function that this gives is called. */
  hold(route: string): () => void {
    let release!: () => void
    this.held = { route, released: new Promise((resolve) => (release = resolve)) }
    return release
  }

  async read(sql: string, values?: SqlValue[]): Promise<SqlRow[]> {
    return (await this.client.getManager()).query(sql, values)
  }

  /** Adds a row as the user and gives its local id. */
  async add(table: string, row: object): Promise<string> {
    const { createdBy, entitiesByTable, search, startTransaction } = this.client
    const Entity = entitiesByTable.get(table) as unknown as new (record: object) => { id: string }
    return startTransaction(async (manager) => {
      const { id } = await manager.save(new Entity({ ...row, ...createdBy(this.state.user.id!) }))
      await new search.SearchRepository(manager).afterInsert(table, [id], [])
      return id
    })
  }

  async change(table: string, id: SqlValue, values: object) {
    const { changedBy, entitiesByTable, startTransaction } = this.client
    const Entity = entitiesByTable.get(table) as unknown as new (record: object) => object
    await startTransaction((manager) =>
      manager.save(new Entity({ id, ...values, ...changedBy(this.state.user.id!) })),
    )
  }

  async remove(className: string, id: SqlValue, byProduction = false) {
    const { DeletedRepository, startTransaction } = this.client
    await startTransaction((manager) =>
      new DeletedRepository(manager).destroyAll(className, [id as string], this.state.user.id!, byProduction),
    )
  }

  /** Takes a photo that shows this. Gives its local id. */
  async takePhoto(content: string, showId = 1): Promise<string> {
    const { fileSystem, savePictureToApp, testImage } = this.client
    const uri = `${fileSystem.cache}/camera.jpg`
    await fileSystem.write(uri, testImage({ width: 1600, height: 1200, format: 'JPEG', content }))
    const file_name = await savePictureToApp({ uri, extension: 'jpg' }, true)
    const marks = { downloaded: 1, upload: 1, needs_upload: 0, fitting_research: 0, download_attempts: 0 }
    return this.add('pictures', { ...marks, upload_attempts: 0, file_name, episodic_id: showId, department: 1 })
  }

  /** What the photo's file of this size shows. */
  async look(apiId: number, size: 400 | 800 | 'FULL' = 400): Promise<string | undefined> {
    const { files, getFilePathNoWatermarking, pictures } = this.client
    const picture = await pictures.getPictureByApiId(apiId)
    const file = files.get(getFilePathNoWatermarking(picture!.file_name!, size))
    return file && new TextDecoder().decode(file).match(/"content":"([^"]*)/)?.[1]
  }
}
