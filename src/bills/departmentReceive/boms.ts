import { issueLossMoney } from '@/bill-common/j4/issueLoss/issueLossMoney'
import { editHouses } from '@/bill-common/line-list/linePopups'
import { bomCell, bomLines, pickBoms, viewHeldBoms, type HeldBom } from '@/bill-common/recipes/boms'
import { linesToAddTo, takeMaterials } from '@/bill-common/recipes/materials'
import { $qyHttp, userUrl } from '@/server'
import { housesOf } from './lookups'
import { houseOf, type Bill, type Line } from './record'

const bomHouse = ({ house }: HeldBom) => house

interface Materials {
  billBom?: { details?: Line[]; billBom?: HeldBom[] }[]
}

/** Lets the user choose a warehouse and finished products, which the server turns into lines of materials. */
export async function importBoms(bill: Bill): Promise<void> {
  const { header } = bill
  const { billBom = [], shopDTO, businessDate } = header
  const url = userUrl('/departmentreceivedetails', shopDTO?.id)
  const { house } = await editHouses(bomLines(billBom), {
    title: '编辑BOM明细',
    addText: '添加仓库',
    houseOf: bomHouse,
    cell: bomCell,
    lookup: housesOf(header),
  })
  if (!house) return

  await pickBoms({
    shopId: shopDTO?.id,
    url,
    async take(bom) {
      const details = linesToAddTo(bill.lines, 'busUnitOutAmount')
      const answer = await $qyHttp.requestPost<Materials>({
        url,
        query: { m: 'departmentBillBom' },
        reads: true,
        data: { houseId: house.id, workDate: businessDate, bom, details, billBom },
      })
      const [made] = answer.billBom ?? []
      if (!made) return
      bill.lines = takeMaterials(bill.lines, made.details ?? [], {
        amount: 'busUnitOutAmount',
        houseOf,
        take(line, total, { additional }) {
          issueLossMoney.setAmount(line, total)
          line.additional = additional ?? line.additional
        },
      })
      header.billBom = made.billBom ?? []
    },
  })
}

export const viewBoms = ({ header }: Bill): Promise<void> =>
  viewHeldBoms(header.billBom, { houseOf: bomHouse })
