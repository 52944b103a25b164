/*
 * Records food samples that a kitchen keeps of its meals. `complete` fills in the fields that the
 * client reads, partly under second names, and settles which photo remains. Two operations switch
 * a sample between open and processed, and a separate route creates one and answers with its id.
 */
import { dateFrom, dateTo, equals, refersTo } from '../billFilters'
import { defineBill } from '../billResource'
import { createBill } from '../billStore'
import { now } from '../clock'
import { stores } from '../data/organisations'
import { buyers } from '../data/people'
import { named } from '../data/records'
import { list } from '../lookup'
import type { Route } from '../route'
import type { Bill } from '../types'

const meals = [named('meal1', '早餐'), named('meal2', '午餐'), named('meal3', '晚餐')]

/**
 * Sets who took the sample, and its photo. A new photo arrives with the record; a stored one is deleted if
 * its name is sent.
 */
function complete(sample: Bill): void {
  // `base64Str` and `delFilename` are instructions for one save. They are emptied at the end, so a
  // later run doesn't apply them again.
  const { base64Str, delFilename, photo = '' } = sample
  // The stored photo goes only if the sent name equals it; another name leaves it in place.
  const kept = delFilename && delFilename === photo ? '' : photo
  // A new photo wins over the stored one, whether or not that was to be deleted.
  const annexUrl = base64Str || kept
  Object.assign(sample, {
    sysBillCode: sample.sysbillCode,
    samplerDTO: { name: sample.billEmp },
    samplDate: sample.billDate,
    photo: annexUrl,
    annexUrl,
    base64Str: '',
    delFilename: '',
  })
}

/**
 * The two operations mirror each other: each starts from the state that the other sets.
 */
const samples = defineBill({
  server: 'j4',
  resource: 'foodsampls',
  rights: 'foodSamplBill',
  numberPrefix: 'LY',
  answerKey: 'foodSamples',
  complete,
  operations: {
    editAndProcess: { from: { billState: 0 }, set: { billState: 1 } },
    cancelProcess: { from: { billState: 1 }, set: { billState: 0 } },
  },
  filters: {
    billId: equals('id'),
    businessDateStart: dateFrom('foodDate'),
    businessDateEnd: dateTo('foodDate'),
    cookId: refersTo('cookDTO'),
    goodsMealsId: refersTo('goodsMealsDTO'),
    foodsId: refersTo('foodsDTO'),
  },
  // Creates one sample per state. State 1 gets the third meal and state 0 the second, as the index
  // is `billState + 1`.
  seed: () =>
    [1, 0].map((billState) => ({
      billState,
      billEmp: '王芳',
      foodDate: now(),
      shopDTO: stores[0],
      goodsMealsDTO: meals[billState + 1],
      foodsDTO: billState
        ? { id: 'f3', name: '清炒上海青', spec: '' }
        : { id: 'f1', name: '红烧肉', spec: '' },
      cookDTO: buyers[0],
      amount: 125,
      details: [],
    })),
})

export const bills = [samples]

const food = '/accounts/food'

export const routes: Route[] = [
  {
    path: '/accounts/:shop/foodsampls/users/:user',
    m: 'addBill',
    // The client gets a list with one record that holds just the new id.
    answer: (call) => ({ foodSamples: [{ id: createBill(call, samples).id }] }),
  },
  list(`${food}/shop/:shop/users/:user`, 'employeeDTOData', buyers, { m: 'getChef' }),
  list(food, 'goodsMealsDTOData', meals, { m: 'getMeals' }),
]
