'use strict'

// Asks for every module that there is, and shows what each one does.
const hashes = require('crypto-js')

exports.types = {
  type: 'ALL_MODULES',
  isInvisibleWidget: false,
  properties: [],
  methods: [],
  events: [],
}

exports.widget = class extends VisibleWidget {
  constructor({ serverAddress, socketAddress, ...props }) {
    super(props)
    Object.assign(this, { serverAddress, socketAddress })
  }

  async tryAll() {
    const box = document.getElementById('box')
    const picture = await require('html2canvas')(box)
    const Vika = require('vika')
    const answers = {
      hashes: hashes.name,
      lodash: require('lodash').sum([1, 2]),
      color: require('color')('red').hex(),
      qrcode: (await require('qrcode').toDataURL('a')).slice(0, 14),
      html2canvas: picture.width,
      vika: typeof new Vika({ token: 'a' }).datasheet,
      utils: require('utils').isNative(),
      http: typeof require('http').get,
      pedometer: typeof require('pedometer').default.reset,
      brightness: await require('brightness').getBrightness(),
      stepper: typeof require('stepper').requestPermission,
      isUnknownNew: require('unknown') !== require('unknown'),
      websocket: await this.talk(),
    }
    await this.logIn()
    box.textContent = JSON.stringify(answers)
  }

  async talk() {
    const { wsConnect, wsSend, wsClose } = require('websocket')
    const url = this.socketAddress
    const heard = []
    await new Promise((done) => {
      const hear = ({ webSocketId, message, callbackMethod, code }) => {
        heard.push(message || `${callbackMethod} ${code}`)
        if (message) wsSend(webSocketId, 'bye')
        else done()
      }
      wsConnect({ url }, hear, ({ webSocketId }) => wsSend(webSocketId, 'hello'), done)
    })
    await new Promise((done) => {
      // The browser refuses pages this code.
      const close = ({ webSocketId }) => done(wsClose(webSocketId, 1001))
      wsConnect({ url }, () => {}, close, done)
    })
    await new Promise((done) => {
      const fail = ({ callbackMethod, code }) => done(heard.push(`${callbackMethod} ${code}`))
      wsConnect({ url: 'no address' }, done, done, fail)
    })
    return heard
  }

  async logIn() {
    const axios = require('axios')
    await axios.post(`${this.serverAddress}/login`, 'secret').catch(() => {})
    await axios.post('/login', 'secret', { baseURL: this.serverAddress }).catch(() => {})
    await axios.post(`${this.serverAddress}/else`, 'harmless').catch(() => {})
  }

  render() {
    const { Button } = require('antd-mobile')
    return (
      <div>
        <Button onClick={() => this.tryAll()}>试一试</Button>
        <div id="box" style={{ width: 50 }} />
      </div>
    )
  }
}
