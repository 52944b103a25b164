/** Every path of a request begins with this. */
export const $qyBaseApi = { url: '/mbapi' }
