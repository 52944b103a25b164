import { store } from '@/core/state/store'
import { callApi } from '@/server'
import { fallBackTo } from '@/ui/messages'
import type { Named } from '../../family'
import type { Photo } from '../../photos/photos'
import PhotoStrip from '../../photos/PhotoStrip.vue'
import { lookUp, type LookupPaging } from '@/ui/popups/lookUp'
import { round } from '../../round'
import { show, type Row, type ShowRow } from '@/ui/rows/rows'

export type Meals = Partial<Record<'mealsType' | 'mealsLine' | 'mealsSecond', string>>

export interface MealLine {
  additional?: Meals | null
}

/** A line that may have been weighed at a scale station. */
export interface WeighedLine {
  netWeight?: number
  /** Tare. */
  skinWeight?: number
  grossWeight?: number
  weightUnit?: string
  isWeightSign?: boolean
  /** Pictures, or only their addresses. */
  images?: readonly (string | Photo)[] | null
}

const showsScaleData = () => Boolean(store.systemParams.sysShowDZCData)

/** The scale station's figures, on servers that show them. Some families round them with `roundMoney`. */
export const weightRowsWith = (rounded: typeof round): Row<Omit<WeighedLine, 'images'>>[] =>
  [
    show<WeighedLine>('净重量', ({ netWeight }) => rounded(netWeight)),
    show<WeighedLine>('皮重量', ({ skinWeight }) => rounded(skinWeight)),
    show<WeighedLine>('毛重量', ({ grossWeight }) => rounded(grossWeight)),
    show<WeighedLine>('称重单位', ({ weightUnit }) => weightUnit),
    show<WeighedLine>('称重状态', ({ isWeightSign }) => (isWeightSign ? '已称重' : '未称重')),
  ].map((row) => ({ ...row, shown: showsScaleData }))

export const weightRows = weightRowsWith(round)

/** The heading above the pictures. */
export const pictureHeading: Row<object> = { ...show('图片', () => ''), shown: showsScaleData }

/** The scale station's pictures, with their heading. */
export const scalePictureRows: Row<WeighedLine>[] = [
  pictureHeading,
  {
    kind: 'own',
    label: 'pictures',
    component: PhotoStrip,
    shown: showsScaleData,
    disabled: () => true,
    bind: ({ images }) => ({
      photos: (images ?? []).map((image) => (typeof image === 'string' ? { imagUrl: image } : image)),
    }),
  },
]

export const scaleRows: Row<WeighedLine>[] = [...weightRows, ...scalePictureRows]

/** Finds names of meals. A failed request counts as an empty list. */
const findMeals = (type: number) => (keyword: string | null, paging: LookupPaging) =>
  callApi<{ goods?: { name: string }[] }>('stockApplyOrder.getMealsList', type, {
    data: { type, ...paging, keyword },
  })
    .then(({ goods }) => goods ?? [])
    .catch(fallBackTo([]))

function mealRowsIn<Line extends object>(
  mealsOf: (line: Line) => Meals | null | undefined,
  take: (line: Line, meals: Meals) => unknown,
): Row<Line>[] {
  const mealRow = (label: string, type: number, field: keyof Meals): ShowRow<Line> => ({
    kind: 'show',
    label,
    shown: () => store.systemParams.customVersion === 'ED_FIR',
    text: (line) => mealsOf(line)?.[field],
    async tap(line) {
      const { name } = await lookUp({ title: label, find: findMeals(type) })
      take(line, { [field]: name })
    },
    clear: (line) => take(line, { [field]: '' }),
  })
  return [
    mealRow('用餐类型', 0, 'mealsType'),
    mealRow('餐线', 2, 'mealsLine'),
    mealRow('餐次', 1, 'mealsSecond'),
  ]
}

/** Rows for the meal that the goods are for. Only one edition shows them. */
export const mealRows = mealRowsIn<MealLine>(
  ({ additional }) => additional,
  (line, meals) => (line.additional = { ...line.additional, ...meals }),
)

/** The meal rows for lines that hold these fields themselves, without `additional`. */
export const ownMealRows = mealRowsIn<Meals>((line) => line, Object.assign)

/** Finds reasons why goods leave a warehouse or differ from the books. A failed request counts as an empty list. */
export const findReasons = (keyword: string | null, paging: LookupPaging): Promise<Named[]> =>
  callApi<{ houseType?: Named[] }>('j4common.getRefuseReasonList', { data: { keyword, ...paging } })
    .then(({ houseType }) => houseType ?? [])
    .catch(fallBackTo([]))

interface ReasonLine {
  additional?: { refuseReasonDTO?: Named } | null
}

/** The row for the reason why a line's goods leave the warehouse. */
export const reasonRow = (label: string, title: string): ShowRow<ReasonLine> => ({
  kind: 'show',
  label,
  text: ({ additional }) => additional?.refuseReasonDTO?.name,
  async tap(line) {
    const refuseReasonDTO = await lookUp<Named>({
      title,
      find: findReasons,
    })
    line.additional = { ...line.additional, refuseReasonDTO }
  },
})
