import { vi } from 'vitest'
import { practice } from './practicePhone'

const { default: axios } = await vi.importActual<typeof import('axios')>('axios')

/** Sends all requests to the practice server: `vi.mock('axios', () => import('./practiceAxios'))`. */
export default {
  ...axios,
  create: (config: object) =>
    axios.create({ ...config, adapter: (request) => practice.answer(request) as never }),
}
