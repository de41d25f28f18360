// The words that turn live mode on and off.
import { anySpelling } from '../../../../shared/language/arabic.ts';
import { either } from '../../../../shared/text/phrases.ts';

const LIVE = either('live|realtime|real time|real-time');
const SWITCH_ON = either('start|turn on|switch on|go|enter');
const MODE = either('mode|action mode|voice mode');
const ARABIC_LIVE = '(?:ال)?(?:وضع|صوت) (?:ال)?مباشر';
const ARABIC_START = anySpelling(`(?:(?:شغل|تشغيل|ابدا|افتح) )?${ARABIC_LIVE}`);
const SWITCH_OFF = either(
  "stop|exit|end|quit|turn off|turn it off|that'?s all|that'?s it|i'?m done|done|enough",
  anySpelling(`خلاص|كفايه|كفي|توقف|بس كده|خلصت|انتهيت|(?:ا?وقف|ايقاف|اقفل)(?: ${ARABIC_LIVE})?`),
);

const REALTIME_START = new RegExp(
  String.raw`^(?:(?:${SWITCH_ON}\s+)?${LIVE}(?:\s+${MODE})?|${ARABIC_START})[.!]?$`,
  'i',
);
const STOP = new RegExp(
  String.raw`^(?:(?:ok|okay|alright)[,\s]+)?${SWITCH_OFF}(?:\s+${LIVE}(?:\s+mode)?)?[.!]?$`,
  'i',
);

export function isRealtimeStart(text: string): boolean {
  return REALTIME_START.test(text.trim());
}

export function isRealtimeStop(text: string): boolean {
  return STOP.test(text.trim());
}
