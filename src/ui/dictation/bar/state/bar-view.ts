// From the recorder's state to what the bar shows: its view, its words and its width.
import { secondsClock as barClock } from '../../../../shared/basics/time.ts';
import type { Translate } from '../../../kit/language/phrase.ts';
import { PURPOSE_TEXTS } from './purpose-texts.ts';
import { isRecording, type RecorderSnapshot, type RecorderState } from './recorder-state.ts';

export type BarView = 'idle' | 'listening' | 'working' | 'done' | 'error';

export const BAR_WIDTHS: Record<BarView, number> = {
  idle: 58,
  listening: 264,
  working: 296,
  done: 290,
  error: 340,
};
const PIN_WIDTH = 34;
const INCOGNITO_WIDTH = 38;
const LANGUAGE_BUTTON_WIDTH = 34;
/** The window's canvas, less room for the shadow. */
const WIDEST = 412;
/** Longer messages do not fit their view's usual width. */
const LONGEST_FITTING: Record<BarView, number> = {
  idle: Infinity,
  listening: 0,
  working: 24,
  done: 14,
  error: 72,
};

export function barViewState(state: RecorderState): BarView {
  if (isRecording(state)) return 'listening';
  return state === 'processing' ? 'working' : state;
}

const textsOf = ({ purpose }: RecorderSnapshot) => (purpose ? PURPOSE_TEXTS[purpose] : undefined);

/** What stands for the kind of dictation, and ends it. */
export function chipText(snapshot: RecorderSnapshot, t: Translate): string {
  return t(textsOf(snapshot)?.chip ?? '');
}

export function finishLabel(snapshot: RecorderSnapshot, t: Translate): string {
  return t((textsOf(snapshot) ?? PURPOSE_TEXTS.type).finish);
}

/** What else there is to say while the status line tells the time, or of the work. */
export function asideText({ state, message, purpose }: RecorderSnapshot): string {
  return isRecording(state) || (state === 'processing' && purpose) ? message : '';
}

export function statusText(snapshot: RecorderSnapshot, t: Translate): string {
  const { state, elapsed, message, words } = snapshot;
  const texts = textsOf(snapshot);
  switch (barViewState(state)) {
    case 'listening':
      return barClock(elapsed);
    case 'working':
      return texts ? t(texts.working) : message;
    case 'done':
      if (message || words === 0) return message || t('Done');
      if (texts?.done) return t(texts.done);
      return words === 1 ? t('Typed 1 word') : t('Typed {n} words', { n: words });
    case 'error':
      return message || t("That didn't land");
    default:
      return '';
  }
}

export function barLabel(snapshot: RecorderSnapshot, t: Translate): string {
  if (snapshot.state === 'idle') return t('Click to talk — or use your shortcut. Drag it to move it.');
  const text = statusText(snapshot, t);
  return isRecording(snapshot.state)
    ? t('Listening {time} — click the check to finish, the cross to discard', { time: text })
    : text;
}

export function hasLongMessage({ state, message }: RecorderSnapshot): boolean {
  return message.length > LONGEST_FITTING[barViewState(state)];
}

export function barWidth(
  snapshot: RecorderSnapshot,
  extras: { pinned: boolean; incognito: boolean; languageButtons: number },
): number {
  if (hasLongMessage(snapshot)) return WIDEST;
  const badges = (extras.pinned ? PIN_WIDTH : 0) + (extras.incognito ? INCOGNITO_WIDTH : 0);
  const usual = BAR_WIDTHS[barViewState(snapshot.state)];
  return Math.min(WIDEST, usual + badges + extras.languageButtons * LANGUAGE_BUTTON_WIDTH);
}
