// Takes the pieces that the recorder delivers, and turns each into lines of the transcript.
import { isDeepStrictEqual } from 'node:util';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { resolveChoice } from '../../../../shared/language/languages.ts';
import { nameKey } from '../../../../shared/language/names.ts';
import { said, type Sayable } from '../../../../shared/language/said.ts';
import type { MeetChannel, MeetSegment } from '../../../../shared/meetings/segments.ts';
import { DEFAULT_WHISPER_MODEL } from '../../../../shared/settings/defaults.ts';
import { lexicon } from '../../../language/lexicon/loaded.ts';
import { describeRepairs, repairText } from '../../../language/text/repair/repair-text.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { acceptSecondPass, isoLanguage } from '../../../speech/transcription/language/arabic-model.ts';
import { buildRoster } from '../roster/names.ts';
import { selfIntroName } from '../speakers/self-intro.ts';
import { transcriptWords } from '../speakers/turns.ts';
import { firstPassModel, type LanguageContext, secondPass } from '../transcription/arabic-pass.ts';
import {
  type ChunkFailure,
  type MeetChunk,
  MeetAuthError,
  transcribeChunk,
} from '../transcription/transcribe-chunk.ts';
import { listPeople } from '../store/people.ts';
import { holdPiece, releasePiece, soundOf, type UnreadPiece } from '../store/unread-audio.ts';
import { feedDiarizer } from '../voices/host/meeting-voices.ts';
import { writeAudio } from './kept-audio.ts';
import type { LiveMeeting } from './live-meeting.ts';
import { selfSettings } from './roster-poll.ts';
import { saveNowAndThen, saveSoFar } from './so-far.ts';
import { hasEnded, isInHand, isRecording, meetState, publishFor, updateState } from './state.ts';
import { tellsWhatIsKept, whatIsKept } from './what-is-kept.ts';

const log = logger('meet');

const INTRODUCTIONS_MS = 120 * SECOND_MS;

type LanguageTally = Map<string, number>;

export function liveModel(): string {
  return getSettings().whisperModel || DEFAULT_WHISPER_MODEL;
}

/** Counts a language that was heard. */
export function noteLanguage(tally: LanguageTally, language: string, by = 1): void {
  const code = isoLanguage(language);
  if (code) tally.set(code, Math.max(0, (tally.get(code) ?? 0) + by));
}

function languageContext({ languageOverride, languages }: LiveMeeting): LanguageContext {
  const { language } = getSettings();
  return {
    pinned: languageOverride,
    tally: languages,
    userLanguages: resolveChoice(language).languages,
    liveModel: liveModel(),
  };
}

/** The recogniser's inventions are cut out. A line that is nothing else stays, in case it was meant. */
function withoutInventions(segment: MeetSegment, language: string): MeetSegment {
  try {
    const options = { lexicon: lexicon(), corrections: false, language };
    const { text, changes } = repairText(segment.text, options);
    if (changes.length === 0 || !text.trim()) return segment;
    log.info(`cut invented text — ${describeRepairs(changes)}`);
    return { ...segment, text };
  } catch {
    return segment;
  }
}

/** The full Arabic model's reading, when the first looks like misheard Arabic and the second is better. */
async function readAgain(
  meeting: LiveMeeting,
  chunk: MeetChunk,
  first: MeetSegment[],
  heard: string,
  model: string,
): Promise<MeetSegment[]> {
  const plan = secondPass(heard, model, languageContext(meeting));
  const { signal } = meeting.abort;
  if (!plan || signal.aborted) return first;
  const { audio, mimeType, offsetMs, durationMs, channel } = chunk;
  const again = { audio, mimeType, offsetMs, durationMs, channel, language: plan.language };
  const second = await transcribeChunk(getSettings(), again, plan.model, signal).catch(() => []);
  const textOf = (segments: MeetSegment[]) => segments.map(({ text }) => text).join(' ');
  if (second.length === 0 || !acceptSecondPass(textOf(first), textOf(second))) {
    const at = Math.round(offsetMs / SECOND_MS);
    log.info(`kept the first reading of the chunk at ${at}s — the Arabic pass was not better`);
    return first;
  }
  if (isoLanguage(heard) !== 'ar') {
    noteLanguage(meeting.languages, heard, -1);
    noteLanguage(meeting.languages, 'ar');
  }
  return second;
}

/** "Hi, it's Maya": whoever says so is Maya while they say it, and Maya is in the call. */
function learnFromIntros(meeting: LiveMeeting, segments: readonly MeetSegment[]): void {
  for (const { channel, start, end, text } of segments) {
    const name = channel === 'system' && start <= INTRODUCTIONS_MS ? selfIntroName(text) : null;
    if (!name) continue;
    const known = meeting.roster
      .flatMap((person) => [person.name, ...person.aliases])
      .some((other) => nameKey(other).startsWith(nameKey(name)));
    if (known) continue;
    meeting.spans = [...meeting.spans, { name, start, end, source: 'self-intro' }];
    const [, ...others] = buildRoster(
      [name],
      selfSettings(meeting.call.platform, meeting.ownName),
      listPeople(),
    );
    meeting.roster = [...meeting.roster, ...others];
    log.info('somebody introduced themselves');
  }
}

