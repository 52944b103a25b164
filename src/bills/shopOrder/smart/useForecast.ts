import { reactive, watch } from 'vue'
import { divide } from '@/core/pure/numbers'
import { deepCopy } from '@/core/pure/records'
import { runOnEntry } from '@/core/router'
import type { Named } from '@/bill-common/family'
import { pickDate } from '@/ui/popups/choices'
import { lookUp } from '@/ui/popups/lookUp'
import { openPopup, whileOnTop } from '@/ui/popups/popups'
import { refuse } from '@/bill-common/refuse'
import { round } from '@/bill-common/round'
import { runAction, showConfirm } from '@/ui/messages'
import type { Header } from '../record'
import { newDays } from './days'
import EstimateDayPop from './EstimateDayPop.vue'
import EstimateEditPop from './EstimateEditPop.vue'
import EstimateHisPop from './EstimateHisPop.vue'
import {
  missingSetting,
  newSettings,
  newTurnover,
  noCalculation,
  noDays,
  noHistory,
  settingsOf,
  type SmartPlan,
} from './forecast'
import {
  findDishEstimates,
  findForecastHouses,
  findGoodsEstimates,
  findHistory,
  findOtherShops,
  findReference,
  findSmartPlans,
  forecastOf,
  generationOf,
  type Generation,
} from './requests'

/** The settings, results and actions of a forecast for an order. */
export function useForecast(order: Header) {
  const shopId = order.shopDTO?.id
  const settings = reactive(newSettings(order))
  const turnover = reactive(newTurnover())

  const voidCalculation = () => Object.assign(turnover, noCalculation)
  const voidHistory = () => Object.assign(turnover, noHistory)
  watch(settings, voidCalculation)

  const takePlan = (plan: SmartPlan) => Object.assign(settings, settingsOf(plan))

  /** Presets the first plan and the first warehouse. Calls `begun` after each. */
  function begin(begun: () => void): void {
    runOnEntry(async () => {
      const [plan] = await findSmartPlans(null, shopId)
      if (plan) takePlan(plan)
      begun()
    })
    runOnEntry(async () => {
      const [house] = await findForecastHouses(null, shopId)
      if (house) settings.house = house
      begun()
    })
  }

  async function pickHouse(): Promise<void> {
    const find = (keyword: string | null) => findForecastHouses(keyword, shopId)
    const house = await lookUp<Named>({ title: '仓库检索', find })
    if (house.id === settings.house.id) return
    await giveUpDays('更换仓库，将会清空日额预估数据，是否确认修改?')
    Object.assign(settings, newSettings(order), { house })
    Object.assign(turnover, newTurnover())
  }

  async function pickPlan(): Promise<void> {
    const find = (keyword: string | null) => findSmartPlans(keyword, shopId, settings.house)
    const plan = await lookUp<SmartPlan>({ title: '智能订货方案检索', find })
    if (plan.id === settings.plan.id) return
    await giveUpDays('更换智能订货方案，将会清空日额预估数据，是否确认修改?')
    takePlan(plan)
  }

  const hasDays = () => turnover.estimateDayList.length > 0

  /** Asks before daily turnovers that the user has typed are lost. */
  async function giveUpDays(message: string): Promise<void> {
    if (hasDays()) await showConfirm({ message })
    Object.assign(turnover, noDays)
  }

  async function changeDate(): Promise<void> {
    await giveUpDays('修改日期，将会清空日额预估数据，是否确认修改')
    voidCalculation()
    voidHistory()
    settings.checkDate = (await pickDate({ start: settings.checkDate })).getTime()
  }

  async function changeArrival(): Promise<void> {
    settings.arriveDate = (await pickDate({ start: settings.arriveDate })).getTime()
  }

  async function changeAvailable(days: number): Promise<void> {
    await giveUpDays('修改预计可用，将会清空日额预估数据，是否确认修改?')
    settings.forecastAvailable = days
  }

  function changeShop(otherShop: Named): void {
    Object.assign(turnover, noCalculation, noHistory, { otherShop })
  }

  function turnOtherShop(): void {
    turnover.checkOtherShop = !turnover.checkOtherShop
    changeShop({})
  }

  async function pickOtherShop(): Promise<void> {
    if (!turnover.checkOtherShop) return
    const find = (keyword: string | null) => findOtherShops(keyword, shopId)
    const shop = await lookUp<Named>({ title: '请选择门店', find })
    if (shop.id !== turnover.otherShop.id) changeShop(shop)
  }

  function check(): void {
    const reason = missingSetting(settings, turnover)
    if (reason) refuse(reason)
  }

  const askedShop = () => (turnover.checkOtherShop ? (turnover.otherShop.id ?? '') : shopId)

  async function readHistory(): Promise<void> {
    const hisData = await findHistory(askedShop(), settings)
    const sum = hisData.reduce((total, { money }) => total + Number(money), 0)
    Object.assign(turnover, {
      hisData,
      hisMoneyTotal: round(sum),
      hisMoneyAvg: round(divide(sum, hisData.length)),
    })
  }

  async function readTurnover(): Promise<void> {
    const [reference] = await Promise.all([findReference(askedShop(), settings), readHistory()])
    Object.assign(turnover, { reference, estimate: reference, isCalculated: true })
  }

  async function calculate(): Promise<void> {
    check()
    await giveUpDays('计算参考营业额，将会清空日额预估数据，是否确认修改?')
    await readTurnover()
  }

  async function editDays(): Promise<void> {
    check()
    const reading = runAction(readTurnover)
    const { checkDate, forecastAvailable } = settings
    const days = hasDays() ? deepCopy(turnover.estimateDayList) : newDays(checkDate, forecastAvailable)
    const { days: estimateDayList, total, average } = await openPopup(EstimateDayPop, { days })
    await reading
    Object.assign(turnover, {
      estimateDayList,
      dayMoneyTotal: total,
      dayMoneyAvg: average,
      estimate: Math.floor(total),
      isFixed: true,
      isCalculated: true,
    })
  }

  async function showHistory(): Promise<void> {
    await whileOnTop(readHistory())
    const { checkDate, referenceCycle } = settings
    await openPopup(EstimateHisPop, { checkDate, referenceCycle, hisDayList: turnover.hisData })
  }

  /** Lets the user correct the forecast for dishes and raw materials, and orders by it. */
  async function goOn(generate: (generation: Generation) => Promise<void>): Promise<void> {
    if (!turnover.isCalculated) refuse('请点击计算“参考营业额”！')
    check()
    const forecast = forecastOf(order, settings, turnover)
    const [foods, goods] = await whileOnTop(
      Promise.all([findDishEstimates(forecast), findGoodsEstimates(forecast)]),
    )
    await openPopup(EstimateEditPop, {
      ...{ foods, goods, recMoney: forecast.recMoney },
      generate: (chosen) => generate(generationOf(forecast, settings, turnover, chosen)),
    })
  }

  return {
    ...{ settings, turnover, begin, hasDays, voidHistory },
    ...{ pickHouse, pickPlan, changeDate, changeArrival, changeAvailable },
    ...{ turnOtherShop, pickOtherShop, calculate, editDays, showHistory, goOn },
  }
}
