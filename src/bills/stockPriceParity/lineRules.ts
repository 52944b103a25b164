import type { CellDefinition } from '@/bill-common/line-list/cell'
import { editLineCopy, isSearchClosed, searchLines } from '@/bill-common/line-list/linePopups'
import { lookUp } from '@/ui/popups/lookUp'
import { openPopup } from '@/ui/popups/popups'
import { show, type Row } from '@/ui/rows/rows'
import { chooseTax, taxText } from '@/bill-common/taxes'
import { $qyAuth } from '@/core/state/auth'
import { store } from '@/core/state/store'
import { callApi } from '@/server'
import { showAlert } from '@/ui/messages'
import { missingQuotes, takeLowest, takeLowestInSum, takeSupplier, type QuotingSupplier } from './quotes'
import QuotesPage from './QuotesPage.vue'
import { can, chosen, type Bill, type Line } from './record'

/** Lets the user choose a supplier that has quoted for the goods of the given lines. */
const chooseSupplier = (bill: Bill, lines: readonly Line[]): Promise<QuotingSupplier> =>
  lookUp<QuotingSupplier>({
    title: '定价供货商检索',
    find: (searchText, paging) =>
      callApi<{ suppliers?: QuotingSupplier[] }>('stockPriceParity.getStockPriceParitySupplier', {
        data: {
          ...{ m: 'getStockPriceParitySupplier', paged: true, ...paging },
          ...(searchText && { searchText }),
          goodsIds: lines.map(({ goodsDTO }) => goodsDTO?.id).join(','),
          id: bill.header.quotationDTO?.id,
        },
      }).then(({ suppliers = [] }) => suppliers),
  })

async function changeSupplier(bill: Bill, line: Line): Promise<void> {
  const supplier = await chooseSupplier(bill, [line])
  const [quote] = supplier.supplierGoodsPrice ?? []
  if (!quote) return showAlert({ message: missingQuotes([{ ...line, seller: [{ supplier }] }]) })
  const { price, noTaxPrice, taxes } = quote
  Object.assign(line, { price, noTaxPrice, taxes, supplier })
}

const editorRows: Row<Line>[] = [
  show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
  {
    kind: 'number',
    label: '定价含税单价',
    field: 'price',
    shown: () => $qyAuth('shopStockInBill.seePrice'),
    change: chosen.typeGross,
  },
  show('最近一次入库', ({ referencePrice }) => referencePrice),
  show('同比', ({ priceYOY }) => taxText(priceYOY)),
  show('环比', ({ priceMOM }) => taxText(priceMOM)),
]

/** The cell of a line, in the bill and in its search. */
export const lineCell = (bill: Bill, isSearch = false): CellDefinition<Line> => ({
  rows: [
    {
      label: '定价供货商：',
      text: ({ supplier }) => supplier?.name,
      tap: (line) => changeSupplier(bill, line),
    },
    { label: '定价非税单价：￥', field: 'noTaxPrice', change: chosen.typeNet },
    {
      label: '定价税率：',
      text: ({ taxes }) => taxText(taxes),
      tap: async (line) => chosen.changeRate(line, await chooseTax(line.taxes)),
    },
    {
      label: '拦标含税价：￥',
      text: ({ bidPriceWithTax }) => bidPriceWithTax,
      shown: () => Boolean(store.systemParams.stockQuotationBidPrice),
    },
    {
      label: '',
      text: ({ goodsDTO, unitDTO }) => [goodsDTO?.spec, unitDTO?.name].filter(Boolean).join(' '),
    },
    {
      label: '',
      text: () => '查看供货商明细>',
      view: (line) =>
        openPopup(QuotesPage, { line, quotes: (line.seller ?? (isSearch && bill.header.seller)) || [] }),
    },
  ],
  edit: (line) => editLineCopy(line, editorRows, { disabled: !bill.isEditable('editor'), isBare: true }),
})

async function setLowestInSum(lines: readonly Line[]): Promise<void> {
  const missing = missingQuotes(lines)
  if (missing) await showAlert({ message: missing })
  else lines.forEach(takeLowestInSum)
}

/** Searches the lines, and sets the prices of several at once. */
export const searchBill = (bill: Bill): Promise<Line[]> =>
  searchLines(bill.lines, {
    cell: lineCell(bill, true),
    disabled: isSearchClosed(bill),
    ticked: [
      {
        right: 'lowPriceWrite' as const,
        text: '置为最低价',
        run: (lines: Line[]) => lines.forEach(takeLowest),
      },
      { right: 'sumLowPriceWrite' as const, text: '置为汇总最低价', run: setLowestInSum },
      {
        right: 'batchSet' as const,
        text: '批量设置',
        run: async (lines: Line[]) => takeSupplier(lines, await chooseSupplier(bill, lines)),
      },
    ].filter(({ right }) => can(right)),
  })
