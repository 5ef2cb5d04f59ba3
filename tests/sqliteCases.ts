import { deepEqual, equal, rejects } from 'node:assert/strict'
import type { SqliteDatabase, SqliteEngine } from '../src/platform/storage/sqliteTypes'

/** The test cases for every SQLite engine. Each case gets a new database with the table `things (label text, number int)`. */
export const sqliteCases: Record<
  string,
  (database: SqliteDatabase, reopen: () => Promise<SqliteDatabase>) => Promise<void>
> = {
  async 'binds numbers as phones do'(database) {
    await database.run('INSERT INTO things VALUES (?, ?)', [12, 12])
    deepEqual(await things(database), [{ label: '12.0', number: 12 }])
    deepEqual((await database.run('SELECT ? AS half, ? AS large', [0.5, 2 ** 52])).rows, [
      { half: 0.5, large: 2 ** 52 },
    ])
  },

  async 'keeps every text as it is'(database) {
    const texts = [null, '', 'Zoë’s café', '👩‍🎤 \ufeff\n', 'é'.repeat(50_000)]
    await database.batch(texts.map((text) => ['INSERT INTO things VALUES (?, 1)', [text]]))
    deepEqual(
      (await things(database)).map(({ label }) => label),
      texts,
    )
  },

  async 'counts the rows that a statement changed'(database) {
    const changes = async (sql: string) => (await database.run(sql)).changes
    equal(await changes("INSERT INTO things VALUES ('a', 1), ('b', 2), ('c', 3)"), 3)
    equal(await changes('UPDATE things SET number = 0 WHERE number > 1'), 2)
    equal(await changes('SELECT * FROM things'), 0)
    equal(await changes('DELETE FROM things WHERE number = 5'), 0)
    equal(await changes('DELETE FROM things'), 3)
  },

  async "reports errors in SQLite's words"(database) {
    await database.run('CREATE UNIQUE INDEX labels ON things(label)')
    await database.run("INSERT INTO things VALUES ('a', 1)")
    const errors = {
      "INSERT INTO things VALUES ('a', 2)": 'UNIQUE constraint failed: things.label',
      'SELECT size FROM things': 'no such column: size',
      'SELEC 1': 'near "SELEC": syntax error',
    }
    for (const [sql, message] of Object.entries(errors)) {
      await rejects(database.run(sql), { message })
      await rejects(database.batch([[sql]]), { message })
    }
    deepEqual(await things(database), [{ label: 'a', number: 1 }])
  },

  async 'stops a batch at the first failure, which a rollback undoes'(database) {
    const batch = () =>
      database.batch([
        ["INSERT INTO things VALUES ('a', 1)"],
        ['INSERT INTO nowhere VALUES (1)'],
        ['DELETE FROM things'],
      ])
    await database.run('BEGIN')
    await rejects(batch, { message: 'no such table: nowhere' })
    equal((await things(database)).length, 1)
    await database.run('ROLLBACK')
    deepEqual(await things(database), [])
  },

  async 'gives the rows of each statement of a batch'(database) {
    const results = await database.batch([
      ["INSERT INTO things VALUES ('a', 1)"],
      ['SELECT * FROM things'],
      ['SELECT ? AS x', ['y']],
    ])
    deepEqual(results, [[], [{ label: 'a', number: 1 }], [{ x: 'y' }]])
  },

  async 'serves calls in their order'(database) {
    const calls = [1, 2, 3].map((number) => database.run("INSERT INTO things VALUES ('a', ?)", [number]))
    deepEqual((await database.run('SELECT count(*) AS things FROM things')).rows, [{ things: 3 }])
    await Promise.all(calls)
  },

  async 'has its data when it is opened again'(database, reopen) {
    await database.run("INSERT INTO things VALUES ('a', 1)")
    await database.close()
    deepEqual(await things(await reopen()), [{ label: 'a', number: 1 }])
  },
}

const things = async (database: SqliteDatabase) => (await database.run('SELECT * FROM things ORDER BY rowid')).rows

/** Runs one case. Then checks that the engine opens a new database after `setAside`, and after `deleteFile`. */
export async function runCase(engine: SqliteEngine, name: string) {
  const open = () => engine.open('cases.db', () => {})
  const database = await open()
  await database.run('CREATE TABLE things (label text, number int)')
  let last = database
  await sqliteCases[name]!(database, async () => (last = await open()))
  await last.close()
  const isFresh = async () => {
    const fresh = await open()
    await rejects(fresh.run('SELECT * FROM things'), { message: 'no such table: things' })
    await fresh.close()
  }
  await engine.setAside('cases.db')
  await isFresh()
  await engine.deleteFile('cases.db')
  await isFresh()
}
