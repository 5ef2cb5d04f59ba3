import { StyleSheet, View } from 'react-native'
import { useSavingOnLeave } from '../cards'
import { ResetSearchProgress } from '../screens/home'
import { besideTheScreen } from '../kit/controls/keyboard'
import type { CameraRoutes, MainRoutes } from '../kit/routes'
import { AddMultiplePicturesScreen, AddPictureScreen, EditPictureScreen } from '../screens/pictures'
import { AlbumsScreen, CameraScreen, ChooseDepartmentForPictureScreen, GalleryScreen } from '../screens/pictures/camera'
import { EditSceneScreen } from '../screens/scenes'
import { SignOutScreen, SwitchEpisodicScreen, SwitchProductionsScreen } from '../screens/shows'
import { useAppSelector } from '../store/accessors'
import { getResettingSearch } from '../store/commands/searchReset'
import { BottomTabs } from './BottomTabs'
import { createStack, form } from '../kit/createStack'
import { NotThereYet } from './NotThereYet'
import { pictureScreens, views } from './sharedScreens'
import { exampleScreens } from './testHooks'

const CameraStack = createStack<CameraRoutes>('Camera', {
  Camera: CameraScreen,
  Albums: AlbumsScreen,
  Gallery: GalleryScreen,
  ChooseDepartmentForPicture: ChooseDepartmentForPictureScreen,
  AddMultiplePictures: AddMultiplePicturesScreen,
  AddPicture: AddPictureScreen,
})

const Stack = createStack<MainRoutes>('BottomTabs', {
  BottomTabs,
  SwitchEpisodic: SwitchEpisodicScreen,
  SwitchProductions: SwitchProductionsScreen,
  SignOut: SignOutScreen,
  CameraStack: form(CameraStack),
  AddItemsToChangeForm: NotThereYet,
  AddItemsToCharacterForm: NotThereYet,
  AddPropsToCharacterForm: NotThereYet,
  AddPropsToSceneForm: NotThereYet,
  AddSetPiecesToSetForm: NotThereYet,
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
  PropSceneForm: form(NotThereYet),
  EditActorForm: form(NotThereYet),
  AddPropsToCharacterSceneForm: form(NotThereYet),
  CharPropForm: form(NotThereYet),
  CharCmEpItemForm: form(NotThereYet),
  ChangeItemForm: form(NotThereYet),
  InventoryForm: form(NotThereYet),
  SetPieceForm: form(NotThereYet),
  VisibilityForm: form(NotThereYet),
  AddScenesToCharacterForm: form(NotThereYet),
  AddCharacterToSceneForm: form(NotThereYet),
  CharacterFormScreen: form(NotThereYet),
  EditSceneView: form(EditSceneScreen),
  EditPicture: form(EditPictureScreen),
  ...views,
  ...pictureScreens,
  ...exampleScreens,
})

/** The signed-in application. While the search is rebuilt nothing in it can be used. */
export function MainStack() {
  const isResetting = useAppSelector(getResettingSearch)
  useSavingOnLeave()
  return (
    <View style={styles.fill}>
      <View style={[styles.fill, isResetting && besideTheScreen]}>
        <Stack />
      </View>
      {isResetting && <ResetSearchProgress />}
    </View>
  )
}

const styles = StyleSheet.create({ fill: { flex: 1 } })
