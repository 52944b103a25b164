import { editLineCopy } from '../../line-list/linePopups'
import { round } from '../../round'
import { show, type Row } from '@/ui/rows/rows'
import { taxText } from '../../taxes'
import { mealRows, scaleRows } from '../lines/lineRows'
import type { IssueLossLine } from './issueLossLine'

/** Read-only rows: prices and goods as the server sends them. */
export const knownRows: Row<IssueLossLine>[] = [
  show('非税单价', ({ price }) => price),
  show('税率', ({ tax }) => taxText(tax)),
  show('税额', ({ taxOutMoney }) => taxOutMoney),
  show('含税单价', ({ taxPrice }) => taxPrice),
  show('含税金额', ({ outMoneyWithTax }) => outMoneyWithTax),
  show('批次号', ({ batchCode }) => batchCode),
  show('规格', ({ goodsDTO }) => goodsDTO?.spec),
  show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
]

const rows: Row<IssueLossLine>[] = [
  show('当前库存数量', ({ storeAmount }) => round(storeAmount)),
  ...knownRows,
  { kind: 'text', label: '备注', field: 'memo', placeholder: '请输入备注' },
  ...scaleRows,
  ...mealRows,
]

/** Opens the editor for a line of a department issue or a loss report. */
export const editIssueLossLine = (line: IssueLossLine, disabled = false): Promise<void> =>
  editLineCopy(line, rows, { disabled })
