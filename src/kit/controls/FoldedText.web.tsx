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
    const observer = new ResizeObserver(() => onMeasure(element.scrollWidth > element.clientWidth))
    observer.observe(element)
    return () => observer.disconnect()
  }, [text.children, isExpanded, onMeasure])
  return <ZelText {...text} ref={line} numberOfLines={isExpanded ? undefined : 1} />
}
