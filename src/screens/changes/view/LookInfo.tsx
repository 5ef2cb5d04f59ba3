import { NotThereYet } from '../../../cards/NotThereYet'

export const LookInfo = () => <NotThereYet />
