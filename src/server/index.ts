export { $qyBaseApi, $qyGetBaseUrl, getServerOrigin, userUrl } from './address'
export { $qyApi, type ApiName, type Overrides } from './api'
export type { ApiCall } from './apiCall'
export { $qyHttp, type ApiAnswer, type RequestOptions } from './http'
