import { Button, Cell, Field, Icon, Popup } from 'vant'
import 'vant/es/button/style/index.mjs'
import 'vant/es/cell/style/index.mjs'
import 'vant/es/field/style/index.mjs'
import 'vant/es/popup/style/index.mjs'

/** The components of the sign-in screen. The rest of the kit loads after it is shown. */
export const startTags = {
  'van-button': Button,
  'van-field': Field,
  'van-cell': Cell,
  'van-icon': Icon,
  'van-popup': Popup,
}
