import { StyleSheet } from 'react-native'
import { isFormError } from '../../platform/reporting/appErrors'
import { captureException } from '../../platform/reporting/errorReporting'
import { reasonOf } from '../../text/reasonOf'
import type { HeaderProps } from '../frames/Header'
import { ScreenWithHeaderNoScroll } from '../frames/Screen'
import { hideToast, showZelToast } from '../frames/toasts'
import { useClose } from '../frames/useClose'
import { Searchable, type SearchableProps, type SelectOption } from './Searchable'
import type { OptionKey } from './useSelection'

interface PickerScreenProps<Option>
  extends
    Pick<HeaderProps, 'title' | 'headerCenter'>,
    Pick<SearchableProps<Option>, 'options' | 'keyExtractor' | 'labelExtractor' | 'renderItem' | 'onSearch'> {
  /** Gets the chosen keys in the order in which they were chosen. */
  onSave: (keys: OptionKey[]) => Promise<unknown>
  /** What a failure tells the user. The choice stays. */
  failure: string
}

/** Several things are chosen from a long list, and then something is done with all of them. */
export function PickerScreen<Option = SelectOption>(props: PickerScreenProps<Option>) {
  const { title, headerCenter, onSave, failure, ...list } = props
  const close = useClose()

  async function save(keys: OptionKey[]) {
    hideToast()
    try {
      await onSave(keys)
      close()
    } catch (error) {
      if (isFormError(error)) return showZelToast(error.message)
      captureException(error)
      showZelToast(reasonOf(error, failure))
    }
  }

  return (
    <ScreenWithHeaderNoScroll title={title} headerCenter={headerCenter} contentContainerStyle={styles.content}>
      <Searchable {...list} multiSelect onChange={save} />
    </ScreenWithHeaderNoScroll>
  )
}

const styles = StyleSheet.create({ content: { paddingHorizontal: 15 } })
