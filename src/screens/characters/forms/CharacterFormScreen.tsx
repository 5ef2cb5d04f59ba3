import { useRoute } from '@react-navigation/native'
import { t } from '../../../text/i18n'
import { charFormDefaultValues } from '../../../cards/forms'
import { type Changes, FormScreen, useForm, ZelInput, ZelMultiSelect, ZelSelect, ZelTextArea } from '../../../kit'
import { getEpCharById, getProdIdsByEpCharId, updateCharsInProds } from '../../../repositories/characters'
import { isTraditionalEpisodic } from '../../../repositories/sql/characterNumbers'
import type { MainRoutes } from '../../../routes'
import { useSelectedEpisodic, useSortedProductionsForSelectedEpisodic, useUserId } from '../../../store/accessors'
import { useActorsByEpisodicId, useFormattedEpisodicIds } from '../../../store/lists/readOptions'
import { usePermission } from '../../../store/rights'
import { useReading } from '../../../store/useReading'

const defaultValues = { ...charFormDefaultValues, prodIds: [] as number[] }

const GENDERS = ['None', 'Male', 'Female', 'Non-binary'].map((label, value) => ({ value, label }))

/** The form of a principal character. In a series, the user can also add the character to more episodes. */
export function CharacterFormScreen() {
  const userId = useUserId()!
  const { episodicCharacterId } = useRoute().params as MainRoutes['CharacterFormScreen']
  const hasEpisodes = isTraditionalEpisodic(useSelectedEpisodic())
  const productionIds = useSortedProductionsForSelectedEpisodic().map(({ api_id }) => api_id)
  const actors = useActorsByEpisodicId() ?? []
  const episodes = useFormattedEpisodicIds()
  const character = useReading(
    () => readCharacter(episodicCharacterId, productionIds),
    [episodicCharacterId, productionIds],
  )
  const form = useForm({ defaultValues, record: character })
  const { field } = form
  const formerProdIds: number[] = form.getFormer()?.prodIds ?? []

  async function save({ prodIds = formerProdIds, first_name, ...changes }: Changes<typeof form>) {
    if (first_name === '') {
      return form.setError('first_name', { type: 'oneRequired', message: t('inventoryForm.nameRequired') })
    }
    if (hasEpisodes && prodIds.length === 0) {
      return form.setError('prodIds', { message: t('AddCharactersForm.episodicError') })
    }
    const chosen = hasEpisodes || formerProdIds.length > 0 ? prodIds : productionIds.slice(0, 1)
    const fields = { ...changes, first_name: first_name?.toUpperCase(), api_id: episodicCharacterId }
    await updateCharsInProds(fields, formerProdIds, userId, chosen)
  }

  return (
    <FormScreen
      form={form}
      title={t('EditCharactersForm.editTitle')}
      onSave={save}
      failure={t('setPieceForm.error')}
      readOnly={!usePermission().admin_access}
    >
      <ZelInput
        {...field('char_num')}
        label={t('AddCharactersForm.charNum')}
        placeholder={t('AddCharactersForm.charNum')}
        rules={{ maxLength: 500 }}
        disabled={Boolean(character.answer?.char_num_by_prod)}
      />
      <ZelInput
        {...field('first_name')}
        label={t('AddCharactersForm.charName')}
        placeholder={t('AddCharactersForm.charNamePlaceholder')}
        rules={{ maxLength: 500 }}
      />
      <ZelSelect
        {...field('episodic_actor_id')}
        label={t('AddCharactersForm.actor')}
        placeholder={t('AddCharactersForm.actorPlaceholder')}
        options={actors}
      />
      <ZelSelect
        {...field('gender')}
        label={t('AddCharactersForm.gender')}
        placeholder={t('AddCharactersForm.genderPlaceholder')}
        options={GENDERS}
      />
      <ZelInput
        {...field('approx_age')}
        label={t('AddCharactersForm.age')}
        placeholder={t('AddCharactersForm.agePlaceholder')}
        rules={{ maxLength: 500 }}
      />
      <ZelTextArea
        {...field('description')}
        label={t('AddCharactersForm.description')}
        placeholder={t('AddCharactersForm.descriptionPlaceholder')}
        rules={{ maxLength: 1000 }}
      />
      {hasEpisodes && (
        <ZelMultiSelect
          {...field('prodIds')}
          label={t('AddCharactersForm.episode').toUpperCase()}
          placeholder={t('AddCharactersForm.episodePlaceholder')}
          options={episodes}
          disabledToggleList={formerProdIds}
        />
      )}
    </FormScreen>
  )
}

async function readCharacter(episodicCharacterId: number, productionIds: readonly number[]) {
  const character = await getEpCharById(episodicCharacterId)
  if (!character) return null
  const char_num = character.char_num_by_prod ? 'MULTI' : character.char_num
  return { ...character, char_num, prodIds: await getProdIdsByEpCharId(episodicCharacterId, productionIds) }
}
