import { useRoute } from '@react-navigation/native'
import { useTranslation } from 'react-i18next'
import { FormGallery, inventoryFormDefaultValues, useCreateVendor, useWaitingPhotos } from '../../cards/forms'
import { BarCodeScannerModal } from '../../cards/pictures'
import {
  type Changes,
  commonStyles,
  FormScreen,
  useForm,
  ZelCheckbox,
  ZelDatePicker,
  ZelHeader,
  ZelInput,
  ZelNumber,
  ZelSelect,
  ZelTextArea,
} from '../../kit'
import { episodicPropService } from '../../repositories/inventory'
import { useAppSelector, useSelectedEpisodicId, useUserId } from '../../store/accessors'
import { useCanEdit } from '../../store/rights'
import { dispositionOptions, purchaseTypeOptions } from '../../store/lists/inventoryOptions'
import * as options from '../../store/lists/options'
import { useReading } from '../../store/useReading'

/** A prop with every kind of field. The real forms are written like this one. */
export function PropExample() {
  const { t } = useTranslation()
  const userId = useUserId()!
  const episodicId = useSelectedEpisodicId()!
  const { propId } = (useRoute().params ?? {}) as { propId?: string }
  const stored = useReading(() => episodicPropService.getEpisodicPropById(propId ?? ''), [propId])
  const form = useForm({ defaultValues: inventoryFormDefaultValues, record: propId ? stored : 'new' })
  const { field } = form

  const vendor = { options: useAppSelector(options.getPrVendorOptions), onAddOption: useCreateVendor('PR') }
  const characters = useAppSelector(options.getEpCharOptions)
  const categories = useAppSelector(options.getPropCategoryOptions)
  const statuses = useAppSelector(options.getPropStatusOptions)
  const locations = useAppSelector(options.getPropStorageLocationOptions)

  const title = (form.watch('name') ?? '').trim()
  const waiting = useWaitingPhotos()
  const prop = stored.answer
  const ids = prop ? { id: prop.id, api_id: prop.api_id } : { uuid: waiting.uuid }
  const pictureData = { department: 'PR' as const, tags: [{ type: 'episodic_prop' as const, title, ...ids }] }

  async function save(changes: Changes<typeof form>) {
    if (propId) await episodicPropService.updateProp(userId, { ...changes, id: propId })
    else await create(changes)
  }

  async function create(fields: Changes<typeof form>) {
    const { createEpisodicPropWithTags } = episodicPropService
    await createEpisodicPropWithTags(userId, fields, episodicId, waiting.photos)
    waiting.areTagged()
  }

  return (
    <FormScreen
      form={form}
      title={t(propId ? 'charPropForm.editTitle' : 'charPropForm.createNew')}
      onSave={save}
      readOnly={!useCanEdit().PR}
    >
      <ZelInput
        {...field('name')}
        label={t('propForm.propName')}
        errorName={t('propForm.propName')}
        rules={{ required: true, maxLength: 100 }}
      />
      <ZelTextArea {...field('description')} label={t('propForm.description')} rules={{ maxLength: 1000 }} />
      <ZelHeader style={commonStyles.label}>{t('charPropForm.photos')}</ZelHeader>
      <FormGallery pictureData={pictureData} newPictures={waiting.photos} propId={propId} />
      <ZelSelect {...field('episodic_character_id')} label={t('inventoryForm.character')} options={characters} />
      <ZelCheckbox {...field('is_personal')} label={t('inventoryForm.personal')} />
      <ZelInput {...field('color')} label={t('inventoryForm.color')} rules={{ maxLength: 255 }} />
      <ZelInput {...field('size')} label={t('inventoryForm.size')} rules={{ maxLength: 255 }} />
      <ZelSelect {...field('category_id')} label={t('inventoryForm.category')} options={categories} />
      <ZelInput {...field('sku')} label={t('inventoryForm.barcode')} rules={{ maxLength: 255 }} />
      <BarCodeScannerModal label={`${title} SKU`.trim()} onUseCode={(code) => form.setValue('sku', code)} />
      <ZelSelect {...field('status_id')} label={t('inventoryForm.status')} options={statuses} />
      <ZelSelect {...field('storage_location_id')} label={t('inventoryForm.storageLocation')} options={locations} />
      <ZelNumber {...field('quantity')} label={t('inventoryForm.quantity')} rules={{ maxLength: 11 }} />
      <ZelInput {...field('quantity_notes')} label={t('inventoryForm.quantityNotes')} rules={{ maxLength: 500 }} />
      <ZelNumber {...field('unit_price')} label={t('inventoryForm.unitPrice')} rules={{ maxLength: 12 }} decimal />
      <ZelNumber {...field('total_cost')} label={t('inventoryForm.totalCost')} rules={{ maxLength: 12 }} decimal />
      <ZelSelect {...field('disposition')} label={t('inventoryForm.disposition')} options={dispositionOptions} />
      <ZelInput {...field('asset_num')} label={t('inventoryForm.assetNumber')} rules={{ maxLength: 50 }} />
      <ZelSelect {...field('purchase_type')} label={t('inventoryForm.purchaseType')} options={purchaseTypeOptions} />
      <ZelSelect {...field('vendor_id')} label={t('inventoryForm.vendor')} canAddOptions isVendorOption {...vendor} />
      <ZelDatePicker {...field('start_date')} label={t('inventoryForm.fromDate')} />
      <ZelDatePicker {...field('end_date')} label={t('inventoryForm.toDate')} />
    </FormScreen>
  )
}
