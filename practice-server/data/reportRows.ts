/*
 * Computes the rows of each report from the filters in a request body; `reportRows` picks the
 * function by report id. Most reports start from `stock`, which pairs goods with warehouses, or
 * from `orders`, which adds the days; the store prices need only stores and goods. No figure is
 * stored: amounts come from `chance`, seeded with ids and dates, so repeated requests agree.
 * Reports that share a seed also agree with each other, so the stock in `kc010` is the closing
 * stock in `kc011`. Filters go through `fits`, where an empty value means no restriction.
 */
import { DAY, dayOf, timeOf } from '../clock'
import type { Fields } from '../types'
import { goods, goodsClasses } from './goods'
import { organisations, stores, warehouses } from './organisations'
import { suppliers } from './partners'
import type { Goods, Named } from './records'

/** Returns a pseudo-random number from 0 to below 1, always the same for a seed. */
function chance(seed: string): number {
  let hash = 2166136261
  // `Math.imul` keeps the product within 32 bits. A plain multiplication could pass 2 ** 53 and
  // lose its low bits.
  for (const letter of seed) hash = Math.imul(hash ^ letter.charCodeAt(0), 16777619)
  // Mixes the high bits into the low ones, so that seeds that differ only in their last letter
  // still give unrelated numbers.
  hash = Math.imul(hash ^ (hash >>> 15), 2246822519)
  // `>>> 0` makes the signed result unsigned; without it, about half of the numbers would be
  // negative.
  return ((hash ^ (hash >>> 13)) >>> 0) / 2 ** 32
}

/** Returns a plausible stock: less of expensive goods, and fractions only for weighed goods. */
function amountOf(one: Goods, seed: string, most = 600): number {
  // At a price of 20 the limit is 600 / 20 = 30; at 300 it would be 2, so the minimum of 4
  // applies.
  const amount = chance(`${one.id}${seed}`) * Math.max(most / one.price, 4)
  return one.weightVisibility ? Math.round(amount * 1000) / 1000 : Math.round(amount)
}

/**
 * Rounds to three decimals, which removes floating-point remainders: 0.1 and 0.2 give 0.3. Callers
 * subtract by passing negative amounts.
 */
const plus = (...amounts: number[]) => Math.round(amounts.reduce((sum, one) => sum + one, 0) * 1000) / 1000
const nameIn = (records: readonly Named[], id: string) => records.find((one) => one.id === id)?.name ?? ''

const picture = ({ id }: Goods) => `<a class="look" data-goods-id="${id}">查看</a>`

/** Whether a value matches a filter; an empty filter matches everything. */
const fits = (wanted: unknown, value: unknown) => !wanted || String(wanted) === String(value)

function classOf({ classId }: Goods) {
  // Goods refer only to their small class, so the big one is found by searching its members.
  const big = goodsClasses.find(({ smallType }) => smallType.some(({ id }) => id === classId))
  return { bigId: big?.id, goodBigType: big?.name, goodSmallType: nameIn(big?.smallType ?? [], classId) }
}

/**
 * Names must match in full; part of a name finds nothing.
 */
const goodsFor = (body: Fields) =>
  goods.filter(
    (one) =>
      fits(body.goodsId, one.id) &&
      fits(body.itemName, one.name) &&
      fits(body.goodSmallTypeId, one.classId) &&
      fits(body.goodBigTypeId, classOf(one).bigId),
  )

const housesFor = (body: Fields) =>
  warehouses.filter(({ id, shopId }) => {
    // Undefined for a counter's warehouse, whose owner isn't in `organisations`; any area filter
    // therefore excludes it.
    const area = organisations.find((one) => one.id === shopId)?.shopAreaId
    return fits(body.houseId, id) && fits(body.shopId, shopId) && fits(body.shopAreaId, area)
  })

/**
 * Clients name the centre and the warehouse by different fields. Without a centre the filter falls
 * back to "c01", as an empty one would let the stores' warehouses through.
 */
const centreHouses = ({ centerId, houseId, rdcId, storeId }: Fields) =>
  warehouses.filter(
    ({ id, shopId }) => fits(centerId || rdcId || 'c01', shopId) && fits(houseId || storeId, id),
  )

