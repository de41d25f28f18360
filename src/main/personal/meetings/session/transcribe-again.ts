// Changing a meeting's language: for a live one from here on, for a finished one by transcribing its kept sound again.
import { readFile } from 'node:fs/promises';
import { JobQueue } from '../../../../shared/basics/job-queue.ts';
import { type Said, said } from '../../../../shared/language/said.ts';
import { LONGEST_PIECE_MS, type MeetSegment } from '../../../../shared/meetings/segments.ts';
import type { Wrap, WrapReply } from '../../../../shared/meetings/wrap.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings, setSettings } from '../../../core/store/settings.ts';
import { suppressEchoes } from '../speakers/echoes.ts';
import { dominantLanguage, firstPassModel } from '../transcription/arabic-pass.ts';
import { transcribeChunk } from '../transcription/transcribe-chunk.ts';
import { liveModel, noteLanguage } from './ingest.ts';
import { audioClips, type KeptClip } from './kept-audio.ts';
import { purgeMeeting } from '../store/meetings.ts';
import { unreadPieces } from '../store/unread-audio.ts';
import { changeWrap, currentWrap, forgetWrap, wrapFor } from './open-wrap.ts';
import { deletionStatus } from './deletion.ts';
import { meetState, publishView, setPhase } from './state.ts';

const log = logger('meet');

/** The meeting that is transcribed again, and whether to go on. */
let again: { meetingId: string; abort: AbortController } | undefined;

const FROM_HERE_ON = said('Applied from here on.');
const NOT_KEPT = said(
  'The audio for this meeting was not kept, so it cannot be transcribed again. Future meetings will use the language you just chose.',
);

type Speaker = Pick<MeetSegment, 'speaker' | 'personId' | 'speakerConfidence' | 'voice'>;

/** Below 0 for an overlap, of that length. */
function distance(one: MeetSegment, other: MeetSegment): number {
  return Math.max(one.start, other.start) - Math.min(one.end, other.end);
}

/** The speaker of the old line that covers most of the new one, or else lies nearest. */
export function speakerFor(segment: MeetSegment, before: readonly MeetSegment[]): Speaker {
  let [nearest, least]: [MeetSegment | undefined, number] = [undefined, Infinity];
  for (const old of before) {
    const away = old.channel === segment.channel ? distance(segment, old) : Infinity;
    if (away < least) [nearest, least] = [old, away];
  }
  if (nearest) {
    const { speaker, personId, speakerConfidence, voice } = nearest;
    return { speaker, personId, speakerConfidence, ...(voice !== undefined && { voice }) };
  }
  return segment.channel === 'mic'
    ? { speaker: 'You', personId: 'self', speakerConfidence: 1 }
    : { speaker: 'Speaker 1', personId: null, speakerConfidence: 0 };
}

/** The old lines that came from a clip: those that begin before the next one of its channel. */
function linesOfClip(
  { channel, offsetMs }: KeptClip,
  clips: readonly KeptClip[],
  before: readonly MeetSegment[],
): MeetSegment[] {
  const next =
    clips.find((clip) => clip.channel === channel && clip.offsetMs > offsetMs)?.offsetMs ?? Infinity;
  return before.filter(
    (line) => line.channel === channel && !line.from && offsetMs <= line.start && line.start < next,
  );
}

interface Rereading {
  segments: MeetSegment[];
  language: string;
  failed: number;
}

async function readClips(
  clips: readonly KeptClip[],
  language: string | null,
  before: readonly MeetSegment[],
  signal: AbortSignal,
): Promise<Rereading> {
  const queue = new JobQueue(2);
  const tally = new Map<string, number>();
  let failed = 0;
  async function readClip(clip: KeptClip): Promise<MeetSegment[]> {
    const { file, channel, offsetMs } = clip;
    let lost = false;
    if (signal.aborted) return [];
    try {
      const chunk = {
        audio: await readFile(file),
        mimeType: file.endsWith('.m4a') ? 'audio/mp4' : 'audio/webm',
        channel,
        offsetMs,
        durationMs: LONGEST_PIECE_MS,
        language,
        onLanguage: (heard: string) => noteLanguage(tally, heard),
        onFailure: () => (lost = true),
      };
      const model = firstPassModel({ pinned: language, tally, userLanguages: [], liveModel: liveModel() });
      const segments = await transcribeChunk(getSettings(), chunk, model, signal);
      if (!lost) return segments.map((segment) => ({ ...segment, ...speakerFor(segment, before) }));
    } catch (error) {
      log.error('a clip could not be transcribed again:', error);
    }
    failed++;
    return linesOfClip(clip, clips, before);
  }
  const read = await Promise.all(clips.map((clip) => queue.run(() => readClip(clip))));
  return { segments: read.flat(), language: dominantLanguage(tally), failed };
}

