import { reactive } from 'vue'
import { findEntries } from '@/bill-common/findEntries'
import type { GoodsClass } from '@/bill-common/goods-picker/useClassedList'
import { liveLines, type BillLine, type LineGoods } from '@/bill-common/lines'
import { refuse } from '@/bill-common/refuse'
import type { Row } from '@/ui/rows/rows'
import { askCode } from '@/bill-common/scan/askCode'
import { isQrCode } from '@/bill-common/scan/codes'
import { pickTicked } from '@/bill-common/ticked-picker/pickTicked'
import { store } from '@/core/state/store'
import { redCode2Item } from '@/device/scannerGun'
import { userUrl } from '@/server'
import { $qyToast } from '@/ui/messages'
import { newLine } from './counting'
import { findByQrCode, findGoods, makeLines } from './lookups'
import type { Bill, Header, Line } from './record'

interface GoodsRow extends BillLine {
  goodsDTO: LineGoods
}

const rowsOf = (goods: readonly LineGoods[]): GoodsRow[] => goods.map((goodsDTO) => ({ uuid: '', goodsDTO }))

const idOf = ({ goodsDTO }: BillLine) => goodsDTO?.id ?? ''

interface Picking {
  header: Header
  /** Goods to leave out of the list. */
  m: string
  /** Goods to leave out of the list. */
  heldIds?: readonly string[]
  /** Uses the picked goods. If it fails, the page stays open. */
  take(goods: LineGoods[]): unknown
  /** Buttons that pick all goods at once, and rows of settings. */
  more?: Pick<Parameters<typeof pickTicked<GoodsRow>>[0], 'bulk' | 'settings'>
}

/** Lets the user tick goods to count, by hand or with the handheld's scanner. */
async function pick({ header, m, heldIds = [], take, more }: Picking): Promise<void> {
  const find = (search: object, loading?: boolean) => {
    const { id: shopId } = header.shopDTO ?? {}
    const fields = { removeIds: heldIds, type: 2, unitLimit: true, shopId, ...search }
    return findGoods(header, m, fields, loading).then(rowsOf)
  }

  async function findByBarCode(code: string): Promise<GoodsRow[]> {
    const { itemCode } = redCode2Item(code)
    if (itemCode.length < 13) refuse('此条码无对应品项!')
    const rows = await askCode(() => find({ start: 0, size: 10, searchText: itemCode, goodsTypeId: null }))
    return rows.length ? rows : refuse('当前仓库无此品项!')
  }

  async function findByLabel(code: string, ticked: readonly GoodsRow[]): Promise<GoodsRow[]> {
    const { goodsDTO } = (await findByQrCode(code, header)) ?? {}
    if (!goodsDTO) return refuse('当前仓库无此品项!')
    if (ticked.some((row) => idOf(row) === goodsDTO.id)) refuse('不能重复添加品项！', 'fail')
    void $qyToast.success('扫码添加品项成功！')
    return rowsOf([goodsDTO])
  }

  await pickTicked<GoodsRow>({
    ...more,
    keyOf: idOf,
    findClasses: () => findEntries<GoodsClass>('goodsTypes', userUrl('/goodTypes', header.shopDTO?.id)),
    findRows: ({ classId, keyword, start, size, loading }) =>
      find({ start, size, searchText: keyword, goodsTypeId: classId || null }, loading),
    async scan(code, ticked) {
      if (!isQrCode(code)) return findByBarCode(code)
      return header.hasSumBatch ? [] : findByLabel(code, ticked)
    },
    take: (rows) => take(rows.map(({ goodsDTO }) => goodsDTO)),
  })
}

/** Adds goods that the bill doesn't have yet. */
export async function addGoods(bill: Bill): Promise<void> {
  const { header, lines } = bill
  let made: Line[] = []
  await pick({
    header,
    m: 'list4AddCheckDetail',
    heldIds: liveLines(lines).map(idOf),
    async take(goods) {
      made = await makeLines(header, goods)
    },
  })
  bill.lines.push(...made.map((line) => newLine(line, header)))
}

/** Picks the goods of a new bill. `isCleared`: goods that are not counted get a stock of 0. */
export function pickForNewBill(
  header: Header,
  make: (goods: LineGoods[], isCleared: boolean) => unknown,
): Promise<void> {
  const settings = reactive({ isCleared: Boolean(store.systemParams.sysCheckClearZero) })
  const clearing: Row<typeof settings> = { kind: 'switch', label: '未盘品项自动清零', field: 'isCleared' }
  const m = 'list4CheckBill'
  const everything = { start: 0, size: 0 }
  return pick({
    header,
    m,
    take: (goods) => make(goods, settings.isCleared),
    more: {
      settings: { record: settings, rows: [clearing] as Row<object>[] },
      bulk: [
        {
          text: '全选',
          find: ({ classId, keyword }) =>
            findGoods(header, m, {
              ...everything,
              searchText: keyword,
              goodsTypeId: classId || null,
            }).then(rowsOf),
        },
        {
          text: '有库存',
          find: () => findGoods(header, 'list4CheckBillInventory', everything).then(rowsOf),
        },
      ],
    },
  })
}
