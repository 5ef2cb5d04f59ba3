/** The scene's view and its form hold the same text. */
export const descriptionPlace = (sceneId: number) => `scene ${sceneId} description`
