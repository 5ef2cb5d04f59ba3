import { expect, test } from 'vitest'
import { sent } from './errorService.node'
import {
  AuthTokenError,
  isFormError,
  isNetworkError,
  isSentryError,
  isStorageFull,
  isUnlinkPictureError,
  LoginError,
  MoveFileError,
  SyncError,
  UnlinkPictureError,
} from './appErrors'
import { captureUnlinkPictureError } from './errorReporting'

test.each([null, undefined, 'Network request failed', 404, {}, new Error('network request failed')])(
  '%j counts as none of the known errors',
  (thrown) => {
    const predicates = [isNetworkError, isSentryError, isFormError, isUnlinkPictureError]
    expect(predicates.map((is) => is(thrown))).toEqual([false, false, false, false])
  },
)

test('failures are known by their names and data', () => {
  expect(new LoginError(404, 'No account')).toMatchObject({ name: 'LoginError', status: 404, message: 'No account' })
  expect(new MoveFileError('locked', 'a', 'b')).toMatchObject({ name: 'MoveError', isSentryError: true })
  expect(isNetworkError(new Error('fetch: Network request failed (3)'))).toBe(true)
})

test.each([
  [new DOMException('Out of room', 'QuotaExceededError'), true],
  [new MoveFileError('write failed: ENOSPC (No space left on device)', 'a', 'b'), true],
  [new SyncError('No space left on device'), false],
  [new LoginError(500, 'database or disk is full'), false],
  [new AuthTokenError('No space left on device', 503), false],
])('%s tells of a full device: %s', (error, isFull) => expect(isStorageFull(error)).toBe(isFull))

test.each([
  [['FULL'], 0],
  [[null], 0],
  [[400, 'FULL'], 1],
  [[800], 1],
  [undefined, 1],
])('pictures of which %j could not be deleted give %i reports', (sizes, reports) => {
  sent.length = 0
  captureUnlinkPictureError(new UnlinkPictureError('locked', 5, sizes))
  expect(sent).toHaveLength(reports)
})
