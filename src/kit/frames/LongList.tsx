import { FlashList, type FlashListProps, type FlashListRef, type ListRenderItem } from '@shopify/flash-list'
import {
  createContext,
  type Ref,
  useContext,
  useEffect,
  useImperativeHandle,
  useInsertionEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { type LayoutChangeEvent, View, type ViewProps } from 'react-native'
import { isTyping } from '../controls/isTyping'
import { commonStyles } from './layout'
import { RevealContext, useRevealing } from './reveal'
import { useRowOrder } from './rowOrder'
import { RowStates } from './useRowState'
import { WhileShown } from './WhileShown'

/** Enough to scroll fast without gaps. Whatever lies further costs time at each change of the list. */
const DRAW_DISTANCE = 300
/** After each change of the list, what can be seen comes first, with its photos. */
const SETTLING_TIME = 300
/** As many as a phone shows, so that they are drawn in one go and not by twos. */
const FIRST_ROWS = { initialDrawBatchSize: 8 }
/** The library would go on drawing rows that nobody sees, to use them again. */
const SPARE_ROWS = 0

export type ScrollingList = Pick<
  FlashListRef<never>,
  'getAbsoluteLastScrollOffset' | 'getLayout' | 'scrollToIndex' | 'scrollToOffset'
>

/** How many rows the list has now. */
const RowCount = createContext({ current: 0 })

interface LongListProps<Item> extends FlashListProps<Item> {
  ref?: Ref<ScrollingList>
  keyExtractor: (item: Item, index: number) => string
  renderItem: ListRenderItem<Item>
}

/** Holds only the rows near the screen: those that have left it are drawn again where new ones appear. */
export function LongList<Item>({ ref, keyExtractor, getItemType, renderItem, ...props }: LongListProps<Item>) {
  const list = useRef<FlashListRef<Item>>(null)
  useImperativeHandle(ref, () => list.current!)
  useInsertionEffect(() => stayAtTop(list.current), [props.data])
  const { reveal, onScroll } = useRevealing(() => list.current?.getNativeScrollRef())
  const { frame, sort, sortSoon } = useRowOrder()
  const rowCount = useRef(0)
  const [rowStates, setRowStates] = useState({})
  const { data } = props
  const [settledData, setSettledData] = useState<typeof data>()
  const length = data?.length ?? 0
  useLayoutEffect(() => {
    rowCount.current = length
  }, [length])
  useEffect(() => {
    const timer = setTimeout(setSettledData, SETTLING_TIME, data)
    return () => clearTimeout(timer)
  }, [data])

  return (
    <RowCount value={rowCount}>
      <View ref={frame} onFocus={sort} style={commonStyles.flexContainer}>
        <WhileShown frame={frame}>
          <RevealContext value={reveal}>
            <RowStates value={[rowStates, setRowStates]}>
              <FlashList
                ref={list}
                onScroll={onScroll}
                drawDistance={settledData === data ? DRAW_DISTANCE : 0}
                overrideProps={FIRST_ROWS}
                maxItemsInRecyclePool={SPARE_ROWS}
                {...props}
                keyExtractor={(item, index) => (isGone(item) ? GONE + index : keyExtractor(item, index))}
                getItemType={(item, index) => (isGone(item) ? GONE : getItemType?.(item, index))}
                renderItem={(row) => (isGone(row.item) ? null : renderItem(row))}
                CellRendererComponent={Row}
                onCommitLayoutEffect={sortSoon}
              />
            </RowStates>
          </RevealContext>
        </WhileShown>
      </View>
    </RowCount>
  )
}

/** No key or kind of a row begins like this. */
const GONE = '\0'

/** A covered list goes on asking for the rows that it showed, also when it has become shorter. */
const isGone = (item: unknown) => item === undefined

/**
 * The library keeps the first visible row in its place, and scrolls when rows come above it. At the top they would be left
 * unseen, as if nothing had been added. Only who types there goes on where they are.
 */
function stayAtTop<Item>(list: FlashListRef<Item> | null) {
  const isAtTop = list && list.getAbsoluteLastScrollOffset() <= list.getFirstItemOffset()
  if (isAtTop && !isTyping()) list.prepareForLayoutAnimationRender()
}

interface RowProps extends ViewProps {
  index: number
  onLayout: (event: LayoutChangeEvent) => void
}

function Row({ index, onLayout, ...props }: RowProps) {
  const rowCount = useContext(RowCount)
  // The size of a row comes late. The library fails when the list has become shorter meanwhile.
  const tellSize = (event: LayoutChangeEvent) => index < rowCount.current && onLayout(event)
  return <View {...props} {...{ dataSet: { index } }} onLayout={tellSize} />
}
