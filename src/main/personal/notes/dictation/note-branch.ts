// A dictation that a note key started: its words are kept, and nothing is typed.
import { platform } from '../../../../platform/current.ts';
import { ARABIC_CHARACTER } from '../../../../shared/language/arabic.ts';
import { said } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import type { BranchEnd, SpokenDictation } from '../../../dictation/branches/spoken-dictation.ts';
import type { LateNote } from '../../../dictation/slots.ts';
import type { NoteKind } from '../../../shell/hotkeys/slots.ts';
import { appendMeetingNotes, meetingForNotes } from '../notebook/meeting-notes.ts';
import { type Formatter, saveQuickNote } from '../quick/quick-note.ts';
import { changeAlarm } from '../spoken-alarms/run.ts';

const log = logger('notes');

const NOT_SAVED = said('That note could not be saved — it is on your clipboard.');

interface NoteResult {
  /** Empty when nothing was saved. */
  label: string;
  /** What was said and could not be kept. */
  unsaved: string;
}

/** Null when there is no meeting to note it in, or its notes cannot be kept. */
async function noteInMeeting(text: string, format: Formatter, at: number): Promise<NoteResult | null> {
  const meeting = meetingForNotes(at);
  if (!meeting) return null;
  const formatted = await format(text).catch(() => text);
  if (!appendMeetingNotes(meeting, formatted.trim() || text)) return null;
  log.info(`a dictated line went into the notes of meeting ${meeting.id}${meeting.live ? ' (live)' : ''}`);
  const label = ARABIC_CHARACTER.test(text)
    ? `اتضافت لملاحظات «${meeting.title}»`
    : `Added to the notes of “${meeting.title}”`;
  return { label, unsaved: '' };
}

async function finishNoteDictation(
  kind: NoteKind,
  text: string,
  format: Formatter,
  { at = Date.now(), heard = text }: { at?: number; heard?: string } = {},
): Promise<NoteResult> {
  if (kind === 'meeting') {
    const noted = await noteInMeeting(text, format, at);
    if (noted) return noted;
    log.info('no meeting to add that to — saved as a quick note instead');
  }
  const { kept, ok, label, unsaved } = await saveQuickNote(text, { format, now: at, heard });
  log.info(`quick note: ${kept.map(({ thought }) => thought.kind).join(', ') || 'nothing'}`);
  return ok ? { label, unsaved: unsaved.join('\n') } : { label: '', unsaved: text };
}

async function finish(dictation: SpokenDictation, { label, unsaved }: NoteResult): Promise<void> {
  if (unsaved) await platform().clipboard.writeText(unsaved);
  dictation.showDone(label);
  if (unsaved) dictation.showNotice(NOT_SAVED);
}

export async function noteBranch(dictation: SpokenDictation): Promise<BranchEnd | undefined> {
  const { noteKind, text, recognised: heard } = dictation;
  if (!noteKind) return undefined;
  try {
    // "Cancel my alarm" is no note.
    const changed = noteKind === 'quick' ? changeAlarm(heard) : null;
    if (changed) {
      dictation.showDone(changed);
      return {};
    }
    const format: Formatter = (words) => dictation.formatNote(words);
    await finish(dictation, await finishNoteDictation(noteKind, text, format, { heard }));
  } catch (error) {
    log.error('the note could not be saved:', error);
    await finish(dictation, { label: '', unsaved: text });
  }
  return {};
}

/** Its times count from when it was spoken: "in ten minutes" may have passed, and is then shown at once. */
export async function saveLateNote({ kind, text, at, format }: LateNote): Promise<string> {
  const { label, unsaved } = await finishNoteDictation(kind, text, format, { at });
  return unsaved ? '' : label;
}
