import { useRemoval } from '../../../cards'
import { TextButton, useClose, useFormContext } from '../../../kit'

interface RemoveButtonProps {
  children: string
  title: string
  message: (name: string) => string
  onRemove: () => Promise<unknown>
  failure: string
}

/** Takes a thing out of where its form belongs to, and closes the form. The thing itself stays. */
export function RemoveButton({ children, title, message, onRemove, failure }: RemoveButtonProps) {
  const ask = useRemoval()
  const close = useClose()
  const { getValues } = useFormContext()

  async function remove() {
    await onRemove()
    close()
  }

  return (
    <TextButton
      onPress={() => ask({ title, message: message((getValues().name ?? '').trim()), onRemove: remove, failure })}
    >
      {children.toUpperCase()}
    </TextButton>
  )
}
