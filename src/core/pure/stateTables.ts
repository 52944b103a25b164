/** State key → label. */
export const stateName = {
  all: '全部',
  unCheck: '待审核',
  returned: '被退回',
  checked: '已审核',
  unSubmit: '待提交',
  rechecked: '已复审',
  unRechecked: '未复审',
  cancelRechecked: '取消复审',
  unSorting: '待分拣',
  sorting: '分拣中',
  sorted: '已分拣',
  agreed: '已同意',
  noSend: '不能发单',
  notYetSend: '尚未发单',
  send: '已发单',
  delivered: '已发货',
  revoke: '已撤销',
  unWeight: '未称重',
  waitWeight: '待称重',
  weighting: '称重中',
  hasWeight: '已称重',
  finished: '已完成',
  deliverying: '发货中',
  received: '已收货确认',
  unDispatch: '未分派',
  dispatching: '分派中',
  hasDispatch: '已分派',
  unLock: '锁定可分派',
  locked: '已锁定',
}

/**
 * State key → code, for each state field of the cloud bills and for the user's organisation type. The code
 * null means no filter. `unRecheck` has no label on purpose: its label's key is `unRechecked`.
 */
export const stateTables = {
  loginerOrganType: { shop: '0', center: '1', area: '2', ent: '3' },
  stateCld: { all: '0', unCheck: '1', returned: '2', checked: '3', unSubmit: '4' },
  reState: { all: null, unRecheck: '0', rechecked: '1' },
  stateAndRecheckCld: {
    all: '0',
    unCheck: '1',
    returned: '2',
    checked: '3',
    unSubmit: '4',
    unRecheck: '5',
    rechecked: '6',
  },
  stateAndRecheckSingleCld: {
    all: '0',
    unCheck: '1',
    returned: '2',
    checked: '3',
    unSubmit: '4',
    rechecked: '5',
    cancelRechecked: '6',
  },
  sortingState: { unSorting: '0', sorting: '1', sorted: '2' },
  sendStateCld: {
    noSend: '1',
    notYetSend: '2',
    send: '3',
    agreed: '4',
    returned: '5',
    delivered: '6',
    revoke: '7',
  },
  weightStateCld: { all: null, unWeight: '0', waitWeight: '1', weighting: '2', hasWeight: '3' },
  assignStateCld: { all: null, unDispatch: '0', dispatching: '1', hasDispatch: '2' },
  lockStateCld: { unLock: '0', locked: '1' },
} satisfies Record<string, Record<string, string | null>>

export type StateTable = keyof typeof stateTables
export type StateKey<Table extends StateTable> = keyof (typeof stateTables)[Table]

export interface StateChoice {
  /** The code that the list request sends; null means no filter. */
  id: string | null
  name: string
  /** The colour class of the state's tag. */
  type?: 'danger' | 'primary' | 'success'
  /**
   * The states of the audit and of the second check that the list request sends, for lists where one filter covers both.
   */
  state?: string
  rescheck?: string | null
}

export interface StateFilter {
  name: string
  actions: StateChoice[]
}

const choice = (
  id: string | null,
  key: keyof typeof stateName,
  type?: StateChoice['type'],
  more?: Pick<StateChoice, 'state' | 'rescheck'>,
): StateChoice => ({ id, name: stateName[key], ...(type && { type }), ...more })

