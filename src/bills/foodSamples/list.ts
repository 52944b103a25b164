import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import { businessPeriod, entryRow, j4List, stateTab, type J4Form } from '@/bill-common/j4/j4List'
import { router } from '@/core/router'
import { foodSamples } from './family'
import { findChefs, findDishes, findMeals } from './lookups'
import type { Header } from './record'

export type Listed = Header & { id: string }

export const listDefinition = (): BillListDefinition<Listed, J4Form> => ({
  ...j4List(foodSamples, {
    tabs: [
      stateTab('状态', 'billState', [
        { id: '0', name: '未处理' },
        { id: '1', name: '已处理' },
      ]),
    ],
    periods: [businessPeriod('菜谱日期')],
    rows: [
      entryRow('厨师', 'cookId', '厨师检索', {
        find: (keyword, _form, paging) => findChefs(keyword, paging),
      }),
      entryRow('餐别', 'goodsMealsId', '餐别检索', {
        find: (keyword, _form, paging) => findMeals(keyword, paging),
      }),
      entryRow('菜品名称', 'foodsId', '菜品检索', {
        find: (keyword, _form, paging) => findDishes(keyword, paging, { allFlag: 'on' }),
      }),
    ],
  }),
  canAdd: () => false,
  buttons: [{ text: '添加留样', right: 'save', run: () => router.push({ name: foodSamples.create }) }],
})
