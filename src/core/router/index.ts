export { qyHistoryBack } from './historyBack'
export { openList, takeListPreset } from './openList'
export {
  currentScreen,
  isFromNotification,
  isWayOut,
  onNotifiedAgain,
  onReturn,
  onScreenLeft,
  openFromNotification,
  router,
  screensKey,
  signedIn,
  untilIdle,
  updateQuery,
  waitingScreen,
} from './router'
export { runOnEntry } from './runOnEntry'
export { useLeaveGuard } from './useLeaveGuard'
export { usePopupHistory } from './usePopupHistory'