/** Returns a row for each of the requested goods in each of the requested warehouses. */
const stock = (body: Fields, houses = housesFor(body)) =>
  houses.flatMap((house) =>
    goodsFor(body).map((one) => {
      const received = amountOf(one, `${house.id}in`)
      const before = amountOf(one, `${house.id}before`)
      // `chance` stays below 1 and the result is rounded down, so `left` can't be negative. With
      // 10.5 before, 4.25 received and a chance of 0.5, 7 are used and 7.75 left.
      const used = Math.floor(plus(before, received) * chance(`${one.id}${house.id}out`))
      return { house, one, before, received, used, left: plus(before, received, -used) }
    }),
  )

type Held = ReturnType<typeof stock>[number]

/**
 * Code, name and unit appear under two names each, because some reports' columns say `goodCode`
 * and others `goodsCode`.
 */
const placeOf = ({ house, one }: Held) => ({
  shopName: nameIn(organisations, house.shopId),
  houseName: house.name,
  goodBigType: classOf(one).goodBigType,
  goodSmallType: classOf(one).goodSmallType,
  goodCode: one.code,
  goodName: one.name,
  goodsCode: one.code,
  goodsName: one.name,
  spec: one.spec,
  goodUnit: one.unitName,
  unitName: one.unitName,
  lookPicture: picture(one),
})

/** For this item type, the report returns a row for each delivery of the past years. */
export const allBatches = { id: 'batches', name: '全部历史批次' }
const BATCHES = 20_000

function currentStock(body: Fields): Fields[] {
  const rows = stock(body).map((held, index) => {
    const waiting = amountOf(held.one, `${held.house.id}waiting`, 60)
    return {
      ...placeOf(held),
      positionCode: `A-${String((index % 12) + 1).padStart(2, '0')}`,
      batchCode: '',
      amount: held.left,
      unCheckAmount: waiting,
      totalAmount: plus(held.left, waiting),
      price: held.one.price,
      money: held.left * held.one.price,
    }
  })
  // The request swaps the two limits.
  const found = rows.filter(
    ({ amount, positionCode }) =>
      amount >= Number(body.endAmount ?? 0) &&
      amount <= Number(body.startAmount ?? Infinity) &&
      positionCode.includes(String(body.positionCode ?? '')),
  )
  // Without any row there is nothing to repeat, and the remainder by a length of 0 below would be
  // NaN.
  if (body.goodStyleId !== allBatches.id || found.length === 0) return found
  return Array.from({ length: BATCHES }, (_, batch) => {
    // Goes round the found rows: with three of them, batch 4 repeats row 1. Each batch then gets
    // its own amount, from 0 to 40.
    const row = found[batch % found.length]
    const amount = Math.round(chance(`batch${batch}`) * 40_000) / 1000
    return {
      ...row,
      batchCode: `PC${String(batch + 1).padStart(6, '0')}`,
      amount,
      unCheckAmount: 0,
      totalAmount: amount,
      money: amount * Number(row?.price),
    }
  })
}

const movements = (body: Fields): Fields[] =>
  stock(body).map((held) => {
    const { one, house, before, received, used, left } = held
    // The price paid lies within 5% of the list price: for 10, from 9.5 to just under 10.5.
    const paid = one.price * (0.95 + chance(`${one.id}${house.id}paid`) / 10)
    return {
      ...placeOf(held),
      qcAmount: before,
      qcMoney: before * one.price,
      inAmount: received,
      inPrice: received ? paid : null,
      inMoney: received * paid,
      notCheckInAmount: amountOf(one, `${house.id}arriving`, 30),
      outAmount: used,
      outPrice: one.price,
      outMoney: used * one.price,
      notCheckOutAmount: 0,
      jyAmount: left,
      jyMoney: left * one.price,
      notCheckJyAmount: left,
    }
  })

const centrePrices = (body: Fields): Fields[] =>
  stock(body, centreHouses(body)).map((held) => {
    // `price` is without tax: 10 at a rate of 0.09 has a `taxPrice` of 10.9. The shop name is that
    // of the store asking, not of the centre that owns the warehouse, and is empty if no store
    // matches.
    const { price, taxes } = held.one
    const average = price * 0.987
    return {
      ...placeOf(held),
      shopName: nameIn(stores, String(body.shopId)),
      amount: held.left,
      price,
      taxPrice: price * (1 + taxes),
      averagePrice: average,
      averagePriceWithTax: average * (1 + taxes),
    }
  })

