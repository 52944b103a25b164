// Replaces the hybrid-app shell while the pages run in a browser. When the shell packs the pages, it puts its
// own script here, which first passes the device's facilities to the page (see src/device/shell/types.ts):
// Object.assign(window.deviceShell, { barcodeScanner, bluetooth, … })
window.addEventListener('load', () => document.dispatchEvent(new Event('deviceready')))
