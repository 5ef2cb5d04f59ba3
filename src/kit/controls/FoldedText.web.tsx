import { useLayoutEffect, useRef } from 'react'
import type { Text } from 'react-native'
import type * as phones from './FoldedText'
import { ZelText } from './text'

/** The observer tells the width once the browser knows it. To ask earlier would hold up a list that is scrolled. */
export const FoldedText: typeof phones.FoldedText = ({ isExpanded, onMeasure, ...text }) => {
  const line = useRef<Text & HTMLElement>(null)
  useLayoutEffect(() => {
    if (isExpanded) return
    const element = line.current!
    const width = new ResizeObserver(() => onMeasure(element.scrollWidth > element.clientWidth))
    width.observe(element)
    // Another text, or its translation, leaves the line as wide as it was.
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
