import { callApi } from '@/server'
import { readNumber } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import type { Named } from '../family'
import type { GoodsClass } from '../goods-picker/useClassedList'
import type { CellDefinition } from '../line-list/cell'
import { searchLines } from '../line-list/linePopups'
import type { LineSearchOptions } from '../line-list/search'
import { giveKeys, type BillLine, type House } from '../lines'
import { lookUp, type LookupPaging } from '@/ui/popups/lookUp'
import { refuse } from '../refuse'
import { pickTicked } from '../ticked-picker/pickTicked'
import { recordOf } from '../ticked-picker/ticks'

// Dishes: the server adds their ingredients to the bill as lines.

/** A dish in one unit and one way of preparation, as the server lists it. */
interface ListedDish {
  foodId: string
  foodName: string
  foodCode?: string
  foodUnitId?: string
  foodUnitName?: string
  foodMakeId?: string
  foodMakeName?: string
}

export interface ChosenDish extends ListedDish {
  foodAmount: number
}

type DishRow = ListedDish & BillLine & { bomDTO: Named; foodAmount?: number | string; checked?: boolean }

export interface DishPicker {
  /** The bill's organisation. */
  shopId?: string
  /** The merchant's number, on which the offered dishes depend. */
  merchantId?: string
  /** The request's field for the chosen class. */
  classField: 'sType' | 'sTypeId'
  emptyAmount?: string
  keepsEmptied?: boolean
  /** Has the server make lines of the dishes before the page closes. When it fails, they are still picked. */
  take(dishes: ChosenDish[]): Promise<unknown>
}

const toRow = (dish: ListedDish): DishRow => ({
  ...dish,
  uuid: '',
  goodsDTO: { name: dish.foodName },
  unitDTO: { name: dish.foodUnitName },
  bomDTO: { name: dish.foodMakeName },
})

/** Finds the classes of an organisation's dishes, or of those that a merchant offers. */
export const findDishClasses = (shopId?: string, merchantId?: string): Promise<GoodsClass[]> =>
  callApi<{ foodsTypes?: GoodsClass[] }>('j4common.getFoodTypelist', {
    data: { sel: merchantId, shopId, userId: store.loginer.loginerId },
  }).then(({ foodsTypes = [] }) => foodsTypes)

/** Lets the user pick dishes, with an amount for each. */
export async function pickDishes({
  shopId,
  merchantId,
  classField,
  emptyAmount,
  keepsEmptied,
  take,
}: DishPicker): Promise<void> {
  await pickTicked<DishRow>({
    title: '选择菜品',
    amount: 'foodAmount',
    emptyAmount,
    keepsEmptied,
    keyOf: ({ foodId, foodUnitId, foodMakeId }) => [foodId, foodUnitId, foodMakeId].join(),
    findClasses: () => findDishClasses(shopId, merchantId),
    findRows: ({ classId, keyword, start, size, loading }) =>
      callApi<{ smartFoodCostCardData?: ListedDish[] }>('j4common.getFoodsUnitAndMake', {
        loading,
        data: {
          shh: merchantId,
          shopId,
          paged: true,
          start,
          size,
          searchText: keyword,
          [classField]: classId || null,
        },
      }).then(({ smartFoodCostCardData = [] }) => smartFoodCostCardData.map(toRow)),
    take: (rows) =>
      take(rows.map(recordOf).map((dish) => ({ ...dish, foodAmount: readNumber(dish.foodAmount) }))),
  })
}

const findMerchants = (keyword: string | null, paging: LookupPaging) =>
  callApi<{ base?: Named[] }>('j4common.getCpSshList', { data: { keyword, ...paging } }).then(
    ({ base = [] }) => base,
  )

/** Lets the user choose the merchant whose dishes are offered. */
export const chooseMerchant = (): Promise<Named> => lookUp({ title: '商户号检索', find: findMerchants })

/** Returns the chosen dishes in the form that the server accepts. */
export const sentDishes = (dishes: readonly ChosenDish[]): object[] =>
  dishes.map((dish) => ({
    ...dish,
    food: { id: dish.foodId, name: dish.foodName, code: dish.foodCode },
    foodUnit: { id: dish.foodUnitId, name: dish.foodUnitName },
    foodMake: { id: dish.foodMakeId, name: dish.foodMakeName },
  }))

/** A dish that the bill contains. It is sent back unchanged. */
export interface HeldDish {
  food?: (Named & { code?: string }) | null
  foodMake?: Named | null
  foodUnit?: Named | null
  foodAmount?: number
  house?: House | null
  changeType?: BillLine['changeType']
}

type DishLine = HeldDish & BillLine

/** Gives dishes the form of lines, for popups that show lines. */
export const dishLines = (dishes: readonly HeldDish[]): DishLine[] =>
  giveKeys(dishes.map((dish) => ({ ...dish, uuid: '', goodsDTO: dish.food, unitDTO: dish.foodUnit })))

export const dishCell: CellDefinition<DishLine> = {
  rows: [
    { label: '', text: ({ foodMake }) => foodMake?.name },
    { label: '', text: ({ foodAmount, foodUnit }) => `${foodAmount ?? ''} ${foodUnit?.name ?? ''}` },
  ],
}

/** Shows the dishes that a bill contains. */
export async function viewHeldDishes(
  dishes: readonly HeldDish[] = [],
  options: Partial<LineSearchOptions<DishLine>> = {},
): Promise<void> {
  if (!dishes.length) refuse('没有已导入的菜品数据！')
  await searchLines(dishLines(dishes), {
    title: '搜索菜品',
    fields: 'code,name',
    cell: dishCell,
    disabled: true,
    ...options,
  })
}
