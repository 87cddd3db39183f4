/** How a call ended, as programs get to know it. */
export const PhoneCallEndState = {
  INCOMING_CALL_REFUSE_END: 1,
  INCOMING_CALL_CONNECT_END: 2,
  DIAL_OUT_CALL_END: 3,
} as const
