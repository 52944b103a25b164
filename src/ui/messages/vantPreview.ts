import 'vant/es/image-preview/style/index.mjs'

export { ImagePreview } from 'vant'
