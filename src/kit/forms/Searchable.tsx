import { FlashList } from '@shopify/flash-list'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { ActivityIndicator, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { useTranslation } from 'react-i18next'
import { captureException } from '../../database/errorReporting'
import { BLUE, GRAY_SHADOW, GRAY_TEXT } from '../../text/colours'
import { SaveButton } from '../buttons'
import { Icon } from '../icons'
import { SearchInput } from '../inputs'
import { ZelText } from '../text'
import { Touchable } from '../Touchable'
import { useOptions } from './useOptions'

export type OptionKey = string | number | null

/** The key null is the choice of none. */
export interface SelectOption {
  value: OptionKey
  label: string
}

/** The typed text, offered as an option of its own. */
interface AddedOption {
  _isAddedOption: true
  value: string
  label: string
}

export interface SearchableProps<Option> {
  options?: Option[]
  keyExtractor?: (option: Option) => OptionKey
  labelExtractor?: (option: Option) => string
  renderItem?: (row: { item: Option; query: string }) => ReactNode
  /** Else the list searches the labels itself. */
  onSearch?: (query: string) => Promise<Option[]>
  canAddOptions?: boolean
  /** The typed text is to be added, not used as it is. */
  isVendorOption?: boolean
  /** Makes an option of the typed text and answers its key. */
  onAddOption?: (text: string) => Promise<OptionKey> | OptionKey
  /** Keys that stay as they are. */
  disabledToggleList?: OptionKey[]
  style?: StyleProp<ViewStyle>
}

export interface OneChoice {
  multiSelect?: false
  value?: OptionKey
  onChange: (key: OptionKey) => void
}

export interface ManyChoices {
  multiSelect: true
  value?: OptionKey[]
  /** On Confirm. */
  onChange: (keys: OptionKey[]) => void | Promise<void>
}

export const NO_OPTIONS: never[] = []
export const valueOf = (option: unknown) => (option as SelectOption).value
export const labelOf = (option: unknown) => (option as SelectOption).label

export function Searchable<Option = SelectOption>(props: SearchableProps<Option> & (OneChoice | ManyChoices)) {
  const { options = NO_OPTIONS, keyExtractor = valueOf, labelExtractor = labelOf, disabledToggleList = NO_OPTIONS } = props
  const { t } = useTranslation()
  const { query, changeQuery, found, isComplete } = useOptions({ ...props, options, labelOf: labelExtractor })
  const [selection, setSelection] = useSelection(props)
  // Chosen options stand first, but don't move while they are being chosen.
  const [first, setFirst] = useState(selection)
  const [isPicking, setIsPicking] = useState(false)
  const isMounted = useIsMounted()

  const text = query.trim()
  const isNew = text !== '' && found.every((option) => labelExtractor(option).toLowerCase() !== text.toLowerCase())
  const added: AddedOption[] =
    props.canAddOptions && isComplete && isNew
      ? [{ _isAddedOption: true, value: text, label: `${t(props.isVendorOption ? 'actions.add' : 'actions.use')} ${text}` }]
      : []
  const isFirst = (option: Option) => Boolean(props.multiSelect) && first.includes(keyExtractor(option))
  const rows = [...added, ...found.filter(isFirst), ...found.filter((option) => !isFirst(option))]

  function search(next: string) {
    changeQuery(next)
    setFirst(selection)
  }

  async function pick(row: Option | AddedOption) {
    if (isPicking) return
    if (!isAdded(row)) return choose(keyExtractor(row))
    setIsPicking(true)
    const key = props.onAddOption ? await orNull(props.onAddOption(row.value)) : row.value
    if (!isMounted.current) return
    setIsPicking(false)
    choose(key)
  }

  function choose(key: OptionKey) {
    if (props.multiSelect) setSelection(toggled(selection, key))
    else props.onChange(key)
  }

  return (
    <View style={[styles.fill, props.style]}>
      <SearchInput
        placeholder={t(props.canAddOptions ? 'actions.searchOrAdd' : 'actions.search')}
        value={query}
        onQueryChange={search}
      />
      <View style={styles.fill} role={props.multiSelect ? 'group' : 'radiogroup'}>
        <FlashList
          data={rows}
          extraData={[selection, isPicking]}
          keyExtractor={(row) => (isAdded(row) ? 'added' : String(keyExtractor(row)))}
          keyboardShouldPersistTaps="handled"
          ItemSeparatorComponent={Separator}
          ListEmptyComponent={<ZelText style={styles.empty}>{t('actions.noOptions')}</ZelText>}
          renderItem={({ item }) => {
            const key = isAdded(item) ? undefined : keyExtractor(item)
            return (
              <Row
                role={props.multiSelect ? 'checkbox' : 'radio'}
                label={isAdded(item) ? item.label : labelExtractor(item)}
                isChosen={key !== undefined && selection.includes(key)}
                isFixed={key !== undefined && disabledToggleList.includes(key)}
                isBusy={isPicking && isAdded(item)}
                onPress={() => pick(item)}
              >
                {isAdded(item) ? (
                  <ZelText style={[styles.label, styles.added]}>{item.label}</ZelText>
                ) : (
                  (props.renderItem?.({ item, query }) ?? <ZelText style={styles.label}>{labelExtractor(item)}</ZelText>)
                )}
              </Row>
            )
          }}
        />
      </View>
      {props.multiSelect && <Confirm disabled={options.length === 0} onPress={() => props.onChange(selection)} />}
    </View>
  )
}

const isAdded = (row: unknown): row is AddedOption => (row as AddedOption)._isAddedOption

/** Whoever makes the option has told the user why it failed. */
const orNull = (key: Promise<OptionKey> | OptionKey) => Promise.resolve(key).catch(() => null)

/** None excludes all others. */
function toggled(selection: OptionKey[], key: OptionKey) {
  if (selection.includes(key)) return selection.filter((chosen) => chosen !== key)
  return key === null ? [null] : [...selection.filter((chosen) => chosen !== null), key]
}

/** Starts again when other keys are given. */
function useSelection({ multiSelect, value }: OneChoice | ManyChoices) {
  const given = multiSelect ? (value ?? NO_OPTIONS) : value === undefined ? NO_OPTIONS : [value]
  const [former, setFormer] = useState(given)
  const state = useState<OptionKey[]>(given)
  if (given.join() !== former.join()) {
    setFormer(given)
    state[1](given)
  }
  return state
}

function useIsMounted() {
  const isMounted = useRef(false)
  useEffect(() => {
    isMounted.current = true
    return () => {
      isMounted.current = false
    }
  }, [])
  return isMounted
}

interface RowProps {
  role: 'checkbox' | 'radio'
  label: string
  isChosen: boolean
  isFixed: boolean
  isBusy: boolean
  onPress: () => void
  children: ReactNode
}

function Row({ role, label, isChosen, isFixed, isBusy, onPress, children }: RowProps) {
  return (
    <Touchable
      role={role}
      aria-label={label}
      aria-checked={isChosen}
      aria-busy={isBusy}
      disabled={isFixed}
      onPress={onPress}
      style={styles.row}
    >
      <View style={styles.fill}>{children}</View>
      {isBusy && <ActivityIndicator color={BLUE} />}
      {isChosen && <Icon name="checkCircle" color={isFixed ? GRAY_SHADOW : BLUE} />}
    </Touchable>
  )
}

const Separator = () => <View style={styles.separator} />

function Confirm({ disabled, onPress }: { disabled: boolean; onPress: () => void | Promise<void> }) {
  const { t } = useTranslation()
  const [isLoading, setIsLoading] = useState(false)

  async function confirm() {
    setIsLoading(true)
    await Promise.resolve(onPress()).catch(captureException)
    // A second press would reach the screen that is just closing.
    await new Promise((resolve) => setTimeout(resolve, 400))
    setIsLoading(false)
  }

  return (
    <SaveButton disabled={disabled} isLoading={isLoading} onPress={confirm} style={styles.confirm}>
      {t('actions.confirm').toUpperCase()}
    </SaveButton>
  )
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 52,
    paddingVertical: 13,
    paddingHorizontal: 10,
    outlineOffset: -3,
  },
  label: { fontSize: 16 },
  added: { color: BLUE },
  separator: { height: 2, marginHorizontal: 10, backgroundColor: 'rgb(223, 230, 240)' },
  empty: { marginTop: 60, fontSize: 16, textAlign: 'center', color: GRAY_TEXT },
  confirm: { marginVertical: 15 },
})