/** Lines that only the captions had are in no recording. */
function withCaptionLines(segments: readonly MeetSegment[], before: readonly MeetSegment[]): MeetSegment[] {
  const call = segments.filter(({ channel }) => channel === 'system');
  const unheard = before.filter((line) => line.from && !call.some((segment) => distance(line, segment) < 0));
  return [...segments, ...unheard].toSorted((one, other) => one.start - other.start);
}

/** Its recording may have gone before it could be read. */
const GONE: WrapReply = { ok: false, message: said('That meeting is gone.'), wrap: null };

function outcome(failed: number): Said {
  if (failed === 0) return said('Transcribed again.');
  return failed === 1
    ? said('Transcribed again. One part of the recording could not be read, so the old text stays there.')
    : said(
        'Transcribed again. {count} parts of the recording could not be read, so the old text stays there.',
        { count: failed },
      );
}

async function retranscribe(
  wrap: Wrap,
  clips: KeptClip[],
  language: string | null,
  signal: AbortSignal,
): Promise<WrapReply> {
  const { segments, failed, language: heard } = await readClips(clips, language, wrap.segments, signal);
  if (!wrapFor(wrap.meetingId)) return GONE;
  if (segments.length === 0 || failed === clips.length)
    return { ok: false, message: said('The meeting could not be transcribed again.'), wrap };
  const again = changeWrap(wrap.meetingId, (latest) => ({
    ...latest,
    segments: withCaptionLines(suppressEchoes(segments), wrap.segments),
    language: language ?? heard,
    status: 'draft',
  }));
  if (!again) return GONE;
  return { ok: true, message: outcome(failed), wrap: again };
}

/** "auto", or a language code. */
export async function setMeetingLanguage(language: string): Promise<WrapReply> {
  setSettings({ meet: { language } });
  const chosen = language === 'auto' ? null : language;
  const { live } = meetState();
  if (live) {
    live.languageOverride = chosen;
    publishView();
    return { ok: true, message: FROM_HERE_ON, wrap: null };
  }
  const wrap = currentWrap();
  if (!wrap) return { ok: false, message: said('There is no meeting open.'), wrap: null };
  if (again)
    return {
      ok: false,
      message: said('The meeting is being transcribed already. Try again when it is done.'),
      wrap,
    };
  const clips = audioClips(wrap.meetingId);
  if (clips.length === 0) {
    if (unreadPieces(wrap.meetingId).length === 0) return { ok: false, message: NOT_KEPT, wrap };
    // What is still to be transcribed will be read in it.
    const changed = changeWrap(wrap.meetingId, (latest) => ({ ...latest, language: chosen ?? '' }));
    return { ok: true, message: FROM_HERE_ON, wrap: changed };
  }
  const abort = new AbortController();
  again = { meetingId: wrap.meetingId, abort };
  setPhase('wrapping', said('Transcribing again'));
  try {
    return await retranscribe(wrap, clips, chosen, abort.signal);
  } finally {
    again = undefined;
    // It may have been deleted meanwhile, or another meeting has begun.
    if (!meetState().live && !abort.signal.aborted) {
      if (currentWrap()) setPhase('ready', said('Ready'));
      else setPhase('idle');
    }
  }
}

/** Deletes the meeting that is transcribed again, and all that was learned from it. */
export function cancelTranscribingAgain(): void {
  if (!again) return;
  const { meetingId, abort } = again;
  abort.abort();
  const isWritten = purgeMeeting(meetingId);
  forgetWrap(meetingId);
  setPhase('idle', deletionStatus(isWritten));
}
