export { $qyBaseApi, $qyGetBaseUrl, shopUrl, userUrl } from './address'
export { $qyApi, type ApiName } from './api'
export { $qyHttp, type RequestOptions } from './http'
