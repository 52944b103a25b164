export { $qyBaseApi, $qyGetBaseUrl, getServerOrigin, userUrl } from './address'
export { $qyApi, type ApiCall, type ApiName, type Overrides } from './api'
export { $qyHttp, type ApiAnswer, type RequestOptions } from './http'