const usage = (body: Fields): Fields[] =>
  stock(body).map((held) => {
    const { one, house, before, received, used, left } = held
    const lost = amountOf(one, `${house.id}lost`, 12)
    // The planned use is the real use less a small random amount. If 7 were used, 5 planned and 8
    // are left, the theoretical stock is 10 and the difference 2.
    const planned = plus(used, -amountOf(one, `${house.id}plan`, 20))
    const amounts = {
      lastTimeAmount: before,
      inAmoutTotleAmount: received,
      returnAmount: 0,
      removeInAmount: 0,
      removeOutAmount: 0,
      otherInAmount: 0,
      otherOutAmount: 0,
      salesOutAmount: 0,
      salesRtnAmount: 0,
      reportedLossAmount: lost,
      overageAmount: 0,
      lessAmount: lost,
      offSetOutAmount: 0,
      lastStockAmont: left,
      theoryStockAmount: plus(left, used, -planned),
      realExpendAmount: used,
      theoryExpendAmount: planned,
      expendAmountDifference: plus(used, -planned),
    }
    // Derives the money fields from the amounts by name. The optional "u" also catches
    // `lastStockAmont`, and "Amout" in `inAmoutTotleAmount` doesn't match, so that becomes
    // `inAmoutTotleMoney`, as its column expects.
    const moneys = Object.entries(amounts).map(([name, amount]) => [
      name.replace(/Amou?nt/, 'Money'),
      amount * one.price,
    ])
    // `consumeDay` treats the use as that of 30 days: 60 used and 20 left last 10 days. If nothing
    // was used it is null, which avoids a division by zero.
    return {
      ...placeOf(held),
      ...amounts,
      ...Object.fromEntries(moneys),
      consumeDay: used ? left / (used / 30) : null,
    }
  })

/** The start of the day in a filter, which may include a time. */
const beginOf = (date: unknown) => timeOf(String(date).slice(0, 10))

/** The stores' orders: about a third of the goods each day, delivered on the next day. */
function orders(body: Fields): (Fields & { one: Goods; amount: number })[] {
  // Reports send the period under either pair of names.
  const begin = beginOf(body.sWorkDate ?? body.beginDate)
  const end = beginOf(body.eWorkDate ?? body.endDate)
  // Both ends count, so 1 to 3 March gives 3 days and a single day gives 1. At most 32 days are
  // returned; an end before the begin gives none.
  const days = Array.from({ length: Math.min((end - begin) / DAY + 1, 32) }, (_, day) => begin + day * DAY)
  // Each store has one such warehouse and the centre has none, so a store orders once a day. A
  // filter for another warehouse leaves no orders.
  const kitchens = housesFor(body).filter(({ pinYin }) => pinYin === 'CFK')
  return days.flatMap((day) =>
    kitchens.flatMap((house) =>
      goodsFor(body)
        .filter((one) => chance(`${one.id}${house.id}${dayOf(day)}`) < 0.35)
        .map((one, index) => {
          // The day is part of the seed, so amounts vary from day to day. The minimum of 1
          // prevents lines that order nothing.
          const amount = Math.max(amountOf(one, `${house.id}${day}`, 300), 1)
          const shop = nameIn(organisations, house.shopId)
          return {
            one,
            amount,
            shopName: shop,
            houseName: house.name,
            workDate: dayOf(day),
            arriveDate: dayOf(day + DAY),
            sysBillCode: `DH${dayOf(day).replaceAll('-', '')}${house.id.toUpperCase()}`,
            billName: index % 4 ? '总仓' : '自采',
            supplierName: suppliers[index % suppliers.length]?.name,
            distributType: ['统配', '直通', '直送', '直配'][index % 4],
            assignFlagValue: ['未分派', '已分派'][index % 2],
            goodsCode: one.code,
            goodsName: one.name,
            unitName: one.unitName,
            unitValue: 1,
            busUnitAmount: amount,
            price: one.price,
            moneyTax: amount * one.price * (1 + one.taxes),
          }
        }),
    ),
  )
}

/**
 * The filter sends a position in this list: "0" for the first name, "1" for the second.
 */
const billNames = ['总仓', '自采']

/**
 * An empty `billName` is checked separately, because `Number('')` is 0 and would select the first
 * name.
 */
