import { StyleSheet, View } from 'react-native'
import { t } from '../../../text/i18n'
import { CardTitle, commonStyles, Link, TOUCH_SIZE, ZelText } from '../../../kit'
import type { ActorRecord } from '../../../repositories/actors'
import { useNavigate } from '../../../routes/useNavigate'
import { useActorRights } from '../../../store/rights'

export function ContactCard({ episodicActor }: { episodicActor: ActorRecord }) {
  const navigate = useNavigate()
  const { phone_primary, phone_secondary, email_primary, email_secondary } = episodicActor
  const edit = () => navigate('EditActorForm', { epActor: episodicActor, fields: 'contact' })
  return (
    <View style={[commonStyles.card, commonStyles.shadow, styles.card]}>
      <CardTitle onEdit={useActorRights().contact ? edit : undefined}>
        {t('actorView.contactInfo').toUpperCase()}
      </CardTitle>
      <Phone number={phone_primary} />
      {Boolean(phone_secondary) && <Phone number={phone_secondary} />}
      <Email address={email_primary} />
      {Boolean(email_secondary) && <Email address={email_secondary} />}
    </View>
  )
}

function Phone({ number }: { number: string | null }) {
  return (
    <View style={styles.row}>
      <ZelText bold>{t('actorView.phone').toUpperCase()}</ZelText>
      {Boolean(number) && <Link url={`tel:${number}`}>{number!}</Link>}
    </View>
  )
}

function Email({ address }: { address: string | null }) {
  return (
    <View style={styles.row}>
      <ZelText bold>{t('actorView.email').toUpperCase()}</ZelText>
      <ZelText style={styles.address}>{address}</ZelText>
    </View>
  )
}

const styles = StyleSheet.create({
  card: { paddingTop: 5, paddingHorizontal: 15, paddingBottom: 10 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: TOUCH_SIZE },
  address: { flex: 1, minWidth: 0 },
})
