// The sound of an alarm: bursts of beeps that grow from audible to loud. Lengths are in seconds.

export const ALARM_WAVE = 'square';
/** In hertz. The beeps of a burst take them in turn. */
export const ALARM_PITCHES = [2000, 2500] as const;
export const ALARM_BEEPS = 4;
export const ALARM_BEEP_S = 0.14;
export const ALARM_BEEP_GAP_S = 0.08;
const ALARM_REST_S = 0.5;
/** From the start of one burst to the next. */
export const ALARM_CYCLE_S = ALARM_BEEPS * (ALARM_BEEP_S + ALARM_BEEP_GAP_S) + ALARM_REST_S;
export const ALARM_BEEP_LEVEL = 1;

export const ALARM_START_GAIN = 0.35;
export const ALARM_FULL_GAIN = 1;
export const ALARM_RAMP_S = 10;
/** While the user dictates, so that "stop" can be heard. */
export const ALARM_DUCKED = 0.12;
