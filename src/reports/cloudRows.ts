import { callApi } from '@/server'
import { lookup } from './filterRows'

// Filter rows for the reports of the cloud server.

export const cloudClass = lookup<'dlName' | 'lbName' | 'itemName'>({
  label: '品项大类',
  pair: 'dlName',
  title: '品项大类检索',
  find: (query) => callApi('reportForm.getCommonFilter', 'goodstype4big', query),
  choosingResets: ['lbName', 'itemName'],
  clearingResets: ['lbName', 'itemName'],
})

export const cloudSubclass = lookup<'dlName' | 'lbName' | 'itemName'>({
  label: '品项类别',
  pair: 'lbName',
  title: '品项类别检索',
  find: (query, { dlName }) =>
    callApi('reportForm.getCommonFilter', 'goodstype4small', { ...query, pid: dlName.id }),
  choosingResets: ['itemName'],
  clearingResets: ['itemName'],
})

export const cloudItem = lookup<'dlName' | 'lbName' | 'itemName'>({
  label: '品项名称',
  pair: 'itemName',
  title: '品项检索',
  find: (query, { dlName, lbName }) =>
    callApi('reportForm.getCommonFilter', 'allgoods', {
      ...query,
      bigClassId: dlName.id,
      smallClassId: lbName.id,
    }),
})
