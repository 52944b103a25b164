import type { BillCall } from '../bill'
import { defineBill } from '../billResource'
import { clientMarks, listOf, viewBill, without } from '../billStore'
import { audit, same } from '../billStates'
import { stores, warehouses } from '../data/organisations'
import { named } from '../data/records'
import { page } from '../lookup'
import { billLine, pickLines, round } from '../pickLines'
import { isFields, Refusal, type Call, type Route } from '../route'
import type { Bill, Fields } from '../types'
import { newId, type World } from '../world'

const [store] = stores
const [kitchen, , dryStore] = warehouses.filter(({ shopId }) => shopId === store?.id)

/**
 * A material of a finished product. `crude` is the amount per unit of the product, and also the default for
 * the amount used.
 */
function material(code: string, crude?: number, unitName?: string): Fields {
  const { goodsDTO, unitDTO, price } = billLine(code, {}, unitName)
  return { goodsDTO, unitDTO, crude, factCount: crude ?? 1, referencePrice: price, memo: '' }
}

interface Recipe {
  code: string
  unitName: string
  bomDTO: { id: string; name: string; lockFlag: boolean }
  bomDetail: Fields[]
}

const recipe = (
  code: string,
  unitName: string,
  name: string,
  bomDetail: Fields[],
  lockFlag = false,
): Recipe => ({
  code,
  unitName,
  bomDTO: { id: `car-${code}-${name}`, name, lockFlag },
  bomDetail: bomDetail.map((row) => ({ ...row, bomDTO: { id: `car-${code}-${name}` } })),
})

const recipes = [
  recipe('4005', '桶', '小锅熬制', [material('4004', 0.5), material('4101', 0.1), material('4003')]),
  recipe('4005', '箱', '大锅熬制', [material('4004', 2.8), material('4003', 1)]),
  recipe('2102', '千克', '分割速冻', [material('2101', 1.4)]),
  recipe('4001', '瓶', '总部秘方', [material('4003', 0.2)], true),
]

/** The finished products as the picker lists them, each with its first recipe. */
const finished = [...new Set(recipes.map(({ code }) => code))].flatMap((code) => {
  const first = recipes.find((known) => known.code === code)
  return first ? [{ ...billLine(code, {}, first.unitName), ...first }] : []
})

/** A stored line whose materials were used as its recipe says. */
function made(code: string, factCount: number, more: Fields = {}): Fields {
  const { unitName: _name, code: _code, ...line } = finished.find((known) => known.code === code) ?? {}
  const price = Number((line as Fields).price)
  return {
    ...line,
    factCount,
    factMoney: round(price * factCount),
    processingFee: 0,
    bomDetail: listOf((line as Fields).bomDetail).map((row) => {
      const theoryCount = round(Number(row.crude ?? 0) * factCount)
      return { ...row, theoryCount, factCount: theoryCount || 1, planCount: theoryCount }
    }),
    ...more,
  }
}

const idOf = (record: unknown) => (isFields(record) ? record.id : undefined)

/**
 * Moves the changed materials into their product lines. New materials arrive twice: in their own list, and
 * inside the product line if that is sent too. If it isn't, the recipe tells the product.
 */
function usualContent(sent: Fields, bill?: Bill): Fields {
  const { finishDetail: _none, finishDetailAdd, finishDetailMdf, finishDetailDel, ...others } = sent
  const { bomDetailAdd, bomDetailMdf, bomDetailDel, ...header } = others
  const changed = listOf(bomDetailMdf)
  const removed = listOf(bomDetailDel)
    .map(({ id }) => id)
    .filter(Boolean)
  const held = (bill?.details ?? []).flatMap((line) => listOf(line.bomDetail))
  const unknown = [...changed.map(({ id }) => id), ...removed].find(
    (id) => !held.some((row) => row.id === id),
  )
  if (unknown) throw new Refusal(`单据中没有该材料：${unknown}`)

  const lines = listOf(finishDetailMdf)
  const inLines = [...listOf(finishDetailAdd), ...lines]
    .flatMap((line) => listOf(line.bomDetail))
    .map((row) => JSON.stringify(row))
  const strays = listOf(bomDetailAdd).filter((row) => !inLines.includes(JSON.stringify(row)))
  const gone = listOf(finishDetailDel).map(({ id }) => id)

  const detailMdf = (bill?.details ?? [])
    .filter(({ id }) => !gone.includes(id))
    .map((line) => {
      const edited = lines.find(({ id }) => id === line.id)
      const added = edited
        ? listOf(edited.bomDetail).filter(({ changeType }) => changeType === 'add')
        : strays.filter(({ bomDTO }) => idOf(bomDTO) === idOf(line.bomDTO))
      const kept = listOf(line.bomDetail)
        .filter(({ id }) => !removed.includes(id))
        .map((row) => ({ ...row, ...changed.find(({ id }) => id === row.id) }))
      return { ...line, ...edited, bomDetail: [...kept, ...added] }
    })
  return { ...header, detailAdd: finishDetailAdd, detailMdf, detailDel: finishDetailDel }
}

