import { createContext, useContext, useEffect, useRef } from 'react'
import { Keyboard, type NativeScrollEvent, type NativeSyntheticEvent, type ScrollView, type View } from 'react-native'

/** Scrolls the screen until all of a view can be seen, or its top when it is too tall. `room` stays free below it. */
type Reveal = (view: View | null, room?: number) => void

export const RevealContext = createContext<Reveal>(() => {})

export const useReveal = () => useContext(RevealContext)

const MARGIN = 10

/** For what scrolls: what its contents are given, and how it tells where it is. */
export function useRevealing(getScrollView: () => ScrollView | null | undefined) {
  const offset = useRef(0)
  const contentHeight = useRef(Infinity)

  function reveal(view: View | null, room = MARGIN) {
    const scroll = getScrollView()
    const frame = scroll?.getNativeScrollRef() as unknown as View | null
    frame?.measureInWindow((_x, top, _width, height) =>
      view?.measureInWindow((_viewX, viewTop, _viewWidth, viewHeight) => {
        const above = viewTop - MARGIN - top
        const below = viewTop + viewHeight + room - (top + height)
        const distance = above < 0 ? above : Math.min(Math.max(0, below), above)
        // iOS would scroll on, past the end.
        const end = Math.max(0, contentHeight.current - height)
        if (distance !== 0) scroll?.scrollTo({ y: Math.min(offset.current + distance, end) })
      }),
    )
  }

  const onScroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    offset.current = nativeEvent.contentOffset.y
  }
  const onContentSizeChange = (_width: number, height: number) => {
    contentHeight.current = height
  }
  return { reveal, onScroll, onContentSizeChange }
}

/** Keeps a field clear of the keyboard while it is typed into. */
export function useClearOfKeyboard(isFocused: boolean) {
  const view = useRef<View>(null)
  const reveal = useReveal()
  useEffect(() => {
    if (!isFocused) return
    if (Keyboard.isVisible()) reveal(view.current)
    const subscription = Keyboard.addListener('keyboardDidShow', () => reveal(view.current))
    return () => subscription.remove()
  }, [isFocused, reveal])
  return view
}
