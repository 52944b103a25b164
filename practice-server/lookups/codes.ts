import { checkLine } from '../checkLines'
import { timeOf } from '../clock'
import { goods } from '../data/goods'
import { billLine, linesByBarCode, round } from '../pickLines'
import type { Call, Route } from '../route'
import type { Fields } from '../types'

/** Each family reads the scanned amount from one of these fields. */
const amountFields = ['busUnitInAmount', 'busUnitOutAmount', 'busUnitApplyAmount', 'busUnitAmount']

/** Batches for which the response also contains a question to the user. */
const questions: Record<string, string> = {
  PC0100: '该批次已过保质期,是否报损?',
  PC0101: '该批次不是最早入库的批次,是否继续?',
}

/** Bill types whose lines also contain the price for the other side. */
const sent = ['32', '56']

/** Adds the cost of goods that are shipped or sold. */
const costOf = ({ price, tax }: Fields, amount: number) => ({
  sendTaxes: tax,
  outMoney: round(Number(price) * 0.8 * amount),
})

/**
 * Reads the QR code on goods: "6901001000000;5;PC0107;2026-01-07". A handheld's scanner types only its
 * digits. The batch PC0102 is packed in the goods' second unit.
 */
function readLabel({ query }: Call): Fields {
  const digits = String(query.qrCodeContent).replace(/\D/g, '')
  const [, barCode, amount, batch, year, month, day] =
    /^(\d{13})(\d+)(\d{4})(\d{4})(\d\d)(\d\d)$/.exec(digits) ?? []
  const [line] = linesByBarCode(barCode)
  if (!line) return {}

  const batchCode = `PC${batch}`
  const { code, units } = goods.find((known) => known.barCode === barCode) ?? {}
  const packed = batchCode === 'PC0102' && code ? billLine(code, {}, units?.[1]?.name) : line
  const storeBillDetailDTO = {
    ...packed,
    ...(sent.includes(query.billType ?? '') && costOf(packed, Number(amount))),
    ...Object.fromEntries(amountFields.map((field) => [field, Number(amount)])),
    batchCode,
    productDate: timeOf(`${year}-${month}-${day}`),
  }
  // Stocktakes have lines of their own.
  if (query.billType === '2') return { checkDetailDTO: checkLine(code ?? '', { batchCode }) }
  const message = questions[batchCode]
  const isAsked = message !== undefined && query.nextFlag !== 'true'
  return { storeBillDetailDTO, ...(isAsked && { message, errorCode: batchCode.slice(-3) }) }
}

export const routes: Route[] = [{ path: '/accounts/:shop/users/:user/getscancodedata', answer: readLabel }]