/** Fills in the recipe's fields, which the client doesn't send. */
const complete = (bill: Bill, world: World) => {
  for (const line of bill.details) {
    const { bomDetail: _rows, unitDTO: _unit, ...bomDTO } = { ...(line.bomDTO as Fields) }
    line.bomDTO = bomDTO
    line.bomDetail = listOf(line.bomDetail).map((row) => ({
      ...without(row, clientMarks),
      id: row.id ?? newId(world, 'material'),
    }))
  }
}

/** Computes what the materials cost, and from that the cost of the products. */
function findCosts({ bill }: BillCall): void {
  for (const line of bill.details) {
    const rows = listOf(line.bomDetail)
    for (const row of rows) row.factMoney = round(Number(row.factCount) * Number(row.referencePrice ?? 0))
    line.sumMoney = round(rows.reduce((sum, { factMoney }) => sum + Number(factMoney), 0))
  }
}

const header = { shopDTO: store, inHouseDTO: kitchen, outHouseDTO: dryStore, billEmp: '王芳', billMemo: '' }

const processing = defineBill({
  server: 'j4',
  resource: 'carBill',
  rights: 'carBill',
  answerKey: 'carBills',
  numberPrefix: 'JGRK',
  tells: ['recheck', 'weighing', 'source'],
  todo: { group: '库存管理', code: 'carBill', name: '加工单' },
  contentOf: usualContent,
  complete,
  operations: {
    modifyBill: { edits: true, message: '保存成功' },
    ...same(['editAndCheck', 'batchCheck'], { ...audit, change: findCosts }),
  },
  seed: () => [
    { ...header, details: [made('4001', 12, { bomDetail: [] })] },
    { ...header, details: [made('4005', 4), made('4001', 24)] },
  ],
})

export const bills = [processing]

const path = '/accounts/:shop/carBill'

const lookup = (m: string, answer: (call: Call) => Fields): Route => ({ path, m, verb: 'POST', answer })

const inClass = (call: Call, rows: Fields[]) =>
  rows.filter(({ goodsDTO }) => {
    const { classId } = goodsDTO as Fields
    return (call.fields.goodsTypeId || classId) === classId
  })

export const routes: Route[] = [
  {
    path: `${path}/:bill/users/:user`,
    verb: 'GET',
    answer(call) {
      const { details, ...rest } = viewBill(call, processing)
      return { carBills: [{ ...rest, finishDetail: details }] }
    },
  },
  lookup('getFinishGoodsList', (call) => ({
    finishGoods: page(
      call,
      inClass(
        call,
        finished.map((row) => without(row, ['code', 'unitName'])),
      ),
    ),
  })),
  lookup('getBomList', (call) => ({
    carBomGoods: page(
      call,
      recipes
        .filter(({ code }) => `g${code}` === call.fields.goodsId)
        .map(({ code, unitName, bomDTO, bomDetail }) => ({
          name: bomDTO.name,
          bomDTO,
          bomDetail,
          unitDTO: billLine(code, {}, unitName).unitDTO,
        })),
    ),
  })),
  lookup('getBomGoodsList', (call) => ({
    bomGoods: pickLines(call).map((row) => ({ ...row, referencePrice: row.price })),
  })),
  lookup('getTeamList', (call) => ({ goodsTeam: page(call, [named('t1', '早班'), named('t2', '晚班')]) })),
]
