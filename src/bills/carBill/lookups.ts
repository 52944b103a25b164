import type { Named } from '@/bill-common/family'
import { businessTypesOf } from '@/bill-common/j4/lookups'
import type { LookupPaging } from '@/ui/popups/lookUp'
import { $qyHttp, shopUrl } from '@/server'
import type { Bom, Header, Line } from './record'

/** Returns the address for looking up what an organisation can make, and from which materials. */
export const recipesUrl = ({ shopDTO }: Header): string => shopUrl('/carBill', shopDTO?.id)

const findRecipes = <Answer>(header: Header, m: string, data: object) =>
  $qyHttp.requestPost<Answer>({ url: recipesUrl(header), query: { m }, data, reads: true })

export const findBusinessTypes = businessTypesOf({ billType: '11_1' })

/** Finds the recipes of finished goods. */
export const findBoms = (header: Header, { goodsDTO }: Line, search: object = {}): Promise<Bom[]> =>
  findRecipes<{ carBomGoods?: (Omit<Bom, 'id'> & { bomDTO: Bom })[] }>(header, 'getBomList', {
    ...search,
    shopId: header.shopDTO?.id,
    goodsId: goodsDTO?.id,
  }).then(({ carBomGoods = [] }) =>
    carBomGoods.map(({ bomDTO, bomDetail, unitDTO }) => ({ ...bomDTO, bomDetail, unitDTO })),
  )

export const findBomPage = (
  header: Header,
  line: Line,
  searchText: string | null,
  paging: LookupPaging,
): Promise<Bom[]> => findBoms(header, line, { ...paging, paged: true, searchText })

export const findTeams = (header: Header, { goodsDTO }: Line, searchText: string | null): Promise<Named[]> =>
  findRecipes<{ goodsTeam?: Named[] }>(header, 'getTeamList', { goodsId: goodsDTO?.id, searchText }).then(
    ({ goodsTeam = [] }) => goodsTeam,
  )
