import type { BillLine } from '../lines'

/** Goods as the pickers and scans of the cloud server give them: one flat record for each. */
export interface FlatGoods {
  goodsId: string
  goodsName: string
  goodsCode: string
  goodsImgUrl?: string
  barCode?: string
  expFlag?: boolean
  /** Two names for each, by the kind of bill. */
  goodsSpec?: string
  spec?: string
  goodsSign?: string
  sign?: string
  unitId: string
  unitName: string
  unitValue: number
  assistUnitFlag?: boolean
  assistUnitRatio?: number
}

/**
 * The form of a line. It keeps the goods' own fields: what may be changed on it, and its second unit. Prices
 * have other names in each kind of bill, so the family adds them.
 */
export const lineOfGoods = <Goods extends FlatGoods>(goods: Goods) => ({
  ...goods,
  uuid: '',
  goodsDTO: {
    id: goods.goodsId,
    imageUrls: goods.goodsImgUrl ? [goods.goodsImgUrl] : [],
    name: goods.goodsName,
    spec: goods.goodsSpec ?? goods.spec,
    code: goods.goodsCode,
    pinYin: goods.goodsSign ?? goods.sign,
    barCode: goods.barCode,
    expFlag: goods.expFlag,
    assistUnitFlag: goods.assistUnitFlag,
    assistUnitRatio: goods.assistUnitRatio,
  } satisfies BillLine['goodsDTO'],
  unitDTO: { id: goods.unitId, name: goods.unitName, value: goods.unitValue },
})
