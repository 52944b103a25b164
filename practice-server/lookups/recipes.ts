/*
 * Derives recipes from the goods data, defines a small menu of dishes, and serves both to pickers.
 * Recipes come in two steps: one per product first, then all recipes of a chosen product. Dishes
 * are stored as one row per combination of unit and preparation, so the dish list merges rows
 * while the request for units and preparations returns them singly.
 */
import { goods } from '../data/goods'
import { named } from '../data/records'
import { list, page } from '../lookup'
import type { Call, Route } from '../route'
import type { Fields } from '../types'

/** Finished products; some have two recipes. */
const boms = goods.slice(0, 14).flatMap(({ units, ...product }) =>
  ['标准', '少油'].slice(0, product.hasAssistUnit ? 1 : 2).map((way, index) => ({
    id: `bom-${product.id}-${index}`,
    name: `${product.name}（${way}）`,
    code: product.code,
    goods: product,
    unit: units[index] ?? units[0],
  })),
)

/** Returns one recipe per product; the picker requests the others separately. */
const listBoms = (call: Call) => ({
  productBom: page(
    call,
    boms.filter(({ id, goods: { classId } }) => {
      // The id ends with the recipe's index, and each product has a recipe 0. Without a requested
      // class, the product's own class is compared with itself, so it passes.
      const { goodsTypeId } = call.fields
      return id.endsWith('-0') && (goodsTypeId || classId) === classId
    }),
  ),
})

/**
 * Each path listed here gets both recipe routes.
 */
const bomPaths = [
  '/accounts/:shop/breakBills/details',
  '/accounts/:shop/checkbills/:bill/details',
  '/accounts/:shop/users/:user/departmentreceivedetails',
  '/accounts/:shop/users/:user/insideMoveBillDetails',
]

const dishClasses = [
  { id: 'd1', name: '热菜', smallType: [named('d11', '荤菜'), named('d12', '素菜')] },
  { id: 'd2', name: '主食', smallType: [named('d21', '米面')] },
]

/**
 * Without `ways`, the single undefined entry still produces one row, just without the `foodMake`
 * fields.
 */
const dish = (foodId: string, foodName: string, classId: string, ...ways: string[]): Fields[] =>
  (ways.length ? ways : [undefined]).map((way) => ({
    foodId,
    foodName,
    name: foodName,
    foodCode: foodId.toUpperCase(),
    foodUnitId: 'portion',
    foodUnitName: '份',
    ...(way && { foodMakeId: way, foodMakeName: way }),
    classId,
  }))

/**
 * Four dishes become six rows: f2 has two preparations and f4 has two units.
 */
const dishes = [
  ...dish('f1', '红烧肉', 'd11'),
  ...dish('f2', '宫保鸡丁', 'd11', '微辣', '不辣'),
  ...dish('f3', '清炒上海青', 'd12'),
  ...dish('f4', '扬州炒饭', 'd21').flatMap((rice) => [
    rice,
    { ...rice, foodUnitId: 'basin', foodUnitName: '盆' },
  ]),
]

const merchants = [named('m1', '梧桐路堂食'), named('m2', '梧桐路外卖')]

export const routes: Route[] = [
  ...bomPaths.flatMap((path): Route[] => [
    { path, m: 'getProductBomList', answer: listBoms },
    {
      path,
      m: 'getProductBom',
      // Includes the recipe that the first list has already shown.
      answer: ({ fields }) => ({ productBom: boms.filter((bom) => bom.goods.id === fields.goodsId) }),
    },
  ]),
  list('/accounts/food', 'base', merchants, { m: 'getCpSshList' }),
  { path: '/accounts/food', m: 'getFoodTypelist', answer: () => ({ foodsTypes: dishClasses }) },
  {
    path: '/accounts/food',
    m: 'getFoodslist',
    answer: (call) => {
      // Null, a missing value and an empty text select all classes; otherwise the row's own class
      // has to be the requested one.
      const isWanted = ({ classId }: Fields) =>
        [null, undefined, '', classId].includes(call.fields.foodsSmallType as string)
      // Keying by `foodId` keeps one entry per dish, so the two rows of f2 appear once. This
      // happens before paging, so pages count dishes, not rows.
      const wanted = new Map(dishes.filter(isWanted).map(({ foodId, name }) => [foodId, name]))
      return {
        foodDTOData: page(
          call,
          [...wanted].map(([id, name]) => ({ id, name, spec: '份' })),
          'searchText',
        ),
      }
    },
  },
  {
    path: '/accounts/food',
    m: 'getFoodsUnitAndMake',
    answer: (call) => {
      // An empty `sType` still takes precedence over `sTypeId`, and then selects all classes.
      const wanted = call.fields.sType ?? call.fields.sTypeId
      return {
        smartFoodCostCardData: page(
          call,
          dishes.filter(({ classId }) => (wanted || classId) === classId),
        ),
      }
    },
  },
]
