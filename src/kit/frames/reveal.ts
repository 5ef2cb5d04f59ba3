import { createContext, useContext, useEffect, useRef } from 'react'
import { Keyboard, type NativeScrollEvent, type NativeSyntheticEvent, type ScrollView, type View } from 'react-native'

/** Scrolls the screen until all of a view can be seen, or its top when it is too tall. */
type Reveal = (view: View | null) => void

export const RevealContext = createContext<Reveal>(() => {})

export const useReveal = () => useContext(RevealContext)

const MARGIN = 10

/** For what scrolls: what its contents are given, and how it tells where it is. */
export function useRevealing(getScrollView: () => ScrollView | null | undefined) {
  const offset = useRef(0)

  function reveal(view: View | null) {
    const scroll = getScrollView()
    const frame = scroll?.getNativeScrollRef() as unknown as View | null
    frame?.measureInWindow((_x, top, _width, height) =>
      view?.measureInWindow((_viewX, viewTop, _viewWidth, viewHeight) => {
        const above = viewTop - MARGIN - top
        const below = viewTop + viewHeight + MARGIN - (top + height)
        const distance = above < 0 ? above : Math.min(Math.max(0, below), above)
        if (distance !== 0) scroll?.scrollTo({ y: offset.current + distance })
      }),
    )
  }

  const onScroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    offset.current = nativeEvent.contentOffset.y
  }
  return { reveal, onScroll }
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
