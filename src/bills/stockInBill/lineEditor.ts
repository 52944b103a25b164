import { store } from '@/core/state/store'
import { editLineCopy } from '@/bill-common/line-list/linePopups'
import { mealRows, weightRows } from '@/bill-common/j4/lines/lineRows'
import { photoRow, savePhotos } from '@/bill-common/photos/linePhotos'
import { dateRow, show, showIf, type Row, type ShowRow } from '@/ui/rows/rows'
import { chooseTax, taxText } from '@/bill-common/taxes'
import { changeTax, money } from './lineMoney'
import { can, isOrdered, issueStates, type Header, type Line } from './record'

interface Editing {
  /** True: everything is read-only. */
  disabled?: boolean
  /** True while goods are scanned: prices and memo can't be changed. */
  scans?: boolean
}

const figure = showIf(can)

function rowsFor(header: Header, scans: boolean): Row<Line>[] {
  const isSourceLine = ({ preDetailId }: Line) => Boolean(header.fatherId && preDetailId)
  const ofSource = (row: ShowRow<Line>): ShowRow<Line> => ({
    ...row,
    shown: (line) => isSourceLine(line) && (row.shown?.(line) ?? true),
  })

  return [
    show('入库数量', ({ busUnitInAmount }) => busUnitInAmount),
    show('单位', ({ unitDTO }) => unitDTO?.name),
    show('仓位编号', ({ positionCode }) => positionCode),
    figure('非税单价', 'seePrice', ({ price }) => price),
    figure('非税金额', 'seeNoTaxMoney', ({ inMoney }) => inMoney),
    {
      ...figure<Line>('税率', 'seeTaxMoney', ({ tax }) => taxText(tax)),
      disabled: (line) => isOrdered(header, line),
      isPlain: () => scans,
      async tap(line) {
        if (can('editTax')) changeTax(line, await chooseTax(line.tax))
      },
    },
    figure('税额', 'seeTaxMoney', ({ taxInMoney }) => taxInMoney),
    {
      kind: 'number',
      label: '含税单价',
      field: 'taxPrice',
      shown: () => can('seePrice'),
      disabled: (line) =>
        !can('editPrice') || Number(line.busUnitInAmount) === 0 || scans || isOrdered(header, line),
      change: (line) => money.edit(line, 'taxPrice'),
    },
    figure('运费金额', 'seeFreight', ({ freightMoney }) => freightMoney),
    figure('不含运费非税单价', 'seePrice', ({ notFreightPrice }) => notFreightPrice),
    figure('不含运费非税金额', 'seeNoTaxMoney', ({ notFreightMoney }) => notFreightMoney),
    figure('不含运费含税单价', 'seePrice', ({ notFreightTaxPrice }) => notFreightTaxPrice),
    figure('不含运费含税金额', 'seeWithTaxMoney', ({ notFreightMoneyWithTax }) => notFreightMoneyWithTax),
    { ...dateRow({ label: '生产日期', field: 'productDate' }), isPlain: () => scans },
    show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
    {
      kind: 'switch',
      label: '赠送',
      field: 'giftFlag',
      disabled: (line) => isSourceLine(line) || !can('editGive') || scans,
      change: money.changeGift,
    },
    show('批次号', ({ batchCode }) => batchCode),
    {
      ...show('领用状态', ({ receiveState }) => issueStates[receiveState ?? 0] ?? issueStates[0]),
      shown: () => Boolean(store.systemParams.sysStockInShowReceiveState),
    },
    { kind: 'text', label: '备注', field: 'memo', placeholder: '请输入备注', disabled: () => scans },
    ofSource(show('EDI发货数量', ({ ediDeliveryAmount }) => ediDeliveryAmount)),
    ofSource(figure('EDI单价', 'seePrice', ({ ediDeliveryPrice }) => ediDeliveryPrice)),
    ofSource(
      figure('EDI含税金额', 'seeWithTaxMoney', ({ ediDeliveryMoneyWithTaxes }) => ediDeliveryMoneyWithTaxes),
    ),
    ofSource(figure('EDI税率', 'seeTaxMoney', ({ ediDeliveryTaxes }) => `${ediDeliveryTaxes ?? 0}%`)),
    ...weightRows,
    photoRow(),
    ...mealRows,
  ]
}

/** Opens the line editor, which shows all figures of a line. */
export const editStockInLine = (
  line: Line,
  header: Header,
  { disabled, scans = false }: Editing = {},
): Promise<void> =>
  editLineCopy(line, rowsFor(header, scans), {
    disabled,
    isBare: true,
    save: (copy) => savePhotos(line, copy),
  })
