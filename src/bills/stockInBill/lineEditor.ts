import type { BillFunction } from '@/core/pure/permissionTables'
import { store } from '@/core/state/store'
import { editLineCopy } from '@/bill-common/line-list/linePopups'
import { mealRows, weightRows } from '@/bill-common/j4/lineRows'
import { photoRow, savePhotos } from '@/bill-common/photos/linePhotos'
import { dateRow, show, type Row, type ShowRow } from '@/bill-common/rows/rows'
import { chooseTax, taxText } from '@/bill-common/taxes'
import { changeTax, money } from './lineMoney'
import { can, isFromHecaitong, issueStates, type Header, type Line } from './record'

interface Editing {
  /** The line can only be read. */
  disabled?: boolean
  /** While goods are counted, prices and memo are off. */
  scans?: boolean
}

const read = (
  label: string,
  text: (line: Line) => unknown,
  right?: BillFunction<'shopStockInBill'>,
): ShowRow<Line> => ({
  ...show(label, text),
  shown: () => right === undefined || can(right),
})

function rowsFor(header: Header, scans: boolean): Row<Line>[] {
  const isSourceLine = ({ preDetailId }: Line) => Boolean(header.fatherId && preDetailId)
  const ofSource = (label: string, text: (line: Line) => unknown) => ({
    ...show(label, text),
    shown: isSourceLine,
  })

  return [
    read('入库数量', ({ busUnitInAmount }) => busUnitInAmount),
    read('单位', ({ unitDTO }) => unitDTO?.name),
    read('仓位编号', ({ positionCode }) => positionCode),
    read('非税单价', ({ price }) => price, 'seePrice'),
    read('非税金额', ({ inMoney }) => inMoney, 'seeNoTaxMoney'),
    {
      ...read('税率', ({ tax }) => taxText(tax), 'seeTaxMoney'),
      disabled: () => isFromHecaitong(header),
      isPlain: () => scans,
      async tap(line) {
        if (can('editTax')) changeTax(line, await chooseTax(line.tax))
      },
    },
    read('税额', ({ taxInMoney }) => taxInMoney, 'seeTaxMoney'),
    {
      kind: 'number',
      label: '含税单价',
      field: 'taxPrice',
      shown: () => can('seePrice'),
      disabled: ({ busUnitInAmount }) =>
        !can('editPrice') || Number(busUnitInAmount) === 0 || scans || isFromHecaitong(header),
      change: (line) => money.edit(line, 'taxPrice'),
    },
    read('运费金额', ({ freightMoney }) => freightMoney, 'seeFreight'),
    read('不含运费非税单价', ({ notFreightPrice }) => notFreightPrice, 'seePrice'),
    read('不含运费非税金额', ({ notFreightMoney }) => notFreightMoney, 'seeNoTaxMoney'),
    read('不含运费含税单价', ({ notFreightTaxPrice }) => notFreightTaxPrice, 'seePrice'),
    read('不含运费含税金额', ({ notFreightMoneyWithTax }) => notFreightMoneyWithTax, 'seeWithTaxMoney'),
    { ...dateRow({ label: '生产日期', field: 'productDate' }), isPlain: () => scans },
    read('品项编号', ({ goodsDTO }) => goodsDTO?.code),
    {
      kind: 'switch',
      label: '赠送',
      field: 'giftFlag',
      disabled: (line) => isSourceLine(line) || !can('editGive') || scans,
      change: money.changeGift,
    },
    read('批次号', ({ batchCode }) => batchCode),
    {
      ...show('领用状态', ({ receiveState }) => issueStates[receiveState ?? 0] ?? issueStates[0]),
      shown: () => Boolean(store.systemParams.sysStockInShowReceiveState),
    },
    { kind: 'text', label: '备注', field: 'memo', placeholder: '请输入备注', disabled: () => scans },
    ofSource('EDI发货数量', ({ ediDeliveryAmount }) => ediDeliveryAmount),
    ofSource('EDI单价', ({ ediDeliveryPrice }) => ediDeliveryPrice),
    ofSource('EDI含税金额', ({ ediDeliveryMoneyWithTaxes }) => ediDeliveryMoneyWithTaxes),
    ofSource('EDI税率', ({ ediDeliveryTaxes }) => `${ediDeliveryTaxes ?? 0}%`),
    ...weightRows,
    photoRow(),
    ...mealRows,
  ]
}

/** Shows all figures of a line, some of them to be edited. */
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
