import { roundAssist } from '@/bill-common/j4/figures/assistAmount'
import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { billFamilies } from '@/core/pure/billFamilies'
import { store } from '@/core/state/store'
import { $qyHttp, shopUrl } from '@/server'
import { money } from './lineMoney'
import { isOn, type Header, type Line } from './record'

const family = defineJ4Family<Header, Line, 'insideMoveBill'>({
  ...billFamilies.insideMoveBill,
  user: 'both',
  userOf: { delete: 'query', editAndCheck: 'query', unCheck: 'query', reCheck: 'path', unReCheck: 'path' },
  readsTwice: true,
  approval: { billType: 23, isOn: (): boolean => isOn('sysEnableApproval') },
  figures: money.figures,
  prepareLine(line) {
    money.read(line)
    roundAssist(line)
  },
  keptLists: ['billBom', 'billFood'],
})

const housesIn = (content: object) => {
  const { inHouseDTO, outHouseDTO } = content as Header
  return [inHouseDTO, outHouseDTO].map((house) => encodeURIComponent(house?.id ?? '')).join('/')
}

/** The requests that create and save a transfer have both warehouses in their address. */
export const insideMoveBill: typeof family = {
  ...family,
  requests: {
    ...family.requests,
    create: (data) =>
      $qyHttp
        .requestPost<{ storeBills?: Header[] }>({
          url: shopUrl(`/insideMoveBill/${housesIn(data)}`),
          data,
        })
        .then(({ storeBills = [] }) => ({ storeBills })),
    save: (id, data = {}) => {
      const { loginerId: userId } = store.loginer
      const path = `/insideMoveBill/users/${userId}/${housesIn(data)}/${encodeURIComponent(id)}`
      return $qyHttp.requestPut({ url: shopUrl(path), data, query: { userId, m: 'modify' } })
    },
  },
}
