// What the pages ask of a meeting's summary and of the user's own notes on it.
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import type { OkResult } from '../../../../shared/basics/errors.ts';
import { sentenceOf } from '../../../../shared/basics/failures.ts';
import { asString, requireString } from '../../../../shared/basics/records.ts';
import { said, type Sayable } from '../../../../shared/language/said.ts';
import { summaryTexts } from '../../../../shared/meetings/display.ts';
import { uiLanguageOf } from '../../../../shared/settings/settings.ts';
import type { Wrap, WrapReply } from '../../../../shared/meetings/wrap.ts';
import { isBrowserConnected } from '../../../abilities/browser/bridge/helpers-present.ts';
import { isConnected } from '../../../abilities/connections/connected-set.ts';
import { hasAgreed } from '../../../core/account/credentials.ts';
import { providersNow } from '../../../core/account/local-api/providers-now.ts';
import { handle } from '../../../core/bridge/handle.ts';
import { appLocked } from '../../../core/lifecycle/app-lock.ts';
import { logger } from '../../../core/log/logger.ts';
import { askJson } from '../../../core/routes/ask-json.ts';
import { isIncognito, privacyScoped } from '../../../core/store/incognito.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { saveMeetingNotes } from '../../notes/notebook/meeting-notes.ts';
import { NOTES_READ_ONLY } from '../../notes/store/notes.ts';
import { openSelectionForReading } from '../../reader/session/open.ts';
import { start as startReading } from '../../reader/session/session.ts';
import { changeWrap, wrapFor } from '../session/open-wrap.ts';
import { recorderAnswered, startMeeting } from '../session/start.ts';
import { isRecording } from '../session/state.ts';
import { isSummaryTemplate } from './summary-templates.ts';
import { summarise } from './summary.ts';
import type { AskJson } from './write-up-questions.ts';

const log = logger('meet');

const GONE = said('That meeting is gone.');
const TAKING_NOTES = said('Taking notes — everything said near your microphone is being written down.');
const RECORDING = said('Recording. Nothing is written down until a speech provider is set.');
const NOT_WRITTEN = said("The summary couldn't be written just now. Nothing else in the meeting changed.");

async function rewriteSummary(meetingId: string, template: unknown): Promise<WrapReply> {
  const wrap = meetingId ? wrapFor(meetingId) : null;
  if (!wrap) return { ok: false, message: GONE, wrap: null };
  const kind = isSummaryTemplate(template) ? template : 'general';
  let problem: Sayable | undefined;
  const ask: AskJson = (system, user, options) =>
    askJson(system, user, { ...options, onProblem: (sentence) => (problem = sentence) });
  const summary = await summarise(wrap, kind, ask).catch((error: unknown) => {
    log.error('the summary could not be rewritten:', error);
    return null;
  });
  if (!summary) return { ok: false, message: problem ?? NOT_WRITTEN, wrap: wrapFor(meetingId) };
  const changed = changeWrap(meetingId, (latest) => ({ ...latest, summary }));
  return changed
    ? { ok: true, message: said('Summary rewritten'), wrap: changed }
    : { ok: false, message: GONE, wrap: null };
}

async function readSummary(meetingId: string): Promise<OkResult<Sayable>> {
  const wrap = meetingId ? wrapFor(meetingId) : null;
  const text = wrap?.summary && summaryTexts(wrap.summary, getSettings().meet)[0].trim();
  if (!wrap || !text) return { ok: false, message: said('There is no summary to read yet.') };
  const summaryName = uiLanguageOf(getSettings()) === 'ar' ? 'الملخص' : 'Summary';
  try {
    await openSelectionForReading(text, `${summaryName} — ${wrap.title}`);
    await startReading();
    return { ok: true, message: said('Reading the summary') };
  } catch (error) {
    log.error('the summary could not be read aloud:', error);
    return { ok: false, message: sentenceOf(error) || said("The summary couldn't be read aloud.") };
  }
}

/** They are one note in Notes, which copies them onto the Wrap. */
function setThoughts(meetingId: string, text: string): Wrap | null {
  const wrap = meetingId ? wrapFor(meetingId) : null;
  if (!wrap) return null;
  if (isIncognito()) throw new Error(NOTES_READ_ONLY);
  saveMeetingNotes({ id: wrap.meetingId, title: wrap.title }, text);
  return wrapFor(meetingId);
}

async function startNotes(): Promise<OkResult<Sayable>> {
  if (isRecording()) return { ok: false, message: said('Dorvane is already taking notes.') };
  if (!hasAgreed())
    return { ok: false, message: said('Sign in to Dorvane first — then notes start with one press.') };
  if (appLocked())
    return { ok: false, message: said('Update Dorvane first — then notes start with one press.') };
  await startMeeting(undefined, { unscheduled: true });
  await recorderAnswered();
  if (!isRecording())
    return { ok: false, message: said('Notes could not start. Check the microphone and try again.') };
  return { ok: true, message: providersNow()?.speech === null ? RECORDING : TAKING_NOTES };
}

export function handleWrapTexts(): Unsubscribe[] {
  return [
    handle('meet:summarise', (meetingId, template) =>
      privacyScoped(rewriteSummary)(asString(meetingId), template),
    ),
    handle('meet:read-summary', (meetingId) => privacyScoped(readSummary)(asString(meetingId))),
    handle('meet:set-thoughts', (meetingId, text) =>
      privacyScoped(setThoughts)(asString(meetingId), requireString(text, 'Notes')),
    ),
    handle('meet:start-notes', privacyScoped(startNotes)),
    handle('meet:fusion-status', () => ({
      helper: isBrowserConnected(),
      calendar: isConnected('calendar'),
    })),
  ];
}
