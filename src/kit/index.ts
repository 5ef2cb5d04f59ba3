export { AboveKeyboard } from './frames/AboveKeyboard'
export { BlueScreen, WhiteButton, WhiteHeader } from './frames/BlueScreen'
export { BottomBar, BottomBarItem, SyncLogo } from './frames/BottomBar'
export {
  AddButton,
  AddButtonRow,
  Button,
  ButtonCard,
  Checkbox,
  IconButton,
  SaveButton,
  TextButton,
} from './controls/buttons'
export { CardTitle, EditButton } from './controls/CardTitle'
export { ChoiceButton } from './controls/ChoiceButton'
export { DateText, TimeText } from './controls/DateText'
export { FoldedText } from './controls/FoldedText'
export { ErrorBoundary, ErrorPanel } from './frames/ErrorBoundary'
export { type SelectOption } from './forms/Searchable'
export { SearchableModal } from './forms/SearchableModal'
export type { OptionKey } from './forms/useSelection'
export { ReadOnly, useClosedNotice, useIsReadOnly } from './forms/readOnly'
export * from './forms/formControls'
export {
  Screen,
  ScreenWithFixedHeader,
  ScreenWithHeaderNoScroll,
  ScrollPage,
  ScrollScreenLayout,
} from './frames/Screen'
export { Header, type HeaderProps } from './frames/Header'
export { Icon, Logo, RotatingLogo, type IconName } from './icons'
export { SearchInput, ZelTextInput } from './controls/inputs'
export { KitProvider } from './frames/KitProvider'
export { Sheet } from './frames/layers'
export { commonStyles, ContentWidth, HIT_SLOP, MAX_CONTENT_WIDTH, TOUCH_SIZE } from './frames/layout'
export { useContentStyle, useGalleryPicture, useIsTablet } from './frames/layout'
export { openMarkupEditor } from './frames/MarkupEditor'
export { Menu, MenuButton } from './controls/MenuButton'
export { Link } from './controls/Link'
export { LongList, type ScrollingList } from './frames/LongList'
export { useKeepInSight } from './frames/useHeldRow'
export { useClose } from './frames/useClose'
export { useRowKey, useRowState } from './frames/useRowState'
export { MessageDialog } from './frames/MessageDialog'
export { useHasMouse } from './frames/mouse'
export { Pager, TurnButtons } from './frames/Pager'
export { type RadioOption } from './controls/RadioTableTile'
export { type RowAction, SwipeRow } from './controls/SwipeRow'
export { Strip } from './frames/Strip'
export { TabView, type TabRoute } from './frames/TabView'
export { Zoom } from './frames/Zoom'
export { ZelHeader, ZelText } from './controls/text'
export { showZelToast } from './frames/toasts'
export { Touchable, type TouchableProps } from './controls/Touchable'
export { useBackKey } from './frames/useBackKey'
