import type { ViewStyle } from 'react-native'

// In the browser this module also scrolls the screen when the user turns the wheel or presses a key such as Page Down.

/** Reserves the width of a scrollbar at both sides of a scrolling page, so that the content lines up with the footer. */
export const evenMargins: ViewStyle = {}

/** Keeps an element that lies over a list from covering the list's scrollbar. */
export const besideScrollBar: ViewStyle = {}
