import { FlashList, type FlashListProps } from '@shopify/flash-list'
import { useRef } from 'react'
import { View, type ViewProps } from 'react-native'
import { commonStyles } from './layout'

const PAUSE = 200

/**
 * The list moves rows that have left the screen to where new ones appear. The keyboard and screen readers need them in
 * their order: they get it when the scrolling pauses, and whenever the focus moves.
 */
export function LongList<Item>(props: FlashListProps<Item>) {
  const frame = useRef<View & HTMLElement>(null)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const sort = () => frame.current && sortRows(Array.from(frame.current.querySelectorAll('[data-index]')))

  function sortSoon() {
    clearTimeout(timer.current)
    timer.current = setTimeout(sort, PAUSE)
  }

  return (
    <View ref={frame} onFocus={sort} style={commonStyles.flexContainer}>
      <FlashList {...props} CellRendererComponent={Row} onCommitLayoutEffect={sortSoon} />
    </View>
  )
}

function Row({ index, ...props }: ViewProps & { index: number }) {
  return <View {...props} {...{ dataSet: { index } }} />
}

/** The row with the focus stays where it is: moved, it would lose it. */
function sortRows(rows: HTMLElement[]) {
  rows.sort((a, b) => Number(a.dataset.index) - Number(b.dataset.index))
  const fixed = Math.max(
    0,
    rows.findIndex((row) => row.contains(document.activeElement)),
  )
  for (let i = fixed; i > 0; i--) {
    if (rows[i]!.previousSibling !== rows[i - 1]) rows[i]!.before(rows[i - 1]!)
  }
  for (let i = fixed; i < rows.length - 1; i++) {
    if (rows[i]!.nextSibling !== rows[i + 1]) rows[i]!.after(rows[i + 1]!)
  }
}
