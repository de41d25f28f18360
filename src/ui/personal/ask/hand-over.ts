// What pages hand to one another through the window's storage: a question, a topic, a moment of a meeting.
import type { AskCitation } from '../../../shared/ask/records.ts';
import { STUDY_SEED } from '../../../shared/ask/study-seed.ts';
import { bestEffort, orElse } from '../../../shared/basics/attempt.ts';
import { asList, asStrings, parseJson } from '../../../shared/basics/records.ts';
import { localDayKey } from '../../../shared/basics/time.ts';
import { recordStudyDay } from '../../../shared/grow/study-streak.ts';
import { openMeetingWrap } from '../../kit/data/open-meeting.ts';
import { goTo } from '../../shell/route.ts';

const ASK_SEED = 'dorvane.askSeed';
const WRAP_FOCUS = 'dorvane.wrapFocus';
const STUDY_CHAT = 'dorvane.studyChatId';
const STUDY_DAYS = 'dorvane.studyDays';

/** Fired on the window after each change of the study days. */
export const studyDayEvent = 'dorvane:study-day';

function take(key: string): string {
  const value = orElse(() => sessionStorage.getItem(key), null) ?? '';
  bestEffort(() => sessionStorage.removeItem(key));
  return value;
}

/** Goes to the Ask page, which asks the question. */
export function seedAskQuestion(question: string): void {
  bestEffort(() => sessionStorage.setItem(ASK_SEED, question));
  goTo('ask');
}

export const takeAskSeed = () => take(ASK_SEED);

/** The topic that the teacher is to begin with. */
export const takeStudySeed = () => take(STUDY_SEED);

/** Opens the Wrap at a moment that an answer cites. */
export async function openWrapAt({
  meetingId,
  atMs,
}: Pick<AskCitation, 'meetingId' | 'atMs'>): Promise<void> {
  if (!meetingId) return;
  bestEffort(() => sessionStorage.setItem(WRAP_FOCUS, JSON.stringify({ meetingId, atMs })));
  await openMeetingWrap(meetingId);
}

/** What `openWrapAt` left for the page of the Wrap. */
export const takeWrapFocus = () => take(WRAP_FOCUS);

export function studyChatId(): string {
  return orElse(() => localStorage.getItem(STUDY_CHAT), null) ?? '';
}

/** The empty text forgets it. */
export function keepStudyChat(id: string): void {
  bestEffort(() => (id ? localStorage.setItem(STUDY_CHAT, id) : localStorage.removeItem(STUDY_CHAT)));
}

export function readStudyDays(): string[] {
  return orElse(() => asStrings(asList(parseJson(localStorage.getItem(STUDY_DAYS) ?? ''))), []);
}

export function markStudyDay(): void {
  const days = recordStudyDay(readStudyDays(), localDayKey(new Date()));
  bestEffort(() => localStorage.setItem(STUDY_DAYS, JSON.stringify(days)));
  window.dispatchEvent(new Event(studyDayEvent));
}
