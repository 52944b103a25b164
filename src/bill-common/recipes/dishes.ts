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

// Dishes that a bill takes in: the server makes lines of their ingredients.

/** A dish in one unit and one way of making, as the server lists it. */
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
  /** The merchant's number, which decides about the dishes on offer. */
  merchantId?: string
  /** The request's field for the class. */
  classField: 'sType' | 'sTypeId'
  emptyAmount?: string
  keepsEmptied?: boolean
  /** Has the server make lines of the picked dishes before the page closes. When it fails, they are still there. */
  take(dishes: ChosenDish[]): Promise<unknown>
}

const toRow = (dish: ListedDish): DishRow => ({
  ...dish,
  uuid: '',
  goodsDTO: { name: dish.foodName },
  unitDTO: { name: dish.foodUnitName },
  bomDTO: { name: dish.foodMakeName },
})

/** The classes of an organisation's dishes, or of those that a merchant offers. */
export const findDishClasses = (shopId?: string, merchantId?: string): Promise<GoodsClass[]> =>
  callApi<{ foodsTypes?: GoodsClass[] }>('j4common.getFoodTypelist', {
    data: { sel: merchantId, shopId, userId: store.loginer.loginerId },
  }).then(({ foodsTypes = [] }) => foodsTypes)

/** Lets the user pick dishes with an amount of each. */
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

/** The number of the merchant whose dishes are offered. */
export const chooseMerchant = (): Promise<Named> => lookUp({ title: '商户号检索', find: findMerchants })

/** Chosen dishes as the server takes them. */
export const sentDishes = (dishes: readonly ChosenDish[]): object[] =>
  dishes.map((dish) => ({
    ...dish,
    food: { id: dish.foodId, name: dish.foodName, code: dish.foodCode },
    foodUnit: { id: dish.foodUnitId, name: dish.foodUnitName },
    foodMake: { id: dish.foodMakeId, name: dish.foodMakeName },
  }))

/** A dish that a bill has taken in. The bill keeps it as it came and sends it back unchanged. */
export interface HeldDish {
  food?: (Named & { code?: string }) | null
  foodMake?: Named | null
  foodUnit?: Named | null
  foodAmount?: number
  house?: House | null
  changeType?: BillLine['changeType']
}

type DishLine = HeldDish & BillLine

/** In the form of lines, to be looked at in a popup for lines. */
export const dishLines = (dishes: readonly HeldDish[]): DishLine[] =>
  giveKeys(dishes.map((dish) => ({ ...dish, uuid: '', goodsDTO: dish.food, unitDTO: dish.foodUnit })))

export const dishCell: CellDefinition<DishLine> = {
  rows: [
    { label: '', text: ({ foodMake }) => foodMake?.name },
    { label: '', text: ({ foodAmount, foodUnit }) => `${foodAmount ?? ''} ${foodUnit?.name ?? ''}` },
  ],
}

/** Shows the dishes that a bill has taken in. */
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