/** The meeting goes on, but its user learns that words are missing. */
function tellLoss(meeting: LiveMeeting, message: Sayable): void {
  const { live, error } = meetState();
  if (live === meeting && !isDeepStrictEqual(error, message)) updateState({ error: message });
}

/** Once all that was kept has been read, nothing is missing any more. */
function takeBackLoss(meeting: LiveMeeting): void {
  const { live, error } = meetState();
  if (live === meeting && !meeting.lostWords && tellsWhatIsKept(error)) updateState({ error: null });
}

/** Gives why there is nothing, unless nothing was said. */
async function transcribe(meeting: LiveMeeting, chunk: MeetChunk): Promise<ChunkFailure | undefined> {
  let heard = '';
  let failure: ChunkFailure | undefined;
  const model = firstPassModel(languageContext(meeting));
  const first = await transcribeChunk(
    getSettings(),
    {
      ...chunk,
      language: meeting.languageOverride,
      onLanguage(language) {
        heard = language;
        noteLanguage(meeting.languages, language);
      },
      onFailure: (why) => (failure = why),
    },
    model,
    meeting.abort.signal,
  );
  if (first.length === 0) return failure;
  const read = await readAgain(meeting, chunk, first, heard, model);
  const language = isoLanguage(heard || meeting.languageOverride);
  const segments = read.map((segment) => withoutInventions(segment, language));
  meeting.segments = [...meeting.segments, ...segments];
  meeting.words += transcriptWords(segments);
  learnFromIntros(meeting, segments);
  publishFor(meeting);
  return undefined;
}

const UNEXPECTED = said('Some words of this meeting are missing: a piece of it could not be transcribed.');

function failureOf(error: unknown): ChunkFailure {
  if (error instanceof MeetAuthError) return { message: error.said, reason: error.said, retryable: true };
  log.error('a chunk failed:', error);
  return { message: UNEXPECTED, reason: UNEXPECTED, retryable: false };
}

/** What cannot be read now stays held, and is tried again when another piece goes through. */
async function readPiece(meeting: LiveMeeting, piece: UnreadPiece, audio: Uint8Array): Promise<boolean> {
  const failure = await transcribe(meeting, { ...piece, audio }).catch(failureOf);
  // The next start reads it, unless the meeting was discarded.
  if (meeting.abort.signal.aborted) return false;
  if (failure?.retryable) {
    meeting.failed = [...meeting.failed, piece];
    meeting.lastFailure = { why: failure.message, at: Date.now() };
    tellLoss(meeting, whatIsKept(failure.message));
    return false;
  }
  // The words reach the disk before their sound leaves it.
  if (isInHand(meeting)) saveSoFar(meeting);
  releasePiece(meeting.id, piece);
  if (!failure) return true;
  meeting.lostWords = true;
  tellLoss(meeting, failure.message);
  return false;
}

/** Ends at the first that fails again. */
export async function readFailed(meeting: LiveMeeting): Promise<void> {
  for (let [piece, ...others] = meeting.failed; piece; [piece, ...others] = meeting.failed) {
    meeting.failed = others;
    const audio = soundOf(meeting.id, piece);
    if (audio && !(await readPiece(meeting, piece, audio))) return;
  }
  takeBackLoss(meeting);
}

/** Returns at once. The piece belongs to the meeting that is live now, even when that ends meanwhile. */
export function ingestChunk(
  audio: Uint8Array,
  mimeType: string,
  channel: MeetChannel,
  offsetMs: number,
  durationMs: number,
  samples: Float32Array | null,
): void {
  const { live: meeting } = meetState();
  if (!meeting) return;
  meeting.chunks++;
  meeting.inItsScope(() => {
    // What is said while a job is shown is never kept.
    if (getSettings().meet.keepAudio && meeting.startedBy !== 'learn')
      void writeAudio(meeting, channel, offsetMs, audio, mimeType);
    if (samples?.length) feedDiarizer(meeting.id, channel, offsetMs, samples);
    const piece = { channel, offsetMs, durationMs, mimeType };
    holdPiece(meeting.id, piece, audio, { onDisk: meeting.startedBy !== 'learn' });
    if (isRecording()) saveNowAndThen(meeting);
    meeting.queue
      .run(async () => {
        // A meeting that ends does not wait for each piece in turn to fail.
        const isHopeless = meeting.failed.length > 0 && hasEnded(meeting);
        if (isHopeless) meeting.failed = [...meeting.failed, piece];
        else if (await readPiece(meeting, piece, audio)) await readFailed(meeting);
      })
      .catch((error: unknown) => log.error('a piece could not be read:', error));
  });
}
