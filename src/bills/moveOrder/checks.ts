import type { Step } from '@/bill-common/actions'
import { shopWord } from '@/bill-common/editions'
import { needFields } from '@/bill-common/j4/j4Header'
import { refuse } from '@/bill-common/refuse'
import { store } from '@/core/state/store'
import { $qyHttp, shopUrl } from '@/server'
import { can, isOn, type Bill, type Header } from './record'
import { inShop, outShop, type TransferShop } from '@/bill-common/j4/transfers/sides'

/** Refuses two organisations that can't transfer goods to each other. */
export function checkShops(receiver: TransferShop = {}, sender: TransferShop = {}): void {
  if (!receiver.id || !sender.id) return
  const word = shopWord()
  if (receiver.id === sender.id) refuse(`调入${word}与调出${word}不能相同！`)
  if (!isOn('limitOrgan')) return
  const [kind, otherKind] = [receiver.organType ?? undefined, sender.organType ?? undefined]
  if (kind !== undefined && otherKind !== undefined && kind !== otherKind) {
    refuse(`调出${word}和调入${word}应同为区域配送中心、配送中心或门店！`)
  }
  const areStores = kind === 0 && otherKind === 0
  if (areStores && can('checkRegion') && (receiver.shopAreaId ?? '') !== (sender.shopAreaId ?? '')) {
    refuse('请选择同一区域的门店！')
  }
}

/** Users of a store or a distribution centre can only apply for transfers that their own organisation takes part in. */
function checkOwnShop({ inShopDTO, outShopDTO }: Header): void {
  const { loginerOrganType, loginerShopId, loginerShopName } = store.loginer
  if (!['0', '1'].includes(loginerOrganType)) return
  if ([inShopDTO?.id, outShopDTO?.id].includes(loginerShopId)) return
  refuse(`${outShop()}和${inShop()}应有一个为“${loginerShopName}”${shopWord()}！`)
}

/** Has the server check that one warehouse may supply the other. */
const checkHouses = ({ inHouseDTO, outHouseDTO }: Header) =>
  $qyHttp.requestPost({
    url: shopUrl('/shopmoveapplybills'),
    reads: true,
    query: {
      userId: store.loginer.loginerId,
      m: 'getQXHouseByInOrOutHouseId',
      inHouseId: inHouseDTO?.id,
      outHouseId: outHouseDTO?.id,
    },
  })

/** Checks the header before goods are picked. */
export const checkHeader: Step<Bill> = async ({ header }) => {
  needFields(header, {
    业务日期: header.id || header.businessDate,
    [inShop()]: header.inShopDTO?.id,
    调入仓库: header.inHouseDTO?.id,
    [outShop()]: header.outShopDTO?.id,
    调出仓库: header.outHouseDTO?.id,
  })
  checkOwnShop(header)
  await checkHouses(header)
}
