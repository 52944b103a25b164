import { readNumber } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import { $qyNotify } from '@/ui/messages'
import { assistAmountRow, refuseLackingAssist } from '@/bill-common/j4/assistAmount'
import { pictureHeading, weightRows } from '@/bill-common/j4/lineRows'
import { houseOf } from '@/bill-common/j4/receipt'
import { differenceOf, lineMemoRow } from '@/bill-common/j4/receiptRows'
import { useShortageMarks } from '@/bill-common/j4/shortage'
import { specRow, WrongAmount, type AmountRow, type CellDefinition } from '@/bill-common/line-list/cell'
import type { LineLocks } from '@/bill-common/line-list/lineLocks'
import { chooseUnit, editLineCopy, searchLines } from '@/bill-common/line-list/linePopups'
import { photoRow, savePhotos } from '@/bill-common/photos/linePhotos'
import { refuse } from '@/bill-common/refuse'
import { round } from '@/bill-common/round'
import { show, type Row, type ShowRow } from '@/bill-common/rows/rows'
import { scanBarCodes } from '@/bill-common/scan/barCodes'
import { taxText } from '@/bill-common/taxes'
import { $qyJ4Calculation } from '@/ui/messages/j4Calculation'
import { money } from './lineMoney'
import { can, isAccepted, isOn, type DistributionBill, type DistributionLine as Line } from './record'
import type { ReceivingMode } from './useReceivingMode'

const unit = ({ unitDTO }: Line) => unitDTO?.name

export const isTooMuch = (amount: unknown, { rawAmount }: Line): boolean =>
  round(amount) > readNumber(rawAmount)

export const locks: LineLocks<Line> = {
  amount: (line) =>
    (isAccepted(line) && '此品项已验收不能修改!') ||
    Boolean(line.isWeightSign && !store.systemParams.sysDZCCanModifyAcount) ||
    !can('modifyAmount'),
}

const isLocked = (line: Line) => Boolean(locks.amount?.(line))

function editorRows(isMerged: boolean, locksPhotos: boolean): Row<Line>[] {
  const figure = (label: string, right: string, text: (line: Line) => unknown): ShowRow<Line> => ({
    ...show(label, text),
    shown: () => can(right),
  })
  const assist = (label: string, text: (additional: NonNullable<Line['additional']>) => unknown) => ({
    ...show<Line>(label, ({ additional }) => additional && text(additional)),
    shown: ({ additional }: Line) =>
      Boolean(store.systemParams.sysOpenAssistUnitAmount && additional?.assistUnit),
  })

  return [
    show('订货数量', ({ outOrderAmount }) => outOrderAmount),
    show('中心出库数', ({ rawAmount }) => rawAmount),
    show('门店入库数', ({ busUnitInAmount }) => busUnitInAmount),
    show('差异数量', differenceOf),
    figure('非税单价', 'seeprice', ({ price }) => round(price)),
    figure('非税金额', 'seenotaxmoney', ({ inMoney }) => round(inMoney)),
    ...(isMerged ? [] : [figure('税率', 'seetax', ({ tax }) => taxText(tax))]),
    figure('税额', 'seetaxmoney', ({ taxInMoney }) => round(taxInMoney)),
    assist('订货辅助数量', ({ assistUnitOrderAmount }) => assistUnitOrderAmount),
    assist('出库辅助数', ({ assistUnitOutAmount }) => assistUnitOutAmount),
    assist('门店入库辅助数', ({ assistUnitAmount }) => assistUnitAmount),
    assist('中心辅助差异数量', ({ assistUnitOutAmount, assistUnitAmount }) =>
      assistUnitOutAmount === undefined ? '' : round(assistUnitOutAmount - readNumber(assistUnitAmount)),
    ),
    show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
    show('品项类型', ({ goodsDTO }) => goodsDTO?.styleName),
    ...(isMerged
      ? []
      : [lineMemoRow, ...weightRows, pictureHeading, photoRow<Line>({ disabled: () => locksPhotos })]),
  ]
}

interface CellOptions {
  /** Goods are counted beside the amount. */
  scans?: boolean
  /** Photos can only be looked at: what happens to the lines may still be dropped. */
  locksPhotos?: boolean
}

