// Runs the tests of a file inside the stand-in for the phone's shell: import it first.
import '../../stand-ins/shell/shell.ts'

export const { toviShell } = window

// The shell adds its plugins now.
document.dispatchEvent(new Event('deviceready'))
