import { billFamilies } from '@/core/pure/billFamilies'
import { $qyAuth } from '@/core/state/auth'
import { store } from '@/core/state/store'
import { isAt, isBeingWeighed, type CloudHeader, type Named } from '@/bill-common/cloudBill'
import { defineFamily, type SentBill } from '@/bill-common/family'
import type { BillLine } from '@/bill-common/lines'
import type { BillEditor } from '@/bill-common/useBillEditor'
import { $qyApi } from '@/server'

export interface Picture {
  id: string
  url: string
}

export interface CentreInHeader extends CloudHeader {
  /** 28: made by hand. */
  createWay?: number
  supplierDTO?: Named & { editTaxesFlag?: boolean }
  /** The supplier's settings on a stored bill. */
  hsmSupplierDTO?: { editTaxesFlag?: boolean }
  transMoney?: number | string
  images?: Picture[]
  /** The bill that this one was made from. */
  fatherId?: string
  detailCount?: number
  sumTaxInMoney?: number
  billState?: number
  updateIndicator?: string
  /** What the audit does with lines that were not scanned. */
  unScanItemFlag?: string
  toContinue4Tax?: string
}

export interface CentreInLine extends BillLine {
  inHouseDTO?: Named | null
  busUnitInAmount?: number | string
  inAssistAmount?: number
  assistUnit?: string
  assistUnitFlag?: boolean
  price?: number
  taxPrice?: number
  /** In percent. */
  tax?: number
  noTransMoney?: number
  noTransInTaxesMoney?: number
  inMoney?: number
  inMoneyWithTax?: number
  taxInMoney?: number
  transMoney?: number
  inBusPlanAmount?: number
  inPlanPrice?: number
  parentAmount?: number
  giftFlag?: boolean
  memo?: string
  /** The production date. */
  makeTime?: number
  batchCode?: string
  /** 1: scanned. */
  scanFlag?: number
  /** 3: added to a bill that was not made by hand. */
  entryFlag?: number | string
  /** Set on lines that came with such a bill. */
  father?: unknown
  canChangePriceFlag?: boolean
  canChangeTaxFlag?: boolean
}

export type CentreInBill = BillEditor<CentreInHeader, CentreInLine>

export const isHandMade = ({ createWay }: CentreInHeader): boolean => createWay === 28

/** Lines can still be looked at closely while the goods are being weighed. */
export const isOpenToUser = (header: CentreInHeader): boolean =>
  !header.id || (!isAt('unCheck', 'checked')(header) && $qyAuth('stockInBill4cld.save'))

/** Goods that a distribution centre receives from a supplier, in one or more of its warehouses. */
export const centreIn = defineFamily<CentreInHeader, CentreInLine>({
  ...billFamilies.stockInBill4cld,
  rights: 'stockInBill4cld',

  read: (id) =>
    $qyApi<{ storeBills: SentBill<CentreInHeader, CentreInLine>[] }>(
      'stockInBill4cld.getOrderDetails',
      id,
    ).then(({ storeBills }) => storeBills[0]),

  isEditable: (header) => isOpenToUser(header) && !isBeingWeighed(header),
  houseOf: ({ inHouseDTO }) => inHouseDTO,

  complete(header, lines) {
    if (!header.id) return { houseDTO: { ...lines[0]?.inHouseDTO } }
    if (!isHandMade(header) && header.businessTypeDTO) {
      for (const line of lines) if (line.changeType === 'add') line.entryFlag = '3'
    }
    return { resetFlag: Number(store.systemParamsCld.stockIn_resetBusDate) === 0 }
  },
})
