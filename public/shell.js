// Stands in for the hybrid-app shell while the pages run in a browser; the shell puts its own script in
// this place when it packs them. That one first hands the device's facilities to the page, in the form of
// src/device/shell/types.ts: Object.assign(window.deviceShell, { barcodeScanner, bluetooth, … })
window.addEventListener('load', () => document.dispatchEvent(new Event('deviceready')))
