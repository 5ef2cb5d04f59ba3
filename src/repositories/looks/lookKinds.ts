import { ChangeEpisodicItem } from '../../entities/departments/inventoryLinks'
import { Change, ChangeScene, HaChange, HaChangeScene, MuChange, MuChangeScene } from '../../entities/departments/looks'
import { FormError } from '../../platform/reporting/appErrors'
import i18n, { type TextKey } from '../../text/i18n'
import { capitalize } from '../../text/labels'
import { changeCompare, changeSort } from '../../text/orderings'
import type { LookDepartment } from '../sql/lookTables'

interface NamedLook {
  change_num: string | null
  first_name: string | null
  prod_num: string | null
}

/** Tells the form which change or look has the name already. Only in a series does the text name the production. */
function refuse(key: TextKey, { change_num, first_name, prod_num }: NamedLook, type?: string): FormError {
  const context = prod_num ? 'episodic' : 'feature'
  const values = { changeNum: change_num, epCharFirstName: first_name, prodNum: prod_num, context }
  return new FormError(i18n.t(key, values), 'change_num', type)
}

/** Hair and makeup differ from costumes in the same way. */
const LOOKS = {
  notFound: 'looks.notFound',
  duplicate: (look: NamedLook) => {
    const first_name = capitalize(look.first_name?.toLowerCase() ?? '')
    return refuse('actions.duplicateLook', { ...look, first_name })
  },
  order: (a: Parameters<typeof changeSort>[0], b: Parameters<typeof changeSort>[0]) =>
    changeCompare(a, b) || changeSort(a, b),
  /** Whether another photo stands for a look that has no main one. */
  showsAnyPhoto: false,
  /** Whether a scene's form with nothing chosen can be saved when nothing was worn there. */
  isOptional: false,
} as const

export const LOOK_KINDS = {
  CM: {
    Look: Change,
    Worn: ChangeScene,
    /** What refers to a change and goes with it, besides its photos' tags. */
    uses: [ChangeScene, ChangeEpisodicItem],
    tag: 'change',
    names: { look: 'change', worn: 'changeScene', pictures: 'cmChangePictures' },
    notFound: 'changes.notFound',
    duplicate: (change: NamedLook) => refuse('actions.duplicateChange', change, 'duplicate'),
    order: changeSort,
    showsAnyPhoto: true,
    isOptional: true,
  },
  HA: {
    ...LOOKS,
    Look: HaChange,
    Worn: HaChangeScene,
    uses: [HaChangeScene],
    tag: 'hair',
    names: { look: 'haChange', worn: 'haChangeScene', pictures: 'haLookPictures' },
  },
  MU: {
    ...LOOKS,
    Look: MuChange,
    Worn: MuChangeScene,
    uses: [MuChangeScene],
    tag: 'makeup',
    names: { look: 'muChange', worn: 'muChangeScene', pictures: 'muLookPictures' },
  },
} as const satisfies Record<LookDepartment, object>
