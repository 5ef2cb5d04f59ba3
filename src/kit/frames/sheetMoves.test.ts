import type { BottomSheetModal } from '@gorhom/bottom-sheet'
import { expect, test } from 'vitest'
import { createSheetMoves } from './sheetMoves'

test('a sheet that is closed too early closes once it is up, and opens again only once it is away', () => {
  const moves = createSheetMoves()
  const calls: string[] = []
  const sheet = { present: () => calls.push('present'), dismiss: () => calls.push('dismiss') }
  moves.props.ref.current = sheet as Partial<BottomSheetModal> as BottomSheetModal

  moves.setWanted(true)
  moves.setWanted(false)
  moves.props.onAnimate(-1, 0)
  expect(calls.splice(0)).toEqual(['present'])
  moves.props.onChange(0)
  expect(calls.splice(0)).toEqual(['dismiss'])

  moves.setWanted(true)
  expect(calls.splice(0)).toEqual([])
  expect(moves.leave()).toBe(false)
  expect(calls.splice(0)).toEqual(['present'])

  moves.props.onChange(0)
  expect(moves.leave()).toBe(true)
  expect(calls).toEqual([])
})
