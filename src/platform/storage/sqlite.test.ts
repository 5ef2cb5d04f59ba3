import { test } from 'vitest'
import { runCase, sqliteCases } from '../../../tests/sqliteCases'
import { sqlite } from './sqlite'

test.each(Object.keys(sqliteCases))('the engine for Node %s', (name) => runCase(sqlite, name))
