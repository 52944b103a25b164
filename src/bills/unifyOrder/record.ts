import type { BillFunction } from '@/core/pure/permissionTables'
import { closedTo } from '@/bill-common/j4/j4Header'
import { inEdition } from '@/bill-common/editions'
import type { ReceiptHeader, ReceiptLine } from '@/bill-common/j4/receipts/receipt'
import type { House, LineGoods } from '@/bill-common/lines'
import type { Photo } from '@/bill-common/photos/photos'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** Receipts of goods that the distribution centre has shipped to a store. */
export interface Header extends ReceiptHeader {
  /**
   * `evaluateFlag` "1": the centre can be evaluated. `editInHouse` "0": lines of the same goods can be received
   * together.
   */
  houseDTO?: House & { evaluateFlag?: string; editInHouse?: string }
  deliverDate?: number
}

export interface Line extends Omit<ReceiptLine, 'images'> {
  billId?: string
  goodsDTO?: (LineGoods & { styleName?: string }) | null
  outOrderAmount?: number
  /** The accepted amount. `checkFlag` is "1" once the line is accepted. */
  checkAmount?: number | string
  checkFlag?: string
  /** 2: the line may receive more than was shipped. */
  autoType?: number
  /** True if the goods were expected but have not arrived. */
  shortageFlag?: boolean
  images?: Photo[] | null
  additional?:
    | (ReceiptLine['additional'] & {
        /** The ordered and the shipped amount in the second unit. */
        assistUnitOrderAmount?: number
        assistUnitOutAmount?: number
      })
    | null
}

export type Bill = BillEditor<Header, Line, 'distributionInBill'>

export const { can, isOn } = rightsOf('distributionInBill')
export type Right = BillFunction<'distributionInBill'>

/** Locks the attachments. */
export const isClosed = closedTo(can)

/** True for goods that came back into stock: these bills are no deliveries. */
export const isFromReturn = ({ autoType }: Header): boolean => autoType === 1

export const isAcceptanceClosed = (header: Header): boolean =>
  isClosed(header) || isFromReturn(header) || header.autoType === 9

export const isAccepted = ({ checkFlag }: Line): boolean => checkFlag === '1'

export const dateLabel = (): string => (inEdition('ED_BIRCH') ? '入库日期' : '业务日期')
