// The phone's shell, as far as the player needs it before the first screen.
window.shake = { startWatch() {} }
window.cordova = { plugins: { permissions: {}, magnetometer: { watchReadings() {} } } }
navigator.accelerometer = { watchAcceleration() {} }

document.addEventListener('DOMContentLoaded', () => {
  setTimeout(() => document.dispatchEvent(new Event('deviceready')))
})
