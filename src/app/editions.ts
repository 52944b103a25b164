import type { AppSubject } from '@/core/state/store'

type Edition = Omit<AppSubject, 'appSubjectVersion'>

/** The editions built from this code, identified by the app package's id. */
export const appSubjectList: readonly Edition[] = [
  { appSubjectPackageName: 'com.kestrow.lumaEdi', appSubjectName: '云仓行', appSubjectNetAddress: '' },
  {
    appSubjectPackageName: 'com.kestrow.northmillEdi',
    appSubjectName: '北岸优家',
    appSubjectNetAddress: import.meta.env.VITE_NORTHMILL_ADDRESS ?? '',
  },
  { appSubjectPackageName: 'com.kestrow.lumaEdistore', appSubjectName: '云仓行', appSubjectNetAddress: '' },
]

export const $qyGetAppSubject = (packageName: string): Edition | undefined =>
  appSubjectList.find((edition) => edition.appSubjectPackageName === packageName)
