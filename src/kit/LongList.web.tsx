import { FlashList, type FlashListProps } from '@shopify/flash-list'
import { type RefObject, useLayoutEffect } from 'react'
import { View, type ViewProps } from 'react-native'

/** The list moves rows that have left the screen to where new ones appear. In the page they keep their order. */
export function LongList<Item>(props: FlashListProps<Item>) {
  return <FlashList {...props} CellRendererComponent={Row} />
}

interface RowProps extends ViewProps {
  index: number
  ref: RefObject<(View & HTMLElement) | null>
}

function Row({ index, ref, ...props }: RowProps) {
  useLayoutEffect(() => sortRows(ref.current!.parentElement!), [ref, index])
  return <View {...props} {...{ dataSet: { index } }} ref={ref} />
}

/** For the keyboard and screen readers. The row with the focus would lose it if it were moved. */
function sortRows(list: HTMLElement) {
  const rows = (Array.from(list.children) as HTMLElement[]).sort(
    (a, b) => Number(a.dataset.index) - Number(b.dataset.index),
  )
  const focused = rows.findIndex((row) => row.contains(document.activeElement))
  const fixed = focused < 0 ? Math.floor(rows.length / 2) : focused
  for (let i = fixed; i > 0; i--) {
    if (rows[i]!.previousSibling !== rows[i - 1]) rows[i]!.before(rows[i - 1]!)
  }
  for (let i = fixed; i < rows.length - 1; i++) {
    if (rows[i]!.nextSibling !== rows[i + 1]) rows[i]!.after(rows[i + 1]!)
  }
}
