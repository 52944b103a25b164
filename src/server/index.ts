export { $qyBaseApi, $qyGetBaseUrl, userUrl } from './address'
export { $qyApi, type ApiName } from './api'
export { $qyHttp, type RequestOptions } from './http'
