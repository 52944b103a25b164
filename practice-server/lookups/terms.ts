/*
 * Serves the choice lists for bill forms, along with an approval check and the start of the
 * accounting period. Most lists are constants, but saved order plans and meal lists are worked out
 * per request from the path.
 */
import { midnight } from '../clock'
import { named } from '../data/records'
import {
  approvalBusinessTypeId,
  businessTypes,
  distributionClasses,
  mealLists,
  orderPlans,
  refuseReasons,
  sources,
} from '../data/terms'
import { list } from '../lookup'
import { plansOf } from '../orderPlans'
import { Refusal, type Call, type Route } from '../route'

const user = '/accounts/:account/users/:user'

/** Succeeds if the bill needs an approval. */
function checkUseApproval({ fields }: Call) {
  // The client learns the result from success or refusal alone: "b3" gets an empty answer, while
  // "b1" or a missing type is refused.
  if (fields.storeBillTypeId !== approvalBusinessTypeId) throw new Refusal('该单据未启用审批流')
  return {}
}

/**
 * `textField` is set where the search text arrives in a fixed field, whatever the verb.
 */
export const routes: Route[] = [
  list(`${user}/businessTypes`, 'businessTypes', businessTypes),
  list(`${user}/sources`, 'baseDataVO', sources),
  list(`${user}/refuseReason/getList`, 'houseType', refuseReasons),
  list(`${user}/distributionClass`, 'distributionClass', distributionClasses),
  list(`${user}/orderGoodPlans`, 'orderGoodsPlans', orderPlans, { textField: 'keyWord' }),
  list(`${user}/orderGoodPlans`, 'orderGoodsPlans', orderPlans, { m: 'getOrderPlanList' }),
  list(`${user}/oftenOrderGoodPlans`, 'orderGoodsPlans', plansOf, { textField: 'keyWord' }),
  list(
    '/accounts/:account/stockApplies/type/:type',
    'goods',
    ({ params }) => (mealLists[params.type ?? ''] ?? []).map((name) => named(name, name)),
    { textField: 'keyword' },
  ),
  {
    path: '/accounts/:account/stockinbills/users/:user',
    verb: 'GET',
    m: 'checkUseApprovalByBill',
    answer: checkUseApproval,
  },
  {
    path: `${user}/nextaccountperiod`,
    // Calculated for each request, so the date isn't fixed when the module loads.
    answer: () => ({ shopAccountPeriods: [{ beginDate: midnight() }] }),
  },
]
