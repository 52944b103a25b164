import { store } from '@/core/state/store'

/** Whether the server runs one customer's edition, such as "ED_BIRCH". */
export const inEdition = (edition: string): boolean => store.systemParams.customVersion === edition

/** Whether bills are dated by the day, as for one customer. */
export const areDatesDays = (): boolean => inEdition('ED_CEDAR')

/** The word for an organisation on the screens of transfers. */
export const shopWord = (): string => (inEdition('ED_ALDER') ? '公司' : '机构')
