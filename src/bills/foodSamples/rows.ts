import PhotoStrip from '@/bill-common/photos/PhotoStrip.vue'
import type { Photo } from '@/bill-common/photos/photos'
import { openPopup } from '@/ui/popups/popups'
import { refuse } from '@/bill-common/refuse'
import { dateRow, lookupRow, show, timeText, type Row } from '@/ui/rows/rows'
import DishPage from './DishPage.vue'
import { findChefs, findMeals, findShops } from './lookups'
import { foodSamples } from './family'
import { photoOf, removePhoto, type Header } from './record'

const lacksShop = ({ shopDTO }: Header) => !shopDTO?.id && '请选择机构!'

/** The rows that the kitchen fills in. */
const filledRows: Row<Header>[] = [
  dateRow({ label: '菜谱日期', field: 'foodDate' }),
  lookupRow({
    label: '餐别',
    field: 'goodsMealsDTO',
    title: '餐别检索',
    find: (keyword, _sample, paging) => findMeals(keyword, paging),
  }),
  {
    ...show<Header>('菜品名称', ({ foodsDTO }) => foodsDTO?.name),
    async tap(sample) {
      const reason = lacksShop(sample)
      if (reason) refuse(reason, 'fail')
      sample.foodsDTO = await openPopup(DishPage, { shopId: sample.shopDTO?.id })
    },
  },
  lookupRow({
    label: '厨师',
    field: 'cookDTO',
    title: '厨师检索',
    refusal: lacksShop,
    find: (keyword, { shopDTO }, paging) => findChefs(keyword, paging, shopDTO?.id),
  }),
  { kind: 'number', label: '留样重量(克)', field: 'amount' },
]

/** A sample has one photo, which is sent with it. */
const photoRows: Row<Header>[] = [
  show('留样图片', () => ''),
  {
    kind: 'own',
    label: 'photo',
    component: PhotoStrip,
    bind: (sample) => ({
      max: 1,
      photos: photoOf(sample) ? [{ imagUrl: photoOf(sample) }] : [],
      'onUpdate:photos': (photos: Photo[]) => {
        // A slow camera that was opened twice returns two photos: the later one counts.
        const photo = photos.at(-1)
        if (photo) sample.base64Str = photo.imagUrl
        else removePhoto(sample)
      },
    }),
  },
]

export const newSampleRows: Row<Header>[] = [
  lookupRow({
    label: '机构名称',
    field: 'shopDTO',
    title: '机构检索',
    find: (keyword, _sample, paging) => findShops(keyword, paging),
  }),
  ...filledRows,
  ...photoRows,
]

export const sampleRows: Row<Header>[] = [
  show('留样编号', ({ sysBillCode }) => sysBillCode),
  show('机构名称', ({ shopDTO }) => shopDTO?.name),
  ...[
    ...filledRows,
    show<Header>('留样员', ({ samplerDTO }) => samplerDTO?.name),
    show<Header>('留样时间', ({ samplDate }) => timeText(samplDate)),
    ...photoRows,
  ].map((row) => ({ ...row, disabled: (sample: Header) => !foodSamples.isEditable(sample) })),
]