const plainOrders = (body: Fields): Fields[] =>
  orders(body).filter(
    (row) =>
      fits(body.distributType, row.distributType) &&
      fits(body.assignFlagValue, row.assignFlagValue) &&
      (body.billName === undefined ||
        body.billName === '' ||
        billNames[Number(body.billName)] === row.billName),
  )

const storePrices = (body: Fields): Fields[] =>
  stores
    .filter(({ id }) => fits(body.shopId, id))
    .flatMap(({ id, name }) =>
      goodsFor(body).map((one) => {
        // The seed is the store alone, so a store adds the same 5 to 10% to all its goods.
        const price = one.price * (1.05 + chance(id) / 20)
        return {
          shopName: name,
          goodsCode: one.code,
          goodsName: one.name,
          unitName: one.unitName,
          price,
          moneyTax: price * (1 + one.taxes),
        }
      }),
    )

const centreBalance = (body: Fields): Fields[] =>
  stock(body, centreHouses(body))
    .map((held, index) => {
      const { one, house, before, received, used, left } = held
      const arriving = amountOf(one, `${house.id}arriving`, 90)
      // Each amount yields two pairs, such as `jCLastMoney` and `jCLastTaxMoney`; `flatMap` puts
      // them in one list for `Object.fromEntries`.
      const moneys = Object.entries({
        jCLast: before,
        sumIn: received,
        sumOut: used,
        jCCurrent: left,
      }).flatMap(([name, amount]) => [
        [`${name}Money`, amount * one.price],
        [`${name}TaxMoney`, amount * one.price * (1 + one.taxes)],
      ])
      return {
        shopName: nameIn(organisations, house.shopId),
        storeName: house.name,
        itemName: one.name,
        mainUnit: one.unitName,
        // Only goods with a shelf life have a production date.
        makeTime: one.periodFlag ? timeOf('2026-01-05') + (index % 90) * DAY + index * 61_000 : null,
        jCLastAmount: before,
        sumInNum: received,
        sumOutNum: used,
        jCCurrentAmount: left,
        aJCCurrentAmount: one.assistUnitRatio ? left / one.assistUnitRatio : 0,
        ...Object.fromEntries(moneys),
        noExamineCGinAmount: arriving,
        canUserAmount: left,
      }
    })
    .filter(
      ({ jCCurrentAmount }) =>
        jCCurrentAmount >= Number(body.startAmount || 0) &&
        jCCurrentAmount <= Number(body.endAmount || Infinity),
    )

const centreSorting = (body: Fields): Fields[] =>
  orders(body).map((row, index) => {
    const { one, amount } = row
    // Every fifth row is sorted 0.125 short, so 3 ordered become 2.875. For bill state "0" nothing
    // is sorted yet.
    const sorted = body.billState === '0' ? 0 : plus(amount, -(index % 5 === 0 ? 0.125 : 0))
    // The packaging weighs something only once goods are sorted: 2.875 net then gives 3.225 gross.
    const skin = sorted ? 0.35 : 0
    return {
      itemName: one.name,
      shopName: '城东配送中心',
      storeName: '蔬菜库',
      otherSideName: row.shopName,
      instoreName: row.houseName,
      billDate: row.workDate,
      mainUnit: one.unitName,
      inBusPlanAmount: amount,
      outBusPlanAmount: amount,
      outBusAmount: sorted,
      outAssistAmount: one.assistUnitRatio ? plus(sorted / one.assistUnitRatio) : 0,
      standardWeight: amount,
      netWeight: sorted,
      grossWeight: plus(sorted, skin),
      skinWeight: skin,
      sellPrice: one.price,
      sellMoney: sorted * one.price,
      sellTaxMoney: sorted * one.price * one.taxes,
      sellIncludeTaxUnitPrice: one.price * (1 + one.taxes),
      sellIncludeTaxMoney: sorted * one.price * (1 + one.taxes),
    }
  })

/** Returns a report's rows for a request body, by report id. */
export const reportRows: Record<string, (body: Fields) => Fields[]> = {
  kc010: currentStock,
  kc011: movements,
  dp090: centrePrices,
  cb070: usage,
  dp080: plainOrders,
  mdgl010: plainOrders,
  mdgl011: plainOrders,
  mdgl012: storePrices,
  ZXKC_100010: centreBalance,
  LSPS_100070: centreSorting,
}
