import { useLayoutEffect, useRef } from 'react'
import type { Text } from 'react-native'
import type * as phones from './FoldedText'
import { ZelText } from './text'

/** Measures the line with an observer, after the browser's layout. Measuring earlier would slow down scrolling. */
export const FoldedText: typeof phones.FoldedText = ({ isExpanded, onMeasure, ...text }) => {
  const line = useRef<Text & HTMLElement>(null)
  useLayoutEffect(() => {
    if (isExpanded) return
    const element = line.current!
    const width = new ResizeObserver(() => onMeasure(element.scrollWidth > element.clientWidth))
    width.observe(element)
    // Measures again when the text changes, for example when the browser translates it. The observer `width` notices
    // only when the line gets another size.
    const content = new MutationObserver(() => {
      width.disconnect()
      width.observe(element)
    })
    content.observe(element, { childList: true, characterData: true, subtree: true })
    return () => {
      width.disconnect()
      content.disconnect()
    }
  }, [isExpanded, onMeasure])
  return <ZelText {...text} ref={line} numberOfLines={isExpanded ? undefined : 1} />
}
