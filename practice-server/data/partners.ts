/*
 * Holds the suppliers and customers of the practice data, both built by `partner`; only suppliers
 * get the two flags for changing taxes and prices.
 */
import type { Partner } from './records'

const partner = (id: string, code: string, name: string, pinYin: string, phone: string): Partner => ({
  id,
  code,
  name,
  pinYin,
  phone,
})

/**
 * Supplier "p3" is the exception that lets clients meet both cases: its prices are fixed, which
 * "1" means here, and its tax rates can't be edited.
 */
export const suppliers = [
  partner('p1', 'GYS01', '青禾蔬菜合作社', 'QHSCHZS', '028-5550101'),
  partner('p2', 'GYS02', '永顺鲜肉批发', 'YSXRPF', '028-5550102'),
  partner('p3', 'GYS03', '海利水产行', 'HLSCH', '028-5550103'),
  partner('p4', 'GYS04', '百味调料商行', 'BWTLSH', '028-5550104'),
  partner('p5', 'GYS05', '丰源粮油', 'FYLY', '028-5550105'),
  partner('p6', 'GYS06', '洁佳餐具包装', 'JJCJBZ', '028-5550106'),
].map((supplier) => ({
  ...supplier,
  editTaxesFlag: supplier.id !== 'p3',
  couldChangePrice: supplier.id === 'p3' ? '1' : '0',
}))

export const customers = [
  partner('k1', 'KH01', '市一中学生食堂', 'SYZXSST', '028-5550201'),
  partner('k2', 'KH02', '老街火锅店', 'LJHGD', '028-5550202'),
  partner('k3', 'KH03', '望江宴会厅', 'WJYHT', '028-5550203'),
]