/** The choices in the filter tabs of the list screens, and the colours of the state tags. */
export const stateFilters = {
  checkState: {
    name: '审核状态',
    actions: [choice(null, 'all'), choice('0', 'unSubmit', 'danger'), choice('1', 'checked', 'success')],
  },
  recheckState: {
    name: '复审状态',
    actions: [
      choice(null, 'all'),
      choice('0', 'unRechecked', 'success'),
      choice('1', 'rechecked', 'success'),
    ],
  },
  checkStateCld: {
    name: '审核状态',
    actions: [
      choice('0', 'all'),
      choice('4', 'unSubmit', 'danger'),
      choice('1', 'unCheck', 'primary'),
      choice('2', 'returned', 'danger'),
      choice('3', 'checked', 'success'),
    ],
  },
  checkAndRecheckStateCld: {
    name: '审核状态',
    actions: [
      choice('0', 'all', undefined, { state: '0', rescheck: null }),
      choice('4', 'unSubmit', 'danger', { state: '4', rescheck: null }),
      choice('1', 'unCheck', 'primary', { state: '1', rescheck: null }),
      choice('2', 'returned', 'danger', { state: '2', rescheck: null }),
      choice('3', 'checked', 'success', { state: '3', rescheck: null }),
      choice('5', 'unRechecked', 'success', { state: '0', rescheck: '0' }),
      choice('6', 'rechecked', 'success', { state: '0', rescheck: '1' }),
    ],
  },
  checkAndRecheckStateSingle: {
    name: '审核状态',
    actions: [
      choice('0', 'all'),
      choice('1', 'unCheck', 'primary'),
      choice('2', 'returned', 'danger'),
      choice('3', 'checked', 'success'),
      choice('4', 'unSubmit', 'danger'),
      choice('5', 'rechecked', 'success'),
      choice('6', 'cancelRechecked', 'success'),
    ],
  },
  sortingStateCld: {
    name: '分拣状态',
    actions: [
      choice(null, 'all'),
      choice('0', 'unSorting', 'danger'),
      choice('1', 'sorting', 'primary'),
      choice('2', 'sorted', 'success'),
    ],
  },
  ediSendStateCld: {
    name: 'EDI状态',
    actions: [
      choice('0', 'all'),
      choice('1', 'noSend', 'danger'),
      choice('2', 'notYetSend', 'danger'),
      choice('3', 'send', 'success'),
      choice('4', 'agreed', 'success'),
      choice('5', 'returned', 'danger'),
      choice('6', 'delivered', 'success'),
      choice('7', 'revoke', 'danger'),
      choice('103', 'finished', 'success'),
      choice('110', 'deliverying', 'success'),
      choice('111', 'received', 'success'),
    ],
  },
  weightStateCld: {
    name: '称重状态',
    actions: [
      choice(null, 'all'),
      choice('0', 'unWeight', 'danger'),
      choice('1', 'waitWeight', 'danger'),
      choice('2', 'weighting', 'danger'),
      choice('3', 'hasWeight', 'success'),
    ],
  },
  assignStateCld: {
    name: '分派状态',
    actions: [
      choice(null, 'all'),
      choice('0', 'unDispatch', 'danger'),
      choice('1', 'dispatching', 'primary'),
      choice('2', 'hasDispatch', 'success'),
    ],
  },
  lockStateCld: {
    name: '锁定状态',
    actions: [choice('0', 'unLock', 'danger'), choice('1', 'locked', 'success')],
  },
} satisfies Record<string, StateFilter>

export type StateFilterName = keyof typeof stateFilters

export interface CommonType {
  /** The option's name in code. */
  type: string
  /** The value that the server stores. */
  id: number | null
  name: string
  rule?: (...values: unknown[]) => boolean
}

export const commonTypes = {
  /** How a stocktake treats goods that were not counted. */
  notCheckType: [
    { type: 'same', id: 1, name: '实盘不变' },
    { type: 'zero', id: 2, name: '实盘结零' },
  ],
  /** Whether stock is counted by batch or with the batches merged. */
  checkWay: [
    { type: 'split', id: 0, name: '分批' },
    { type: 'blending', id: 1, name: '合批' },
  ],
  costType: [
    { type: 'all', id: null, name: '全部' },
    { type: 'cost', id: 0, name: '成本' },
    { type: 'zero', id: 1, name: '费用' },
  ],
} satisfies Record<string, CommonType[]>

export type CommonTypeName = keyof typeof commonTypes
