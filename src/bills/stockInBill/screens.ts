import { ask, needLines, type Step } from '@/bill-common/actions'
import { billScreen } from '@/bill-common/billScreen'
import { newHeader, ownShop } from '@/bill-common/j4/newHeader'
import { useJ4Bill, useNewJ4Bill } from '@/bill-common/j4/useJ4Bill'
import { $qySysAuth } from '@/core/state/auth'
import { showAlert, Stopped } from '@/ui/messages'
import { actions } from './actions'
import { contentOf, addLines } from './content'
import { stockInBill } from './family'
import { dateByPeriod } from './headerRows'
import type { Bill, Header } from './record'
import { createAtOnce } from './steps'

export const Details = billScreen(() => {
  const { bill, buttons } = useJ4Bill(stockInBill, actions())
  return { bill, buttons, content: contentOf(bill), maxBtn: 5 }
})

export const Create = billScreen(() => {
  const header: Header = {
    ...newHeader(),
    // Users of an area or of the whole enterprise have no organisation of their own: they choose one.
    shopDTO: ownShop(['0', '1']),
    supplierDTO: {},
    businessTypeDTO: {},
    stockEmpDTO: {},
    orderDate: Date.now(),
    arriveDate: '',
    receiveState: 0,
    assignState: 0,
    hasReckonCost: 0,
  }

  const needProductDates: Step<Bill> = async ({ lines }) => {
    if (!$qySysAuth('shopStockInBill.sysStockProductionDate')) return
    const missing = lines.filter(({ goodsDTO, productDate }) => goodsDTO?.periodFlag && !productDate)
    if (!missing.length) return
    const names = missing.map(({ goodsDTO }) => goodsDTO?.name)
    await showAlert({ message: `${names.join('<br/>')}生产日期不能为空！` })
    throw new Stopped()
  }

  const steps: Step<Bill>[] = [ask('确定生成单据吗?'), needProductDates, needLines(addLines), ...createAtOnce]
  const { bill, buttons } = useNewJ4Bill(stockInBill, header, steps, {
    preset: (begun) => begun.shopDTO?.id && dateByPeriod(begun),
  })
  return { title: '新增采购入库单', bill, buttons, content: contentOf(bill) }
})
