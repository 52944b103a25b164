import { reactive } from 'vue'
import { $qyStateMiddleware } from '@/core/pure/states'
import { runSteps } from '@/bill-common/actions'
import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { isHandMade, outBoundReasons } from '@/bill-common/cloud/outBoundHeader'
import { placesOf } from '@/bill-common/cloud/outBoundLine'
import { outBoundLines } from '@/bill-common/cloud/outBoundLines'
import type { Named } from '@/bill-common/family'
import { findEntries } from '@/bill-common/findEntries'
import type { GoodsClass } from '@/bill-common/goods-picker/useClassedList'
import { pairOf } from '@/bill-common/lines'
import { callApi, userUrl } from '@/server'
import { store } from '@/core/state/store'
import { calculateStock } from './actions'
import { distributionOutBill4cld, type Bill, type Header, type Line } from './family'
import { headerTabs } from './headerRows'
import { billCell, calculation, lineCell } from './lineRules'

const { getStateName } = $qyStateMiddleware

const housesOf = (owner: Named | undefined, m: string) => ({
  title: '仓库检索',
  find: (keyword: string | null) =>
    findEntries<Named>('shops', userUrl('/houses', owner?.id), { keyword, m }),
})

const lines = outBoundLines(distributionOutBill4cld, {
  title: '编辑统配出库单明细',
  reasons: (header) => outBoundReasons(header, '请先选择门店!', !header.id && '请先选择单据类型!'),
  cell: lineCell,
  calculation,
  houses: ({ rdcDTO, inShopDTO }, last) => ({
    addText: '添加发货仓库',
    lookup: housesOf(rdcDTO, 'list4ShopOrderBill'),
    second: {
      addText: '添加收货仓库',
      lookup: housesOf(inShopDTO, 'list4DistributionOutBillTC'),
      missing: '请先选择发货仓库!',
      first: last,
      join: pairOf,
    },
  }),
  receiverField: 'shopId',
  findClasses: (shopId) =>
    callApi<{ goodsTypes: GoodsClass[] }>('distributionOutBill4cld.getItemClass', shopId).then(
      ({ goodsTypes }) => goodsTypes,
    ),
  scan: {
    rule: () => store.systemParamsCld.disOut_scanItemAddMethod,
    goesOn: true,
    place(house) {
      const { out, into } = placesOf(house)
      return `出库仓库：${out.name}，入库仓库：${into?.name}`
    },
  },
})
export const { addLines } = lines

export function contentOf(bill: Bill): ContentDefinition<Header, Line> {
  const stock = reactive(new Map<string, number>())
  const ofLines = lines.contentOf(bill, () => isHandMade(bill.header))

  return {
    ...ofLines,
    tabs: headerTabs(bill),
    states: ({ sortingState, billStateFlag }) => [
      distributionOutBill4cld.can('sortingState')
        ? getStateName('sortingState')(sortingState ?? '')
        : undefined,
      getStateName('stateCld')(billStateFlag ?? ''),
    ],
    cell: billCell(bill, stock),
    icons: () => [
      ...ofLines.icons(),
      {
        icon: 'countStock',
        label: '计算库存',
        shown: Boolean(bill.id) && distributionOutBill4cld.can('calculationInventory'),
        tap: () => runSteps(bill, [calculateStock(stock)]),
      },
    ],
  }
}
