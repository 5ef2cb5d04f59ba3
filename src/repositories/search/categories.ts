export type SearchCategory = 'scene' | 'character' | 'actor' | 'inventory' | 'change' | 'makeup' | 'hair' | 'set'
