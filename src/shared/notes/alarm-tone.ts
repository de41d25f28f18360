// The sound of an alarm: bursts of beeps that grow from audible to loud.

/** Lengths are in seconds. */
export const ALARM_TONE = {
  wave: 'square',
  /** The beeps of a burst take them in turn. */
  pitches: [2000, 2500],
  beeps: 4,
  beep: 0.14,
  gap: 0.08,
  rest: 0.5,
  level: 1,
  startGain: 0.35,
  fullGain: 1,
  ramp: 10,
  /** While the user dictates, so that "stop" can be heard. */
  ducked: 0.12,
} as const;

/** From the start of one burst to the next. */
export const ALARM_CYCLE_S = ALARM_TONE.beeps * (ALARM_TONE.beep + ALARM_TONE.gap) + ALARM_TONE.rest;
