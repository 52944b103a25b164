export { qyHistoryBack } from './historyBack'
export { openList, takeListPreset } from './openList'
export {
  callTo,
  currentScreen,
  isCalled,
  isWayOut,
  onRecall,
  onReturn,
  onScreenLeft,
  readdress,
  router,
  screensKey,
  signedIn,
  waitingScreen,
} from './router'
export { runOnEntry } from './runOnEntry'
export { useLeaveGuard } from './useLeaveGuard'
export { usePopupHistory } from './usePopupHistory'
