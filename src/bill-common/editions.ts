import { store } from '@/core/state/store'

/** Whether the server runs one customer's edition, such as "ED_BIRCH". */
export const inEdition = (edition: string): boolean => store.systemParams.customVersion === edition

/** One customer's bills are dated by the day. */
export const areDatesDays = (): boolean => inEdition('ED_CEDAR')

/** What an organisation is called on the screens of transfers between them. */
export const shopWord = (): string => (inEdition('ED_ALDER') ? '公司' : '机构')
