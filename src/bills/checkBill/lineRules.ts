import { inEdition } from '@/bill-common/editions'
import { assistAmountRow } from '@/bill-common/j4/figures/assistAmount'
import { findReasons, weightRows } from '@/bill-common/j4/lines/lineRows'
import { isWeighed, weighedLocks } from '@/bill-common/j4/lines/weighedLocks'
import { specOf, type AmountRow, type CellDefinition } from '@/bill-common/line-list/cell'
import { WrongAmount } from '@/ui/rows/wrongAmount'
import { editLineCopy } from '@/bill-common/line-list/linePopups'
import { photoRow, savePhotos } from '@/bill-common/photos/linePhotos'
import { lookupRow, show, showIf, type Row } from '@/ui/rows/rows'
import { readNumber } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import { $qyNotify } from '@/ui/messages'
import { followCount } from './counting'
import {
  can,
  hasOneUnit,
  isInColumns,
  isOn,
  unitOf,
  type Bill,
  type Header,
  type Line,
  type CountField,
} from './record'

const figure = showIf(can)

/** `dates` opens the production dates of surplus goods. It is missing where the bill can't be saved first. */
function editorRows(bill: Bill, dates?: (line: Line) => unknown): Row<Line>[] {
  const { billState, hasSumBatch } = bill.header
  return [
    show('单位', ({ goodsBusUnit, goodsCheckUnit }) => (goodsBusUnit ?? goodsCheckUnit)?.name),
    figure('账存数量', 'seeAmount', ({ accountAmount }) => accountAmount),
    figure('账存金额', 'seeMoney', ({ accountMoney }) => accountMoney),
    figure('差异数量', 'seeDiffAmount', ({ diffAmount }) => diffAmount),
    {
      ...show('生产日期', () => ''),
      tap: dates,
      takesOver: true,
      shown: ({ diffAmount }) =>
        Boolean(dates && hasSumBatch) &&
        can('seeDiffAmount') &&
        readNumber(diffAmount) > 0 &&
        bill.isEditable(),
    },
    figure('盈亏金额', 'seeCheckOutMoney', ({ checkInOutMoney }) => (billState === 1 ? checkInOutMoney : '')),
    show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
    { ...show('批次号', ({ batchCode }) => batchCode), shown: () => !hasSumBatch },
    {
      kind: 'switch',
      label: '同步库存',
      field: 'synStock',
      values: ['0', '1'],
      shown: () => isOn('viewSync'),
    },
    lookupRow<Line>({
      label: '盘点原因',
      field: 'refuseReasonDTO',
      title: '请选择盘点原因',
      find: (keyword, _line, paging) => findReasons(keyword, paging),
    }),
    { kind: 'text', label: '备注', field: 'memo', placeholder: '请输入备注' },
    ...weightRows,
    photoRow({ shown: () => Boolean(store.systemParams.sysShowDZCData) }),
  ]
}

const photoPath = (id: string) =>
  `/accounts/${store.loginer.loginerShopId}/checkbills/detailId/${id}/uploadCheckPicturesMultipleWithMaxCount`

/** True if counts may not exceed the book amounts. One edition has such warehouses. */
const isStrict = ({ houseDTO }: Header) => inEdition('ED_BIRCH') && houseDTO?.hasCheckAmount === '1'

interface CellRules extends Pick<CellDefinition<Line>, 'isActive'> {
  /** True while goods are counted by scanner: counts may then exceed the books. */
  isFree?: boolean
  dates?: (line: Line) => unknown
}

/** The cell of a line, in the bill and in its popups. */
export function lineCell(bill: Bill, { isFree, isActive, dates }: CellRules = {}): CellDefinition<Line> {
  const amountRow = (
    label: string,
    field: CountField,
    shown: (header: Header) => boolean,
  ): AmountRow<Line> => ({
    label,
    field,
    unit: (line) => line[unitOf[field]]?.name,
    // Goods with both units show their size beside the second one.
    aside: (line) => (field === 'checkUnitAmount' || !line.goodsCheckUnit ? specOf(line) : undefined),
    shown: (line) => Boolean(line[unitOf[field]]) && shown(bill.header),
    locked: (line) => isWeighed(line) || (field === 'busUnitAmount' && hasOneUnit(line)),
    change: followCount,
  })
  const isFlat = (header: Header) => !isInColumns(header)

  return {
    rows: [
      { label: '编号：', text: ({ goodsDTO }) => goodsDTO?.code },
      {
        label: '实盘金额：￥',
        text: ({ checkMoney }) => (bill.isEditable() ? '' : checkMoney),
        shown: () => can('seeCheckMoney'),
      },
      amountRow('单位1', 'busUnitAmount', isInColumns),
      amountRow('方案单位', 'busUnitAmount', (header) => isFlat(header) && Boolean(header.planId)),
      amountRow('核算单位', 'busUnitAmount', (header) => isFlat(header) && !header.planId),
      amountRow('单位2', 'checkUnitAmount', isInColumns),
      amountRow('盘点单位', 'checkUnitAmount', isFlat),
      assistAmountRow<Line>({ label: '辅助', locked: isWeighed }),
    ],
    locks: weighedLocks,
    isActive,
    leave(line, field, before) {
      if (isFree || field === 'assistUnitAmount' || !isStrict(bill.header)) return
      if (readNumber(line.diffAmount) <= 0) return
      void $qyNotify.fail('实盘数量不可大于理论账存数量!')
      // Only a count that was just typed keeps the user in its field.
      if (before) throw new WrongAmount(field)
    },
    edit: (line) =>
      editLineCopy(line, editorRows(bill, dates), {
        disabled: !bill.isEditable(),
        save: (copy) => savePhotos(line, copy, photoPath),
      }),
  }
}
