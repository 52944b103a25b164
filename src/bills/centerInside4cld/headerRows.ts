import { clearAfter } from '@/bill-common/actions'
import { findCentres } from '@/bill-common/cloud/cloudLookups'
import type { Named } from '@/bill-common/family'
import { makerRows, memoRow } from '@/bill-common/headerRows'
import { dateRow, lookupRow, type RowTab } from '@/ui/rows/rows'
import { callApi } from '@/server'
import type { Bill, Header } from './family'

export const findBusinessTypes = (keyword: string | null) =>
  callApi<{ businessTypes?: Named[] }>('centerInside4cld.getBusinessTypes', { data: { keyword } }).then(
    ({ businessTypes = [] }) => businessTypes,
  )

const findHouses =
  (inOutHouseFlag: 'inStoreList' | 'outStoreList') =>
  (keyword: string | null, { rdcDTO }: Header) =>
    callApi<{ shops?: Named[] }>('centerInside4cld.getHouseList', {
      shopId: rdcDTO?.id ?? '',
      inOutHouseFlag,
      keyword,
    }).then(({ shops = [] }) => shops)

const needsCentre = ({ rdcDTO }: Header) => !rdcDTO?.id && '请先选择配送中心!'

/** The header's rows. The warehouses of a new bill can change without clearing its lines. */
export function headerTabs(bill: Bill): RowTab<Header>[] {
  const isNew = !bill.id

  return [
    {
      name: '表头',
      rows: [
        lookupRow({
          label: '配送中心',
          field: 'rdcDTO',
          title: '请选择配送中心',
          find: findCentres({ selAll: 'on' }),
          before: clearAfter(bill, 'rdcDTO', '修改配送中心将清空发货仓库和单据明细，是否继续?'),
          after(header) {
            header.outStore = { id: '', name: '' }
            header.inStore = { id: '', name: '' }
          },
        }),
        lookupRow({
          label: '出库仓库',
          field: 'outStore',
          title: '请选择出库仓库',
          find: findHouses('outStoreList'),
          refusal: needsCentre,
          before: isNew ? undefined : clearAfter(bill, 'outStore', '修改发货仓库将清空单据明细，是否继续?'),
        }),
        lookupRow({
          label: '入库仓库',
          field: 'inStore',
          title: '请选择入库仓库',
          find: findHouses('inStoreList'),
          refusal: needsCentre,
          before: isNew ? undefined : clearAfter(bill, 'inStore', '修改收货仓库将清空单据明细，是否继续?'),
        }),
        dateRow({ label: '业务日期', field: 'businessDate' }),
        lookupRow({
          label: '业务类型',
          field: 'businessTypeDTO',
          title: '单据类型检索',
          find: findBusinessTypes,
        }),
        memoRow,
      ],
    },
    { name: '更多', rows: makerRows },
  ]
}
