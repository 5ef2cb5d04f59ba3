import type { Production } from '../entities/shows'
import { joined } from './joined'

/** "101 Pilot" */
export function getProductionName({ episode_num, prod_name }: Pick<Production, 'episode_num' | 'prod_name'>): string {
  return joined(' ', episode_num, prod_name)
}
