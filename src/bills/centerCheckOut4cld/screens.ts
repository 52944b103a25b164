import { differenceScreen } from '@/bill-common/cloud/counts/difference'
import { centerCheckOut4cld } from './family'

export const Details = differenceScreen(centerCheckOut4cld)