export function lineCell(
  bill: DistributionBill,
  mode: ReceivingMode,
  { scans, locksPhotos = scans }: CellOptions = {},
): CellDefinition<Line> {
  const markShortage = useShortageMarks()
  const accepts = () => isOn('SysOpenAcceptGroup')

  const changeUnit = async (line: Line) => {
    money.changeUnit(line, await chooseUnit(line))
    mode.follow(line)
  }
  const ofUnit = { unit, changeUnit, fixedUnit: () => !isOn('modifyUnit') }

  const amountRow: AmountRow<Line> = {
    label: '门店入库数：',
    field: 'busUnitInAmount',
    ...ofUnit,
    locked: locks.amount,
    change(line) {
      money.changeAmount(line)
      markShortage(line, line.busUnitInAmount)
      mode.follow(line)
    },
  }
  const acceptedRow: AmountRow<Line> = {
    label: '验收数量：',
    field: 'checkAmount',
    ...ofUnit,
    shown: () => accepts() && !mode.isMerged(),
    locked: () => true,
    tone: ({ checkAmount, rawAmount }) => {
      const difference = readNumber(checkAmount) - readNumber(rawAmount)
      return difference > 0 ? 'danger' : difference < 0 ? 'success' : undefined
    },
  }
  const countRow: AmountRow<Line> = {
    label: '扫码数量：',
    field: 'scanAmount',
    unit,
    alwaysOn: true,
    locked: locks.amount,
    change: followCount,
  }

  /** More than the centre has shipped can't have come. */
  function refuseTooMuch(line: Line, field: 'busUnitInAmount' | 'scanAmount'): void {
    if (isLocked(line) || !isTooMuch(line[field], line)) return
    void $qyNotify.fail('不能大于中心出库数量!')
    throw new WrongAmount(field)
  }

  return {
    locks,
    rows: [
      { label: '编号：', text: ({ goodsDTO }) => goodsDTO?.code },
      { label: '含税单价：', text: ({ taxPrice }) => round(taxPrice), shown: () => can('seeprice') },
      {
        label: '含税金额：￥',
        text: ({ inMoneyWithTax }) => round(inMoneyWithTax),
        shown: () => can('seewithtaxmoney'),
      },
      specRow(),
      scans ? { ...amountRow, locked: () => true } : amountRow,
      assistAmountRow<Line>({
        label: '入库辅助数：',
        locked: locks.amount,
        change(line) {
          money.changeAssist(line)
          markShortage(line, line.busUnitInAmount)
          mode.follow(line)
        },
      }),
      acceptedRow,
      ...(scans
        ? [
            {
              label: '中心出库数：',
              text: (line: Line) => `${line.rawAmount ?? ''} ${unit(line) ?? ''}`,
            },
            countRow,
          ]
        : []),
    ],
    mark: (line) => can('checkAndAccept') && accepts() && (isAccepted(line) ? '已验收' : '未验收'),
    async leave(line, field) {
      if (field === 'scanAmount') return refuseTooMuch(line, field)
      if (field === 'assistUnitAmount') await refuseLackingAssist(line, 'busUnitInAmount')
      refuseTooMuch(line, 'busUnitInAmount')
      await refuseLackingAssist(line, 'busUnitInAmount')
    },
    edit: (line) =>
      editLineCopy(line, editorRows(mode.isMerged(), Boolean(locksPhotos)), {
        disabled: scans || !bill.isEditable(),
        isBare: true,
        save: (copy) => savePhotos(line, copy),
      }),
  }
}

/** While goods are counted, the figures of a line follow the count. */
export function followCount(line: Line): void {
  money.followAmount(line, line.scanAmount)
  $qyJ4Calculation.changeAssistAmount(line, 'scanAmount', 'amount')
}

export const searchReceived = (bill: DistributionBill, mode: ReceivingMode): Promise<Line[]> =>
  searchLines(mode.lines(), {
    cell: lineCell(bill, mode, { locksPhotos: true }),
    houseOf,
    disabled: !bill.isEditable(),
    withoutBoxes: true,
    canDelete: can('delDetail'),
    listens: true,
    scan: scanBarCodes<Line>({
      houseOf,
      locks,
      check: (line) => void (isAccepted(line) && refuse('此品项已验收不能修改!')),
      missingShowsAll: true,
      setAmount(line, amount) {
        if (isTooMuch(amount, line)) refuse('不能大于中心出库数量!', 'fail')
        money.setAmount(line, amount)
      },
    }),
  })
