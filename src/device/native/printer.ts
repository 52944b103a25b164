import { shell } from '../shell'
import { attempt, inTime } from './attempt'
import { cover } from './cover'
import { refuse, warnMissing } from './refusal'

/** A label takes a few seconds, and a printer in standby takes longer. */
const PRINT_TIME = 30_000

type Fields = Record<string, string | undefined>

const templates = {
  foodResidue: (fields: Fields) => ({
    title: '留样',
    remark: '依据食品安全法,留样食品需要保存48小时',
    id: `留样编号:${fields.id ?? ''}`,
    foodResidueDate: `留样时间:${fields.foodResidueDate ?? ''}`,
    menudate: `菜谱日期:${fields.menudate ?? ''}`,
    /** The content of the label's QR code. */
    barmsg: fields.barmsg ?? '',
    itemName: `品名:${fields.itemName ?? ''}`,
    itemChef: `厨师:${fields.itemChef ?? ''}`,
    eatTime: `餐别:${fields.eatTime ?? ''}`,
    foodResidueMember: `留样员:${fields.foodResidueMember ?? ''}`,
  }),
}

export type LabelTemplate = keyof typeof templates

/** Resolves when the handheld has printed the label; until then the user can't print it again. */
export async function sunmiprint(templateName: LabelTemplate, fields: Fields): Promise<void> {
  const label = templates[templateName](fields)
  if (!shell.printer) {
    warnMissing('sunmiprint')
    return refuse('当前设备不支持打印')
  }
  const printed = attempt(shell.printer, (printer) => printer.print(label))
  await cover(inTime(printed, PRINT_TIME)).catch(() => refuse('打印失败!'))
}
