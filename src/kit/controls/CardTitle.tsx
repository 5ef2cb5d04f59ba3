import { StyleSheet, View } from 'react-native'
import { useTranslation } from 'react-i18next'
import { HIT_SLOP, TOUCH_SIZE } from '../frames/layout'
import { Icon } from '../icons'
import { ZelHeader } from './text'
import { Touchable } from './Touchable'

interface CardTitleProps {
  children: string
  /** Given to those who may change what the card shows. */
  onEdit?: () => void
}

/** Above what a card shows. */
export function CardTitle({ children, onEdit }: CardTitleProps) {
  const { t } = useTranslation()
  return (
    <View style={styles.row}>
      <ZelHeader role="heading" aria-level={2} style={styles.text}>
        {children}
      </ZelHeader>
      {onEdit && (
        <View style={styles.atEdge}>
          <EditButton label={t('labels.edit', { name: children })} onPress={onEdit} />
        </View>
      )}
    </View>
  )
}

interface EditButtonProps {
  /** Tells a screen reader what is edited. */
  label: string
  onPress: () => void
}

export const EditButton = ({ label, onPress }: EditButtonProps) => (
  <Touchable aria-label={label} hitSlop={HIT_SLOP} onPress={onPress} style={styles.button}>
    <Icon name="edit" />
  </Touchable>
)

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', minHeight: TOUCH_SIZE },
  text: { flex: 1, minWidth: 0, paddingVertical: 8 },
  // The icon stands in the middle of its button.
  atEdge: { marginRight: -10 },
  button: { width: TOUCH_SIZE, height: TOUCH_SIZE, alignItems: 'center', justifyContent: 'center' },
})
