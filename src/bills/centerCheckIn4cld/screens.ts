import { differenceScreen } from '@/bill-common/cloud/counts/difference'
import { centerCheckIn4cld } from './family'

export const Details = differenceScreen(centerCheckIn4cld)
