import type { BillFunction } from '@/core/pure/permissionTables'
import { closedTo } from '@/bill-common/j4/j4Header'
import { inEdition } from '@/bill-common/editions'
import type { ReceiptHeader, ReceiptLine } from '@/bill-common/j4/receipt'
import type { House, LineGoods } from '@/bill-common/lines'
import type { Photo } from '@/bill-common/photos/photos'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** Goods that the distribution centre has shipped to a store. */
export interface Header extends ReceiptHeader {
  /** "1": the centre can be scored; "0": lines of the same goods can be received together. */
  houseDTO?: House & { evaluateFlag?: string; editInHouse?: string }
  deliverDate?: number
}

export interface Line extends Omit<ReceiptLine, 'images'> {
  billId?: string
  goodsDTO?: (LineGoods & { styleName?: string }) | null
  outOrderAmount?: number
  /** What was accepted, and whether it was: "1". */
  checkAmount?: number | string
  checkFlag?: string
  /** 2: the line takes more than was shipped. */
  autoType?: number
  /** The goods were expected and have not come. */
  shortageFlag?: boolean
  images?: Photo[] | null
  additional?:
    | (ReceiptLine['additional'] & {
        /** Ordered and shipped, in the second unit. */
        assistUnitOrderAmount?: number
        assistUnitOutAmount?: number
      })
    | null
}

export type Bill = BillEditor<Header, Line, 'distributionInBill'>

export const { can, isOn } = rightsOf('distributionInBill')
export type Right = BillFunction<'distributionInBill'>

/** Closes the attachments. */
export const isClosed = closedTo(can)

/** Goods that came back to the stock are no delivery. */
export const isFromReturn = ({ autoType }: Header): boolean => autoType === 1

export const isEditable = (header: Header): boolean => !isClosed(header) && !isFromReturn(header)

export const isAcceptanceClosed = (header: Header): boolean =>
  isClosed(header) || isFromReturn(header) || header.autoType === 9

export const isAccepted = ({ checkFlag }: Line): boolean => checkFlag === '1'

export const dateLabel = (): string => (inEdition('ED_BIRCH') ? '入库日期' : '业务日期')
