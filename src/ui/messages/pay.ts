import { createApp, defineAsyncComponent, h, reactive } from 'vue'

export type PayType = 'alipay' | 'weixinPay'

export interface PayOptions {
  money: number | string
  payer: string
  payee: string
  payTypes: PayType[]
}

const state = reactive<PayOptions & { value: boolean }>({
  value: false,
  money: '',
  payer: '',
  payee: '',
  payTypes: [],
})
let mounted = false
let confirmed: (() => void) | undefined

function mountOnce(): void {
  if (mounted) return
  mounted = true
  const LoPay = defineAsyncComponent(() => import('./LoPay.vue'))
  createApp(() =>
    h(LoPay, {
      ...state,
      'onUpdate:value': (shown: boolean) => (state.value = shown),
      onPaid: () => confirmed?.(),
    }),
  ).mount(document.body.appendChild(document.createElement('div')))
}

/** Shows the pay sheet. Resolves when the user confirms the payment, and stays pending if the sheet is closed. */
export const $qyPay = Object.assign(
  (options: PayOptions): Promise<void> => {
    mountOnce()
    Object.assign(state, options, { value: true })
    return new Promise((resolve) => (confirmed = resolve))
  },
  {
    getVisiable: (): boolean => state.value,
    close(): void {
      state.value = false
    },
  },
)
