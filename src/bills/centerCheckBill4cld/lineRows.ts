import { $qyImagePreview } from '@/ui/messages'
import { show, type Row } from '@/ui/rows/rows'
import type { Line } from './family'

/** The line editor, read-only. The server calculates money and weights. */
export const editorRows: Row<Line>[] = [
  show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
  show('净重量', ({ netWeight }) => netWeight),
  show('毛重量', ({ grossWeight }) => grossWeight),
  show('皮重量', ({ skinWeight }) => skinWeight),
  show('称重单位', ({ weightUnit }) => weightUnit),
  {
    ...show('图片', () => '查看'),
    isPlain: ({ weightPic }) => !weightPic,
    alwaysOn: true,
    tap: ({ weightPic }) => void (weightPic && $qyImagePreview([weightPic])),
  },
  show('账存金额', ({ billMoney }) => billMoney),
  show('含税账存金额', ({ billTaxMoney }) => billTaxMoney),
  show('实盘金额', ({ factMoney }) => factMoney),
  show('含税实盘金额', ({ factTaxMoney }) => factTaxMoney),
  show('盈亏金额', ({ diffMoney }) => diffMoney),
  show('含税盘亏金额', ({ diffTaxMoney }) => diffTaxMoney),
  show('辅助单位差异数', ({ assistDiffAmount }) => assistDiffAmount),
  show('库位号', ({ storeHouseName }) => storeHouseName),
  show('批次号', ({ batchCode }) => batchCode),
  { kind: 'text', label: '备注', field: 'memo', placeholder: '请输入备注' },
]
