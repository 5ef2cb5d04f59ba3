import { expect, test } from 'vitest'
import { getManager } from '../../database'
import type { ServerUser } from '../server'
import { createUserFromLogin } from './users'

const tokens = { accessToken: 'a', expiresOn: '2030-01-01', refreshToken: 'r' }
const signIn = (user: Partial<ServerUser>) => createUserFromLogin({ user: user as ServerUser, tokens })

test('a user gets one row, also with the name or the address of a former account', async () => {
  await signIn({ id: 1, username: 'ida', email: 'ida@example.com' })
  await signIn({ id: 2, username: '', email: 'costume@example.com' })
  expect(await signIn({ id: 1, username: 'lund', email: 'lund@example.com' })).toMatchObject({ username: 'ida' })
  await signIn({ id: 3, username: 'costume@example.com', email: 'ida@example.com' })
  expect(await (await getManager()).query('SELECT api_id, username, email FROM users')).toEqual([
    { api_id: 1, username: 'former 1', email: 'former 1' },
    { api_id: 2, username: 'former 2', email: 'former 2' },
    { api_id: 3, username: 'costume@example.com', email: 'ida@example.com' },
  ])
})
