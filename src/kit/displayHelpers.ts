import type { Picture } from '../entities/pictures'
import type { Permission } from '../entities/shows'
import { isIos } from '../platform/device/system'

type Id = string | number | null | undefined

export const keyExtractor = (item: { id?: Id; api_id?: Id } | null | undefined, index: number) =>
  String(item?.id || item?.api_id || index)
export const defaultKeyExtractor = (_: unknown, index: number) => String(index)

/** For lists whose rows are finished elements. */
export const renderElement = <Element>({ item }: { item: Element }) => item

interface Size {
  width: number
  height: number
}
export const isPortraitMode = ({ width, height }: Size) => height > width
export const isLandscapeMode = ({ width, height }: Size) => width > height

const UUID = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i

/** Whether the server has yet to give the thing its id. */
export const isNotValidApiId = (id: Id) => id == null || UUID.test(String(id))

/** The device's own copy of a photo has no watermark yet: the picture viewer lays one over it. */
export const showTempWatermark = (
  permission: Pick<Permission, 'watermark'>,
  picture: Pick<Picture, 'upload' | 'uploaded_not_downloaded'>,
) => Boolean(permission.watermark && (picture.upload || picture.uploaded_not_downloaded))

/** What tells that the keyboard comes and goes. */
export const keyboardEvents = isIos
  ? ({ show: 'keyboardWillShow', hide: 'keyboardWillHide' } as const)
  : ({ show: 'keyboardDidShow', hide: 'keyboardDidHide' } as const)

/** How forms keep clear of the keyboard. */
export const keyboardAvoidingViewBehavior = isIos ? 'padding' : undefined

/** Unless told otherwise, as long as a screen takes to leave. */
export const sleep = (milliseconds = 400) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds))
