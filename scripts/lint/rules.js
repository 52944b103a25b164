import { textBesideElements } from './textBesideElements.js'

export default { rules: { 'text-beside-elements': textBesideElements } }
