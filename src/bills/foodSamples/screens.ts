import { billScreen } from '@/bill-common/billScreen'
import { useJ4Bill, useNewJ4Bill } from '@/bill-common/j4/useJ4Bill'
import { thisMoment } from '@/core/pure/dates'
import { newSampleActions, actions } from './actions'
import { foodSamples } from './family'
import { findShops } from './lookups'
import type { Header } from './record'
import { newSampleRows, sampleRows } from './rows'

export const Details = billScreen(() => ({
  ...useJ4Bill(foodSamples, actions, { leaving: {} }),
  title: '编辑留样',
  rows: sampleRows,
}))

async function presetShop(sample: Header): Promise<void> {
  const [first] = await findShops(null, { start: 0, size: 50 })
  if (first && !sample.shopDTO?.id) sample.shopDTO = first
}

export const Create = billScreen(() => {
  const header: Header = {
    foodDate: thisMoment(),
    shopDTO: {},
    goodsMealsDTO: {},
    foodsDTO: {},
    cookDTO: {},
    base64Str: '',
    amount: 0,
  }
  return {
    ...useNewJ4Bill(foodSamples, header, newSampleActions, { leaving: {}, preset: presetShop }),
    title: '新增留样',
    rows: newSampleRows,
  }
})
