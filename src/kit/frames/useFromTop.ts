import type { FlashListRef } from '@shopify/flash-list'
import { type RefObject, useEffect, useInsertionEffect } from 'react'

type List = Pick<FlashListRef<never>, 'prepareForLayoutAnimationRender' | 'scrollToOffset'>

/** The answer to another question begins at its top, wherever the former one was read. */
export function useFromTop(list: RefObject<List | null>, question: string | undefined) {
  // The library would keep the first visible row in its place, as it does after a sync.
  useInsertionEffect(() => list.current?.prepareForLayoutAnimationRender(), [list, question])
  useEffect(() => list.current?.scrollToOffset({ offset: 0, animated: false }), [list, question])
}
