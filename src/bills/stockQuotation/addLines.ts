import { refuseWhileOpen, runSteps, type Refusal } from '@/bill-common/actions'
import { importLines, type SourceBill } from '@/bill-common/bill-import/importBill'
import { findEntries } from '@/bill-common/findEntries'
import type { GoodsClass } from '@/bill-common/goods-picker/useClassedList'
import { importCell } from '@/bill-common/j4/lines/importCell'
import { clearLines, liveLines } from '@/bill-common/lines'
import { pickTicked } from '@/bill-common/ticked-picker/pickTicked'
import type { TickedRow } from '@/bill-common/ticked-picker/ticks'
import { $qyHttp, shopUrl, userUrl } from '@/server'
import { $qyAuth } from '@/core/state/auth'
import { store } from '@/core/state/store'
import { showConfirm } from '@/ui/messages'
import { prepareLine } from './family'
import type { OfferedGoods, Bill, Header, Line } from './record'
import { lineOfRequisition, type RequisitionLine } from './requisitionLines'

/** Header fields that must be filled before lines are added. A stored quotation always has its partners. */
const missing: Refusal<Header>[] = [
  { applies: ({ quotationDate }) => !quotationDate, message: '请先选择报价日期!', toast: 'fail' },
  { applies: ({ id, buyerNum }) => !id && !buyerNum, message: '请先选择买方!', toast: 'fail' },
  { applies: ({ id, sellerNum }) => !id && !sellerNum, message: '请先选择卖方!', toast: 'fail' },
]
const checkHeader = (bill: Bill) => runSteps(bill, [refuseWhileOpen(missing)])

interface GoodsRow extends TickedRow {
  goodsDTO: OfferedGoods
}

const unpriced = {
  ...{ price: 0, priceWithTax: 0, taxes: 0 },
  ...{ finalPrice: 0, finalPriceWithTax: 0, finalTaxes: 0 },
  ...{ inquiryPrice: 0, inquiryPriceWithTax: 0, inquiryTaxes: 0 },
}

/** Adds goods that the quotation doesn't have yet. */
export async function addGoods(bill: Bill): Promise<void> {
  await checkHeader(bill)
  const held = liveLines(bill.lines).map(({ goodsDTO }) => goodsDTO?.id)

  const picked = await pickTicked<GoodsRow>({
    keyOf: ({ goodsDTO }) => goodsDTO.id ?? '',
    findClasses: () => findEntries<GoodsClass>('goodsTypes', userUrl('/goodTypes')),
    findRows: ({ classId, keyword, start, size, loading }) =>
      $qyHttp
        .requestPost<{ goods?: OfferedGoods[] }>({
          url: userUrl('/goods'),
          query: { m: 'goodsPageList' },
          data: {
            ...{ paged: true, start, size, length: size },
            ...{ delids: held.join(','), searchText: keyword, goodsTypeId: classId || null },
          },
          loading,
          reads: true,
        })
        .then(({ goods = [] }) =>
          goods.map((goodsDTO) => ({ uuid: '', goodsDTO, unitDTO: goodsDTO.unitDTOS?.[0] })),
        ),
  })

  const added = picked.map(({ uuid, goodsDTO, unitDTO }): Line => ({
    ...{ uuid, goodsDTO, unitDTO, ...unpriced, changeType: 'add' },
    ...{ goodsBigDTO: goodsDTO.goodsBigDTO, goodsSmallDTO: goodsDTO.goodsSmallDTO },
    ...(bill.id && { bidPriceWithTax: 0 }),
  }))
  bill.lines = [...bill.lines, ...added]
}

interface Requisition extends SourceBill {
  details?: RequisitionLine[] | null
}

/** Replaces all lines of the quotation by those of a requisition, once they are loaded. */
export async function importRequisition(bill: Bill): Promise<void> {
  await checkHeader(bill)
  bill.linesDependOn('fatherId')
  if (bill.hasLines()) await showConfirm({ message: '重新导入单据？会清空明细！' })

  const lines = await importLines<Requisition, RequisitionLine>(
    {
      find: ({ begin, end }, paging) =>
        $qyHttp
          .requestPost<{ stockApplyBills?: Requisition[] }>({
            url: shopUrl(`/stockApplies/users/${store.loginer.loginerId}`),
            query: { m: 'importBill' },
            data: {
              ...{ ...paging, paged: true, businessDateStart: begin, businessDateEnd: end },
              billId: bill.header.id,
              billState: 1,
              rdcId: (bill.header.buyer ?? []).map(({ id }) => id).join(','),
            },
            autoErrorMsg: false,
            reads: true,
          })
          .then(({ stockApplyBills = [] }) => stockApplyBills),
    },
    {
      cell: importCell({
        label: '申请数量：',
        amount: 'busUnitAmount',
        assistLabel: '辅助数量：',
        seesMoney: () => $qyAuth('distributionInBill.seewithtaxmoney'),
      }),
      houseOf: ({ houseDTO }) => houseDTO,
      rounded: ['price', 'taxPrice', 'inMoney', 'taxInMoney', 'inMoneyWithTax', 'busUnitInAmount'],
    },
  )

  const imported = lines.map(lineOfRequisition)
  for (const line of imported) prepareLine(line)
  bill.lines = [...clearLines(bill.lines), ...imported]
  Object.assign(bill.header, { fatherId: lines[0]?.billId, autoType: 2 })
}
