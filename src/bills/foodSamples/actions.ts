import {
  ask,
  askToDelete,
  create,
  leave,
  refuseWhileOpen,
  reload,
  remove,
  runSteps,
  saveFirst,
  say,
  send,
  showCreated,
  type ActionRow,
  type Step,
} from '@/bill-common/actions'
import { $qyNative } from '@/device/bridge'
import { $qyToast, showConfirm, Stopped } from '@/ui/messages'
import { foodSamples } from './family'
import { isProcessed, labelOf, type Header, type Bill } from './record'

const { requests } = foodSamples

const isOpen = (sample: Header) => !isProcessed(sample)

const checkFields = refuseWhileOpen<Header>([
  { message: '请选择机构！', applies: ({ shopDTO }) => !shopDTO?.id },
  { message: '请选择餐别！', applies: ({ goodsMealsDTO }) => !goodsMealsDTO?.id },
  { message: '请选择菜品！', applies: ({ foodsDTO }) => !foodsDTO?.id },
  { message: '请选择厨师！', applies: ({ cookDTO }) => !cookDTO?.id },
])

const askToPrint: Step<Bill> = ({ header }) =>
  showConfirm({
    message: isProcessed(header) ? '确定打印留样吗？' : '打印留样将先保存该单据，是否打印?',
  })

/** Saves before printing: the label shows who took the sample and when, which the server fills in. */
const saveForPrint: Step<Bill> = async (bill, run) => {
  if (isProcessed(bill.header)) return
  try {
    await runSteps(bill, [saveFirst(requests.save), reload], run)
  } catch (failure) {
    if (!(failure instanceof Stopped)) void $qyToast.fail('打印失败')
    throw failure
  }
}

const print: Step<Bill> = ({ header }) => $qyNative.sunmiprint('foodResidue', labelOf(header))

export const actions: ActionRow<Bill>[] = [
  {
    text: '打印',
    type: 'primary',
    right: 'print',
    decides: false,
    steps: [askToPrint, saveForPrint, print, say('打印成功')],
  },
  {
    text: '保存',
    type: 'primary',
    right: 'save',
    shown: isOpen,
    decides: false,
    steps: [checkFields, ask('确定生成单据吗?'), send(requests.save), reload, say('保存成功')],
  },
  {
    text: '处理',
    type: 'info',
    right: 'process',
    shown: isOpen,
    steps: [checkFields, ask('确定生成留样吗?'), send(requests.process), reload, say('处理成功')],
  },
  {
    text: '取消处理',
    type: 'danger',
    right: 'cancelprocess',
    shown: isProcessed,
    steps: [ask('确定要取消处理该留样吗?'), send(requests.cancelProcessing), reload, say('取消处理成功')],
  },
  {
    text: '删除',
    type: 'danger',
    right: 'del',
    shown: isOpen,
    steps: [askToDelete('确定要删除该留样吗?'), remove(requests.remove), say('删除成功'), leave],
  },
]

export const newSampleActions: ActionRow<Bill>[] = [
  {
    text: '保存',
    type: 'primary',
    right: 'save',
    steps: [checkFields, ask('确定生成单据吗?'), create(requests), say('生成单据成功'), showCreated],
  },
]
