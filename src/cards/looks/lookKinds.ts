import {
  changeSceneService,
  changeService,
  haChangeSceneService,
  haChangeService,
  muChangeSceneService,
  muChangeService,
} from '../../repositories/looks'
import {
  getPicturesRelatedToChangeOrCharacterAndScene,
  getPicturesRelatedToHaChangeOrCharacterAndScene,
  getPicturesRelatedToMuChangeOrCharacterAndScene,
  getThumbnailsByChangeIds,
  getThumbnailsByHaChangeIds,
  getThumbnailsByMuChangeIds,
} from '../../repositories/pictures'
import type { SceneLinks } from '../../repositories/scenes'
import type { LookDepartment } from '../../repositories/sql/lookTables'
import i18n from '../../text/i18n'
import {
  FOOTER_COLOR_CHANGE,
  FOOTER_COLOR_HAIR,
  FOOTER_COLOR_MAKEUP,
  TAB_CHANGE,
  TAB_HAIR,
  TAB_MAKEUP,
} from '../../text/colours'
import { joined } from '../../text/joined'
import { getChangeTag, getLookTag } from '../../text/labels'

/** A look as its view shows it. */
export type ShownLook = NonNullable<Awaited<ReturnType<typeof changeService.getChangeForViewScreen>>>
type ReadLook = (id: string) => Promise<ShownLook | null>

/**
 * What screens have to know of costume changes, hair looks and makeup looks. All else is the same for the three: a screen
 * is written once, and takes its kind from this table.
 */
