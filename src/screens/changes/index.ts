import { NotThereYet } from '../../cards/NotThereYet'
import { form, type ScreensOf } from '../../kit/createStack'
import type { ChangeRoutes } from '../../routes/changes'

export const changeScreens: ScreensOf<ChangeRoutes> = {
  views: {
    ChangeView: NotThereYet,
    HaChangeView: NotThereYet,
    MuChangeView: NotThereYet,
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
    ChangeSceneForm: form(NotThereYet),
    HaChangeSceneForm: form(NotThereYet),
    MuChangeSceneForm: form(NotThereYet),
  },
}
