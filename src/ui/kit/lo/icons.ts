/** The app's own icons: SVG paths for a view box of 24 × 24, drawn as strokes. */
export const icons = {
  alipay: 'M4 5h16M12 2v7M5 9h13c-2 6-7 10-14 10 0-5 9-5 17-1',
  'weixin-pay': 'M21 11c0 5-4 8-9 8-1 0-3 0-4-1l-4 2 1-4c-5-6 1-13 8-13 5 0 8 4 8 8zM8 11l3 3 7-6',
  camera: 'M3 7h4l2-3h6l2 3h4v13H3zM12 17a4 4 0 1 0 0-8 4 4 0 0 0 0 8z',
  'item-edit': 'M4 20h16M5 16l1-4 9-9 3 3-9 9zM13 5l3 3',
  'item-info': 'M12 21a9 9 0 1 0 0-18 9 9 0 0 0 0 18zM12 11v6M12 7.5v.1',
  'item-weigh': 'M5 9h14l2 11H3zM6 9a6 4 0 0 1 12 0M12 16l3-4M8 4h8',
  dish: 'M3 11h18c0 4-2 6-5 8H8c-3-2-5-4-5-8zM8 8c-1-2 1-2 0-4M12 8c-1-2 1-2 0-4M16 8c-1-2 1-2 0-4',
  menu: 'M12 7c-2-2-5-3-9-2v13c4-1 7 0 9 2 2-2 5-3 9-2V5c-4-1-7 0-9 2zM12 7v13',
  microphone: 'M12 15a3 3 0 0 0 3-3V6a3 3 0 0 0-6 0v6a3 3 0 0 0 3 3zM6 11v1a6 6 0 0 0 12 0v-1M12 18v3M9 21h6',
  'new-version': 'M12 16V7M8 11l4-4 4 4M12 21a9 9 0 1 0 0-18 9 9 0 0 0 0 18z',
  'wifi-disabled': 'M3 9c5-5 13-5 18 0M6 13c3-3 9-3 12 0M10 17c1-1 3-1 4 0M4 4l16 16',
  'report-column-filter': 'M4 4h16v16H4zM9 4v16M15 4v16',
  'report-search-filter': 'M3 5h18l-7 8v6l-4 2v-8z',
  'report-frozen-column': 'M4 4h16v16H4zM10 4v16',
  'report-frozen-column-active': 'M4 4h16v16H4zM10 4v16M4 8l4-4M4 12l6-6M4 16l6-6M4 20l6-6M8 20l2-2',
} as const

/**
 * Follows the keys of `icons`: a new drawing extends the type at once, and removing or renaming
 * one makes typed code that still uses the old name fail to compile. Names of Vant icons aren't
 * part of it, so a value of `actionIcons` fits this type only if it is drawn above, as 'dish' is
 * and 'add-o' isn't.
 */
export type IconType = keyof typeof icons

/** The icon of each action, the same on every screen: one of `icons` above, or the name of a Vant icon. */
export const actionIcons = {
  accept: 'todo-list-o',
  addGoods: 'add-o',
  chooseBoms: 'cluster-o',
  chooseDishes: 'dish',
  close: 'cross',
  confirm: 'success',
  countStock: 'bar-chart-o',
  edit: 'item-edit',
  explainForecast: 'info-o',
  filter: 'filter-o',
  forecast: 'chart-trending-o',
  import: 'down',
  refresh: 'replay',
  remove: 'delete-o',
  scanByCamera: 'photograph',
  scanByHandheld: 'scan',
  search: 'search',
  speak: 'microphone',
  takePhoto: 'photograph',
  tickAll: 'passed',
  tickMany: 'records-o',
  untickAll: 'checked',
  untickMany: 'records',
  view: 'item-info',
  viewBoms: 'orders-o',
  viewDishes: 'menu',
} as const

/**
 * Names what a button does, not how it looks: `scanByCamera` and `takePhoto` are separate actions
 * that share 'photograph'. Changing a value above changes the icon wherever the action is looked
 * up. The type covers the action's name only; the compiler doesn't check that its value is an
 * existing icon.
 */
export type ActionIcon = keyof typeof actionIcons
