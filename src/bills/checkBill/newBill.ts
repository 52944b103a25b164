import {
  create,
  leave,
  refuseWhileOpen,
  say,
  showCreated,
  type ActionRow,
  type Step,
} from '@/bill-common/actions'
import { shopWord } from '@/bill-common/editions'
import type { Named } from '@/bill-common/family'
import { findEntries } from '@/bill-common/findEntries'
import type { House, LineGoods } from '@/bill-common/lines'
import { pickDate } from '@/ui/popups/choices'
import { lookUp } from '@/ui/popups/lookUp'
import { refuse } from '@/bill-common/refuse'
import { manualCodeRow } from '@/bill-common/headerRows'
import { lookupRow, timeText, type Row } from '@/ui/rows/rows'
import { getCustomerDateAndCurrentTime, getCustomerDateAndTime, setDate } from '@/core/pure/dates'
import { store } from '@/core/state/store'
import { $qyHttp, userUrl } from '@/server'
import { runAction, showConfirm } from '@/ui/messages'
import { checkBill } from './family'
import { memoRow } from './headerRows'
import { findGoods } from './lookups'
import { pickForNewBill } from './pickGoods'
import { can, isOn, type Bill, type Header } from './record'

/** Returns the header of a new bill. The server makes its lines. */
export const newHeader = (): Header => ({
  businessDate: timeOn(new Date()).getTime(),
  shopDTO: {},
  houseDTO: {},
  planDTO: null,
  updateIndicator: 'Append',
  unCheckZero: false,
  batchType: 1,
  batchTypeName: '合批',
})

/** Returns the moment to count for on a given day: the current time or the end of the day, by the server's setting. */
const timeOn = (day: Date): Date =>
  Number(store.systemParams.sysCheckDateFormat) === 1
    ? getCustomerDateAndCurrentTime(day)
    : getCustomerDateAndTime(day, '23:59:59')

const findHouses = (searchText: string | null, { shopDTO }: Header): Promise<House[]> =>
  $qyHttp
    .requestPost<{ shops?: House[] }>({
      url: userUrl('/houses', shopDTO?.id),
      data: { searchText, disableFalg: 0 },
      reads: true,
    })
    .then(({ shops = [] }) => shops)

const findPlans = (
  { shopDTO, houseDTO, businessDate }: Header,
  search: { keyWord?: string | null; planId: string },
): Promise<Named[]> =>
  findEntries('checkPlans', userUrl('/checkplans', shopDTO?.id), {
    workDate: `${setDate(businessDate)} 23:59:59`,
    houseId: houseDTO?.id,
    ...search,
  })

/** Drops the plan, as warehouse or date have changed. If plans are preset, the first one that fits is chosen. */
async function takeDefaultPlan(header: Header): Promise<void> {
  const planId = header.planDTO?.id ?? ''
  header.planDTO = null
  if (!isOn('defaultPlan')) return
  const [plan] = await findPlans(header, { planId })
  header.planDTO = plan ?? null
}

async function takeFirstHouse(header: Header): Promise<void> {
  const [house] = await findHouses(null, header)
  if (!house) return
  header.houseDTO = house
  await takeDefaultPlan(header)
}

/** Fills in the organisation that the user belongs to. */
export async function takeOwnShop(header: Header): Promise<void> {
  const [shop] = await findEntries<Named>('shops', userUrl('/inshopDefault'))
  if (!shop) return
  header.shopDTO = shop
  await takeFirstHouse(header)
}

async function changeDate(header: Header, start: Date): Promise<void> {
  if (!can('modifyCheckDate')) refuse('当前没有修改盘点日期权限!')
  const date = await pickDate({ start })
  const isOther = header.businessDate !== timeOn(date).getTime()
  const takesPlan = isOn('defaultPlan')
  if (isOther && !takesPlan && header.planDTO?.id)
    await showConfirm({ message: '更改盘点日期将清空盘点方案，是否确认修改?' })
  header.businessDate = date.getTime()
  if (isOther) await takeDefaultPlan(header)
}

const batchTypes = [
  { id: false, name: '分批' },
  { id: true, name: '合批' },
]

