import { connect } from 'node:net'

/** Where player and editor look for the services by default. */
export const SERVICE_PORTS = { port: 8787, socketPort: 9090, coEditPort: 8098 }

/** Whether somebody on this machine answers there. */
export const isTaken = (port) =>
  new Promise((resolve) => {
    const socket = connect(port, '127.0.0.1', () => resolve(true))
    socket.on('error', () => resolve(false))
    socket.on('connect', () => socket.destroy())
  })
