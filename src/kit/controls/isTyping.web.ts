export const isTyping = () => Boolean(document.activeElement?.matches('input, textarea'))
