import { Button, Cell, Field, Icon, Popup } from 'vant'
import 'vant/es/button/style/index.mjs'
import 'vant/es/cell/style/index.mjs'
import 'vant/es/field/style/index.mjs'
import 'vant/es/popup/style/index.mjs'

/** What the sign-in screen draws with: the only part of the kit that loads before it stands. */
export const startTags = {
  'van-button': Button,
  'van-field': Field,
  'van-cell': Cell,
  'van-icon': Icon,
  'van-popup': Popup,
}
