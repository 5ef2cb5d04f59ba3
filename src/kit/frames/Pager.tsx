import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react'
import { FlatList, type LayoutChangeEvent, StyleSheet, useWindowDimensions, View } from 'react-native'
import { setOutOfReach } from '../controls/keyboard'

interface PagerProps<Item> {
  items: readonly Item[]
  keyOf: (item: Item) => string
  renderPage: (item: Item, index: number) => ReactNode
  /** The page that is shown. */
  index: number
  onIndexChange: (index: number) => void
  /** A swipe turns no page. */
  isLocked?: boolean
}

/** In milliseconds. */
const LONGEST_TURN = 600

/** Pages side by side, turned by a swipe. Only those near the shown one are built. */
export function Pager<Item>({ items, keyOf, renderPage, index, onIndexChange, isLocked }: PagerProps<Item>) {
  const list = useRef<FlatList<Item>>(null)
  const [size, setSize] = useState(useWindowDimensions())
  const { width, height } = size
  /** Where the list is, or where it is going. */
  const place = useRef(index)
  const isTurning = useRef(false)

  const turnTo = useEffectEvent((page: number) => {
    if (page === place.current) return
    place.current = page
    isTurning.current = true
    list.current?.scrollToOffset({ offset: page * width, animated: true })
  })
  const stay = useEffectEvent(() => list.current?.scrollToOffset({ offset: place.current * width, animated: false }))
  useEffect(() => {
    turnTo(index)
    // Browsers may end the movement halfway when pages change meanwhile: what is seen then couldn't be touched.
    const timer = setTimeout(() => isTurning.current && stay(), LONGEST_TURN)
    return () => clearTimeout(timer)
  }, [index])

  // In a page, a screen that another one covers has no size, and a list forgets where it was.
  useEffect(() => {
    const timer = setTimeout(() => stay())
    return () => clearTimeout(timer)
  }, [size])

  function measure({ nativeEvent: { layout } }: LayoutChangeEvent) {
    if (layout.width > 0 && layout.height > 0) setSize({ ...size, width: layout.width, height: layout.height })
  }

  function onScroll(offset: number) {
    const page = Math.min(Math.max(Math.round(offset / width), 0), items.length - 1)
    if (page === place.current) isTurning.current = false
    else if (!isTurning.current) {
      place.current = page
      onIndexChange(page)
    }
  }

  return (
    <View style={styles.fill} onLayout={measure}>
      <FlatList
        ref={list}
        horizontal
        pagingEnabled
        scrollEnabled={!isLocked}
        data={items as Item[]}
        keyExtractor={keyOf}
        renderItem={({ item, index: page }) => (
          <View
            ref={(view) => setOutOfReach(view, page !== index)}
            aria-hidden={page !== index}
            style={{ width, height }}
          >
            {renderPage(item, page)}
          </View>
        )}
        getItemLayout={(_, page) => ({ length: width, offset: width * page, index: page })}
        initialScrollIndex={items.length > 0 ? index : null}
        initialNumToRender={1}
        maxToRenderPerBatch={1}
        windowSize={3}
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={16}
        onScrollBeginDrag={() => (isTurning.current = false)}
        onScroll={({ nativeEvent }) => onScroll(nativeEvent.contentOffset.x)}
      />
    </View>
  )
}

const styles = StyleSheet.create({ fill: { flex: 1 } })
