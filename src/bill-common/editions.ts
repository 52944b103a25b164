import { store } from '@/core/state/store'

/** Whether the server runs one customer's edition, such as "ED_BIRCH". */
export const inEdition = (edition: string): boolean => store.systemParams.customVersion === edition

/** What an organisation is called on the screens of transfers between them. */
export const shopWord = (): string => (inEdition('ED_ALDER') ? '公司' : '机构')
