import { expect, test } from 'vitest'
import { expected, tryFiles } from '../../../tests/fileSystemCase'
import { fileSystem } from './fileSystem'

test('the file system for Node', async () => expect(await tryFiles(fileSystem)).toEqual(expected))
