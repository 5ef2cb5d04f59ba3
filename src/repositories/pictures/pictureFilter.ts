/** Which photos a gallery shows. */
export type PictureFilter = 'continuity' | 'fitting_research'

/** The filter as the column `fitting_research` has it. */
export const getFittingResearchDbValue = (filter?: PictureFilter) => (filter === 'continuity' ? 0 : 1)

/** What that column may say for a user with or without the right to research photos. */
export const visibleKinds = (mayResearch: boolean) => (mayResearch ? [0, 1] : [0])