export const LOOK_SCREENS = {
  CM: {
    department: 'CM',
    /** How photos are tagged with it. */
    tag: 'change',
    tagTitle: getChangeTag,
    /** In the form of a scene. */
    chosenTagTitle: getChangeTag,
    view: 'ChangeView',
    colors: { line: FOOTER_COLOR_CHANGE, tab: TAB_CHANGE },
    /** In the header of its view. */
    viewTitle: (name: string | null) => joined(' ', i18n.t('common.change'), name).toUpperCase(),
    descriptionPlaceholder: 'actions.addDescription',
    wearNotesPlaceholder: 'changeSceneForm.descriptionPlaceholder',
    noScenes: 'placeholder.changeScenes',
    renameForm: 'EditChangeForm',
    readForView: changeService.getChangeForViewScreen as ReadLook,
    readInOrder: changeService.getChangeIdsBySelectedProductions,
    saveDescription: (changeId: string, description: string, userId: number) =>
      changeService.saveChangeDescription({ changeId, description, userId }),
    sceneForm: 'ChangeSceneForm',
    addToEpisode: 'screens.characterView.changes.add',
    addForm: 'AddChangeForm',
    noneInEpisode: 'placeholder.charEpisodeChanges',
    readInEpisodes: changeService.getChangesByEpCharIdAndProdIds,
    readThumbnails: getThumbnailsByChangeIds,
    addToScene: 'actions.addChange',
    /** On the card of a character in a scene. */
    title: (name: string | null) => joined(' ', i18n.t('titles.change'), name),
    wornIn: ({ changeScene: worn }: SceneLinks) =>
      worn && { id: worn.id, look: worn.change, notes: worn.description, params: { changeScene: worn } },
    sceneFormTexts: 'changeSceneForm',
    optionLabel: (changeNum: string | null) => i18n.t('changeSceneForm.selectExistingChange', { changeNum }),
    created: (changeNum: string) => i18n.t('ToastMessages.createChangeToast', { changeNum }),
    /** The longest name that the form of a scene takes. */
    nameLength: 50,
    readOfCharacter: changeService.getChangesByCharIdAndProdId,
    readScenePictures: getPicturesRelatedToChangeOrCharacterAndScene,
    saveInScene: changeSceneService.saveChangeSceneForm,
    saveWearNotes: changeSceneService.updateDescription,
  },
  HA: {
    department: 'HA',
    tag: 'hair',
    tagTitle: getLookTag,
    chosenTagTitle: ({ change_num }: { change_num?: string | null }) =>
      joined(' ', i18n.t('abbreviations.look'), change_num),
    view: 'HaChangeView',
    colors: { line: FOOTER_COLOR_HAIR, tab: TAB_HAIR },
    /** In the header of its view. */
    viewTitle: bareName,
    descriptionPlaceholder: 'looks.descriptionPlaceholder',
    wearNotesPlaceholder: 'changeSceneForm.looksDescription',
    noScenes: 'placeholder.lookScenes',
    renameForm: 'EditHaChangeNumForm',
    readForView: haChangeService.getHaChangeForViewScreen as ReadLook,
    readInOrder: haChangeService.getHaChangeIdsByProdIds,
    saveDescription: (haChangeId: string, description: string, userId: number) =>
      haChangeService.saveHaChangeDescription({ haChangeId, description, userId }),
    sceneForm: 'HaChangeSceneForm',
    addToEpisode: 'screens.characterView.looks.ha_add',
    addForm: 'AddHaChangeForm',
    noneInEpisode: 'placeholder.charEpisodeLooks',
    readInEpisodes: changeService.getHairLooksByEpCharIdAndProdIds,
    readThumbnails: getThumbnailsByHaChangeIds,
    addToScene: 'actions.addHairLook',
    title: titleOfLook,
    wornIn: ({ haChangeScene: worn }: SceneLinks) =>
      worn && { id: worn.id, look: worn.haChange, notes: worn.h_description, params: { haChangeScene: worn } },
    sceneFormTexts: 'haChangeSceneForm',
    optionLabel: (name: string | null) => name ?? '',
    created: announceLook,
    nameLength: 100,
    readOfCharacter: haChangeService.getHaChangesByCharIdAndProdId,
    readScenePictures: getPicturesRelatedToHaChangeOrCharacterAndScene,
    saveInScene: haChangeSceneService.saveHaChangeSceneForm,
    saveWearNotes: haChangeSceneService.updateHDescription,
  },
  MU: {
    department: 'MU',
    tag: 'makeup',
    tagTitle: getLookTag,
    chosenTagTitle: getLookTag,
    view: 'MuChangeView',
    colors: { line: FOOTER_COLOR_MAKEUP, tab: TAB_MAKEUP },
    /** In the header of its view. */
    viewTitle: bareName,
    descriptionPlaceholder: 'looks.descriptionPlaceholder',
    wearNotesPlaceholder: 'changeSceneForm.looksDescription',
    noScenes: 'placeholder.lookScenes',
    renameForm: 'EditMuChangeNumForm',
    readForView: muChangeService.getMuChangeForViewScreen as ReadLook,
    readInOrder: muChangeService.getMuChangeIdsByProdIds,
    saveDescription: (muChangeId: string, description: string, userId: number) =>
      muChangeService.saveMuChangeDescription({ muChangeId, description, userId }),
    sceneForm: 'MuChangeSceneForm',
    addToEpisode: 'screens.characterView.looks.mu_add',
    addForm: 'AddMuChangeForm',
    noneInEpisode: 'placeholder.charEpisodeLooks',
    readInEpisodes: changeService.getMakeupLooksByEpCharIdAndProdIds,
    readThumbnails: getThumbnailsByMuChangeIds,
    addToScene: 'actions.addMakeupLook',
    title: titleOfLook,
    wornIn: ({ muChangeScene: worn }: SceneLinks) =>
      worn && { id: worn.id, look: worn.muChange, notes: worn.m_description, params: { muChangeScene: worn } },
    sceneFormTexts: 'muChangeSceneForm',
    optionLabel: (name: string | null) => name ?? '',
    created: announceLook,
    nameLength: 100,
    readOfCharacter: muChangeService.getMuChangesByCharIdAndProdId,
    readScenePictures: getPicturesRelatedToMuChangeOrCharacterAndScene,
    saveInScene: muChangeSceneService.saveMuChangeSceneForm,
    saveWearNotes: muChangeSceneService.saveMuCsDescription,
  },
} as const satisfies Record<LookDepartment, object>

export type LookKind = (typeof LOOK_SCREENS)[LookDepartment]

function bareName(name: string | null) {
  return (name ?? '').toUpperCase()
}

function titleOfLook(name: string | null) {
  return joined(' ', name, i18n.t('titles.look'))
}

function announceLook(lookName: string) {
  return i18n.t('ToastMessages.createLookToast', { lookName })
}

/** Where the notes on a look in a scene are typed: on the cards of its view, and in the form of the scene. */
export const wearNotesPlace = (department: LookDepartment, linkId: string) => `${department} worn ${linkId}`
