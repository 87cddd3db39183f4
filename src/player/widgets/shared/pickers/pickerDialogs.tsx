// The dialogs in which a date or a time is chosen, with the library that draws calendar and clock.
import { createTheme, ThemeProvider } from '@mui/material/styles'
import { AdapterDayjs } from '@mui/x-date-pickers/AdapterDayjs'
import { DateCalendar } from '@mui/x-date-pickers/DateCalendar'
import { zhCN } from '@mui/x-date-pickers/locales'
import { LocalizationProvider } from '@mui/x-date-pickers/LocalizationProvider'
import { TimeClock } from '@mui/x-date-pickers/TimeClock'
import dayjs, { type Dayjs } from 'dayjs'
import 'dayjs/locale/zh-cn'
import { useEffect, useLayoutEffect, useRef, useState, type ReactNode } from 'react'
import { createPortal } from 'react-dom'

import { isAndroidUserAgent, isQQBrowser } from '#base/platform.ts'

import type { PickerDialogProps } from './pickerModel.ts'

import './pickerDialogs.css'

export const pickerDialogs = { date: DateDialog, time: TimeDialog }

function DateDialog({ timeStamp, ...rest }: PickerDialogProps) {
  const [date, setDate] = useState(() => momentOf(timeStamp))
  const [view, setView] = useState<'year' | 'day'>('day')
  return (
    <PickerDialog
      {...rest}
      chosen={date}
      title={
        <>
          <Choice
            className="picker-dialog-year"
            isChosen={view === 'year'}
            onClick={() => setView('year')}
          >
            {date.format('YYYY年')}
          </Choice>
          <Choice isChosen={view === 'day'} onClick={() => setView('day')}>
            {date.format('M月D日 ddd')}
          </Choice>
        </>
      }
    >
      <DateCalendar
        value={date}
        onChange={(value: Dayjs | null) => value && setDate(value)}
        views={['year', 'day']}
        view={view}
        onViewChange={(next) => setView(next === 'year' ? 'year' : 'day')}
        dayOfWeekFormatter={(day: Dayjs) => day.format('dd')}
        slotProps={{ calendarHeader: { format: 'YYYY年M月' } }}
      />
    </PickerDialog>
  )
}

function TimeDialog({ timeStamp, ...rest }: PickerDialogProps) {
  const [time, setTime] = useState(() => momentOf(timeStamp))
  const [view, setView] = useState<'hours' | 'minutes'>('hours')
  useEffect(keepPageStill, [])
  return (
    <PickerDialog
      {...rest}
      chosen={time}
      headerClass="picker-dialog-clock"
      title={
        <>
          <Choice isChosen={view === 'hours'} onClick={() => setView('hours')}>
            {time.format('HH')}
          </Choice>
          :
          <Choice isChosen={view === 'minutes'} onClick={() => setView('minutes')}>
            {time.format('mm')}
          </Choice>
        </>
      }
    >
      <TimeClock
        ampm={false}
        value={time}
        onChange={(value: Dayjs | null) => value && setTime(value)}
        view={view}
        onViewChange={(next) => setView(next === 'hours' ? 'hours' : 'minutes')}
      />
    </PickerDialog>
  )
}

interface FrameProps extends Omit<PickerDialogProps, 'timeStamp'> {
  chosen: Dayjs
  title: ReactNode
  headerClass?: string
  children: ReactNode
}

function PickerDialog({ chosen, title, headerClass, children, onConfirm, onCancel }: FrameProps) {
  const dialog = useRef<HTMLDialogElement>(null)
  useLayoutEffect(() => dialog.current?.showModal(), [])
  return createPortal(
    <dialog
      ref={dialog}
      className="picker-dialog"
      onCancel={onCancel}
      // Only the darkened page around the card is the dialog itself.
      onClick={(event) => event.target === dialog.current && onCancel()}
    >
      <div className="picker-dialog-card">
        <header className={headerClass}>{title}</header>
        <ThemeProvider theme={theme}>
          <LocalizationProvider
            dateAdapter={AdapterDayjs}
            adapterLocale="zh-cn"
            localeText={zhCN.components.MuiLocalizationProvider.defaultProps.localeText}
          >
            {children}
          </LocalizationProvider>
        </ThemeProvider>
        {/* The library's own button says nothing when the value is confirmed unchanged. */}
        <footer>
          <button type="button" onClick={onCancel}>
            取消
          </button>
          <button type="button" onClick={() => onConfirm(chosen.valueOf())}>
            确定
          </button>
        </footer>
      </div>
    </dialog>,
    document.body,
  )
}

interface ChoiceProps {
  className?: string
  isChosen: boolean
  onClick: () => void
  children: ReactNode
}

const Choice = ({ isChosen, ...rest }: ChoiceProps) => (
  <button type="button" aria-pressed={isChosen} {...rest} />
)

const theme = createTheme({
  palette: { primary: { main: '#6e4ff4' } },
  typography: { fontFamily: 'inherit' },
})

/** An empty picker starts at a whole minute: nobody chooses seconds. */
const momentOf = (timeStamp = dayjs().startOf('minute').valueOf()) =>
  dayjs(timeStamp).locale('zh-cn')

/** This browser scrolls the page behind while a finger turns the clock's hand. */
function keepPageStill() {
  if (!isAndroidUserAgent() || !isQQBrowser()) return
  const hold = (event: TouchEvent) => event.preventDefault()
  document.body.addEventListener('touchmove', hold, { passive: false })
  return () => document.body.removeEventListener('touchmove', hold)
}
