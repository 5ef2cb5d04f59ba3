import { joined } from './joined'

interface Person {
  first_name?: string | null
  last_name?: string | null
}

export const getFullName = (person: Person | null | undefined) => joined(' ', person?.first_name, person?.last_name)
