import { defineBill } from '../billResource'
import { centre, warehouses } from '../data/organisations'
import { suppliers } from '../data/partners'
import { accounts } from '../data/people'
import { named } from '../data/records'
import {
  daysAgo,
  linesByBarCode,
  pickFlatGoods,
  pricedLine,
  received as moneys,
  round,
  sumOf,
} from '../pickLines'
import { Refusal, type Call, type Fields, type Route } from '../route'

const [vegetables, frozen] = warehouses.filter(({ shopId }) => shopId === centre.id)
const users = accounts.map(({ id, name }) => named(id, name))

function received(code: string, busUnitInAmount: number, inHouseDTO = vegetables): Fields {
  const line = pricedLine(code, busUnitInAmount, moneys, { inHouseDTO })
  const { assistUnit, assistUnitRatio } = line.goodsDTO as Fields
  return {
    ...line,
    tax: round(Number(line.tax) * 100),
    assistUnit,
    inAssistAmount: assistUnit ? round(busUnitInAmount / Number(assistUnitRatio)) : 0,
    noTransMoney: line.inMoney,
    noTransInTaxesMoney: line.inMoneyWithTax,
    transMoney: 0,
    canChangePriceFlag: true,
    canChangeTaxFlag: true,
  }
}

const header = {
  rdcDTO: centre,
  businessTypeDTO: named('0430_0010_0100', '中心采购入库单'),
  busUser: users[1],
  billEmp: '李强',
  billMemo: '',
}

export const bills = [
  defineBill({
    server: 'cld',
    resource: 'stockInBill',
    numberPrefix: 'ZXRK',
    preset: {
      weightState: '0',
      createWay: 28,
      transMoney: 0,
      images: [],
      hsmSupplierDTO: { editTaxesFlag: true },
    },
    summary: (bill) => ({ sumTaxInMoney: sumOf(bill, 'inMoneyWithTax') }),
    seed: () => [
      {
        ...header,
        supplierDTO: suppliers[0],
        businessDate: daysAgo(3),
        createWay: 1,
        fatherId: 'order1',
        details: [{ ...received('1101', 30), inBusPlanAmount: 30, father: 'order1' }],
      },
      {
        ...header,
        supplierDTO: suppliers[2],
        businessDate: daysAgo(1),
        billStateFlag: '3',
        details: [received('3003', 50, frozen)],
      },
      {
        ...header,
        supplierDTO: suppliers[0],
        billStateFlag: '1',
        details: [received('1002', 200), received('1103', 160)],
      },
      { ...header, supplierDTO: suppliers[1], details: [received('2102', 60, frozen), received('2103', 80)] },
    ],
  }),
]

function scanForLine({ fields }: Call): Fields {
  const [line] = linesByBarCode(fields.barCode)
  if (!line) throw new Refusal('未查询到该品项')
  return line
}

const resource = '/accounts/:account/stockInBill'

export const routes: Route[] = [
  {
    path: `${resource}/users/:user/centerInDetails`,
    answer: (call) =>
      pickFlatGoods(call).map((row) => ({ ...row, canChangePriceFlag: true, canChangeTaxFlag: true })),
  },
  { path: `${resource}/users/:user/scancode`, answer: scanForLine },
  {
    path: `${resource}/scancode`,
    answer: (call) =>
      pickFlatGoods({ ...call, fields: { keyword: call.fields.barcode, size: -1 } }).map((row) => ({
        ...row,
        adviseAmount: 2,
        batchCode: 'P1',
      })),
  },
  { path: `${resource}/users/:user/centerInUsers`, answer: () => users },
]
