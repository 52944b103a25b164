import { setDateTime } from '@/core/pure/dates'
import { openPopup } from './popups'
import TextQuestion from './TextQuestion.vue'

/** Asks why an approval is refused. Returns the body for the server's "refuseBill". */
export async function askRefuseReason({ mayBeEmpty = false } = {}): Promise<{ refuseReason: string }> {
  const question = {
    title: '审批拒绝',
    label: '拒绝理由',
    placeholder: '请输入拒绝理由',
    maxlength: 500,
    emptyMessage: mayBeEmpty ? undefined : '拒绝理由不能为空!',
  }
  return { refuseReason: await openPopup(TextQuestion, question, { shape: 'box' }) }
}

/** Asks for the name of a new often-ordered plan, and proposes one with the present time. */
export async function askPlanName(shop?: { name?: string } | null): Promise<{ planName: string }> {
  const question = {
    title: '存为常订方案',
    label: '方案名称:',
    placeholder: '请输入常订方案名称',
    maxlength: 50,
    start: `${shop?.name ?? ''}${setDateTime()}`,
    emptyMessage: '方案名称不能为空!',
  }
  return { planName: await openPopup(TextQuestion, question, { shape: 'box' }) }
}
