import type { ComponentType } from 'react'
import { LOOK_SCREENS, type LookKind } from '../../cards/looks/lookKinds'
import { NotThereYet } from '../../cards/NotThereYet'
import { form, type ScreensOf } from '../../kit/createStack'
import type { LookDepartment } from '../../repositories/sql/lookTables'
import type { ChangeRoutes } from '../../routes/changes'
import { LookSceneForm } from './LookSceneForm'
import { LookViewScreen } from './view/LookViewScreen'

/** The screen of one kind of look. */
const look = (Screen: ComponentType<{ kind: LookKind }>, department: LookDepartment) =>
  function LookScreen() {
    return <Screen kind={LOOK_SCREENS[department]} />
  }

export const changeScreens: ScreensOf<ChangeRoutes> = {
  views: {
    ChangeView: look(LookViewScreen, 'CM'),
    HaChangeView: look(LookViewScreen, 'HA'),
    MuChangeView: look(LookViewScreen, 'MU'),
  },
  home: {
    ChangeIndex: NotThereYet,
    HaChangeIndex: NotThereYet,
    MuChangeIndex: NotThereYet,
  },
  forms: {
    AddChangeForm: form(NotThereYet),
    AddHaChangeForm: form(NotThereYet),
    AddMuChangeForm: form(NotThereYet),
    EditChangeForm: form(NotThereYet),
    EditHaChangeNumForm: form(NotThereYet),
    EditMuChangeNumForm: form(NotThereYet),
    EditHaChangeForm: form(NotThereYet),
    EditMuChangeForm: form(NotThereYet),
    ChangeSceneForm: form(look(LookSceneForm, 'CM')),
    HaChangeSceneForm: form(look(LookSceneForm, 'HA')),
    MuChangeSceneForm: form(look(LookSceneForm, 'MU')),
  },
}
