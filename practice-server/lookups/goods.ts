/*
 * Answers goods lookups by search text, by goods id and by bar code. The bar code routes share
 * `linesByBarCode` and differ in the fields they add to each line. The cloud search goes through
 * `findItem` instead, which returns one flat record and refuses an unknown code.
 */
import { goods, goodsClasses } from '../data/goods'
import { centre, warehouses } from '../data/organisations'
import { list } from '../lookup'
import { linesByBarCode } from '../pickLines'
import { Refusal, type Call, type Route } from '../route'

const user = '/accounts/:account/users/:user'

/**
 * An unknown goods id gives an empty list, not an error.
 */
const unitsOf = ({ params }: Call) => goods.find(({ id }) => id === params.goods)?.units ?? []

/** Finds an item by its code, for the cloud server's item search. */
function findItem({ fields }: Call) {
  // The typed text may be the bar code or the goods' own code, but it has to match completely.
  const found = goods.find(({ barCode, code }) => [barCode, code].includes(String(fields.barcode)))
  if (!found) throw new Refusal('未查询到该品项')
  // `classId` names a small class, so the big class is the one whose `smallType` contains it.
  const big = goodsClasses.find(({ smallType }) => smallType.some(({ id }) => id === found.classId))
  return {
    itemName: found.name,
    bigClass: big?.name,
    smallClass: big?.smallType.find(({ id }) => id === found.classId)?.name,
    barcode: found.barCode,
    unitBarcode: '',
    storeName: warehouses.find(({ shopId }) => shopId === centre.id)?.name,
    storeHouseName: 'A-01',
  }
}

/**
 * Routes with the same path are told apart by `m`.
 */
export const routes: Route[] = [
  list(`${user}/goods`, 'goods', goods),
  list(`${user}/goods/:goods/units`, 'units', unitsOf),
  list(`${user}/goods/:goods/units/barCode/:code`, 'units', unitsOf),
  { path: `${user}/goodTypes`, answer: () => ({ goodsTypes: goodsClasses }) },
  {
    path: `${user}/goods`,
    m: 'getGoodsByBarCode4Modify',
    answer: ({ fields }) => ({
      billAndDetails: linesByBarCode(fields.barCodes).map((line) => ({ ...line, sendTaxes: line.tax })),
    }),
  },
  {
    path: `${user}/goods/barCode/:code`,
    // For deliveries: each scan adds one unit.
    answer: ({ params }) => ({
      billAndDetails: linesByBarCode(params.code).map((line) => ({ ...line, busUnitInAmount: 1 })),
    }),
  },
  {
    path: `${user}/getscancodebysm`,
    answer: ({ fields }) => ({ billAndDetails: linesByBarCode(fields.barCode) }),
  },
  { path: '/accounts/:account/item/scancode', server: 'cld', answer: findItem },
]
