import { expect, test } from '@jest/globals'
import { act, render, screen } from '@testing-library/react-native'
import { DeviceEventEmitter, Platform, StyleSheet } from 'react-native'
import { AboveKeyboard } from '../../src/kit/frames/AboveKeyboard'

const events = Platform.OS === 'ios' ? 'keyboardWill' : 'keyboardDid'

test('nothing is left of the room for the keyboard once it has gone', async () => {
  render(<AboveKeyboard testID="page" />)
  const room = () => StyleSheet.flatten(screen.getByTestId('page').props.style)?.paddingBottom ?? 0
  const tell = (change: 'Show' | 'Hide', screenY: number) =>
    act(
      async () => void DeviceEventEmitter.emit(events + change, { endCoordinates: { screenY, height: 844 - screenY } }),
    )
  await tell('Show', 500)
  expect(room()).toBe(344)
  // On Android the system's bar of buttons counts as part of what the keyboard has left.
  await tell('Hide', 796)
  expect(room()).toBe(0)
})
