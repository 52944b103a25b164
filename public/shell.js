// Stands in for the hybrid-app shell while the pages run in a browser; the shell puts its own
// script in this place when it packs them. Like the shell, it tells the page when it is ready.
window.addEventListener('load', () => document.dispatchEvent(new Event('deviceready')))
