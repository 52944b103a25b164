/*
 * Serves partners, buyers and roles as searchable lists.
 */
import { customers, suppliers } from '../data/partners'
import { buyers, roles } from '../data/people'
import { list } from '../lookup'
import type { Route } from '../route'

const user = '/accounts/:account/users/:user'

/**
 * Both `customer` routes return the same records; `server` selects the key under which that
 * server's clients get them.
 */
export const routes: Route[] = [
  list(`${user}/suppliers`, 'suppliers', suppliers),
  list(`${user}/customer`, 'customerDataVO', customers, { server: 'cld' }),
  list(`${user}/customer`, 'employeeDTOData', customers, { server: 'j4' }),
  list(`${user}/subcustomer`, 'customerDataVO', customers),
  list(`${user}/employee`, 'employeeDTOData', buyers),
  list(`${user}/role`, 'roles', roles),
]
