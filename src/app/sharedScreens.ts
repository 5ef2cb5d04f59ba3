import { form } from '../kit/createStack'
import { AddTags, CarouselScreen } from '../screens/pictures'
import { SceneViewScreen } from '../screens/scenes'
import { NotThereYet } from './NotThereYet'

/** The views of the records, which open inside the tab that leads to them. */
export const views = {
  SceneView: SceneViewScreen,
  CharacterView: NotThereYet,
  ActorView: NotThereYet,
  ChangeView: NotThereYet,
  HaChangeView: NotThereYet,
  MuChangeView: NotThereYet,
  SetView: NotThereYet,
}

export const pictureScreens = { Carousel: form(CarouselScreen), AddTags: form(AddTags) }