async function chooseBatchType(header: Header): Promise<void> {
  const { id, name } = await lookUp({
    title: '合批分批检索',
    find: async (keyword) => batchTypes.filter((type) => type.name.includes(keyword ?? '')),
  })
  Object.assign(header, { batchType: id, batchTypeName: name })
}

export function newBillRows(): Row<Header>[] {
  const opened = new Date()
  const shop = shopWord()
  return [
    lookupRow<Header, Named>({
      label: shop,
      field: 'shopDTO',
      title: `请选择${shop}`,
      placeholder: '请选择',
      find: (keyword, _header, paging) =>
        findEntries('shops', userUrl('/shops'), { m: 'getShopListForUserhouse', ...paging, keyword }),
      before: ({ houseDTO }) =>
        houseDTO?.id && showConfirm({ message: `更换${shop}清空仓库，是否确认修改?` }),
      after(header) {
        Object.assign(header, { houseDTO: {}, planDTO: null })
        void runAction(() => takeFirstHouse(header))
      },
    }),
    lookupRow<Header, House>({
      label: '盘点仓库',
      field: 'houseDTO',
      title: '盘点仓库检索',
      placeholder: '请选择',
      find: findHouses,
      after: (header) => void runAction(() => takeDefaultPlan(header)),
    }),
    {
      kind: 'show',
      label: '盘点日期',
      text: ({ businessDate }) => timeText(businessDate),
      tap: (header) => changeDate(header, opened),
    },
    manualCodeRow,
    lookupRow<Header, Named>({
      label: '盘点方案',
      field: 'planDTO',
      title: '盘点方案',
      placeholder: '请选择',
      clearable: true,
      find: (keyWord, header) => findPlans(header, { keyWord, planId: '' }),
    }),
    memoRow,
    {
      kind: 'show',
      label: '盘点方式',
      text: ({ batchTypeName }) => batchTypeName,
      tap: chooseBatchType,
    },
  ]
}

/** Creates the bill. `more` returns fields that say what to count. */
const make = (more: (header: Header) => object): Step<Bill> =>
  create(
    {
      ...checkBill.requests,
      create: (content) => checkBill.requests.create({ ...content, detailAdd: undefined }),
    },
    (header) => ({
      sumAccountMoney: 0,
      sumActualMoney: 0,
      sumPLMoney: 0,
      hasSumBatch: header.batchType,
      ...more(header),
    }),
  )

const makeOfPlan = make(({ planDTO }) => ({ planId: planDTO?.id, planDTO, unCheckZero: false }))

const named = ({ id, name }: Named = {}): Named => ({ id, name })

const makeOfGoods = (goods: readonly LineGoods[], unCheckZero: boolean) =>
  make(({ shopDTO, houseDTO }) => ({
    goodsIdList: goods.map(({ id }) => id),
    planDTO: null,
    unCheckZero,
    shopDTO: named(shopDTO),
    houseDTO: named(houseDTO),
  }))

const makeBill: Step<Bill> = async (bill, run) => {
  const { header } = bill
  // A bill with an id was created by an earlier try whose answer was lost, and has its goods.
  if (bill.id || header.planDTO?.id) return makeOfPlan(bill, run)
  const some = await findGoods(header, 'list4CheckBill', { start: 0, size: 50, searchText: '' })
  if (!some.length) refuse('没有品项!', 'fail')
  let making: unknown
  try {
    await pickForNewBill(header, (goods, isCleared) => (making = makeOfGoods(goods, isCleared)(bill, run)))
  } catch (declined) {
    // The user went back while the bill was being created: wait for the result, and show it.
    if (!making) throw declined
    await making
  }
}

export const newBillActions: ActionRow<Bill>[] = [
  { text: '取消', type: 'info', steps: [leave] },
  {
    text: '生成',
    type: 'primary',
    steps: [
      refuseWhileOpen<Header>([
        { applies: ({ houseDTO }) => !houseDTO?.id, message: '请先选择仓库!', toast: 'fail' },
        { applies: ({ businessDate }) => !businessDate, message: '请先选择盘点日期!', toast: 'fail' },
      ]),
      makeBill,
      say('创建盘点单成功'),
      showCreated,
    ],
  },
]
