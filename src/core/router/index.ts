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
  readdress,
  router,
  screensKey,
  signedIn,
  waitingScreen,
} from './router'
export { runOnEntry } from './runOnEntry'
export { useLeaveGuard } from './useLeaveGuard'
export { usePopupHistory } from './usePopupHistory'
