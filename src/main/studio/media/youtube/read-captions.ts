// The words that YouTube itself has of a video: its captions, its transcript, or the transcript panel on the page.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import {
  asList,
  asRecord,
  asString,
  asStrings,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import type { ToolContext } from '../../../agent/tools/tool.ts';
import { cleanSegments, type TranscriptSegment } from '../transcript/segments.ts';
import { Outdated, type PageAction, Stopped } from '../web/helper.ts';
import type { VideoFacts } from './render.ts';
import { type CaptionTrackList, chooseTrack, type TrackChoice } from './tracks.ts';

const CAPTIONS_MS = 30 * SECOND_MS;
const TRANSCRIPT_MS = 20 * SECOND_MS;
const PANEL_MS = 45 * SECOND_MS;

const NOT_TRANSLATED =
  'YouTube would not translate it here, so this is the original language — translate it yourself if the user needs it.';

type Source = Pick<VideoFacts, 'source' | 'languageName' | 'auto' | 'translated' | 'fromLanguage' | 'note'>;

export interface CaptionRequest {
  page: PageAction;
  tabId: number;
  videoId: string;
  list: CaptionTrackList;
  /** YouTube's own value for asking for the transcript, when the page has one. */
  transcriptParams: string;
  language: string;
}

export interface CaptionReading {
  segments: TranscriptSegment[];
  source?: Source;
  /** Why each source that was tried gave nothing. */
  reasons: string[];
}

/** One source's answer. A call that failed is one more reason to try the next source. */
async function ask(run: Promise<UnknownRecord>, reasons: string[]) {
  const answer = await run.catch((error: unknown): UnknownRecord => {
    if (error instanceof Outdated || error instanceof Stopped) throw error;
    return { error: errorMessage(error) };
  });
  reasons.push(...asStrings(answer.tried), ...(asString(answer.error) ? [asString(answer.error)] : []));
  return { segments: cleanSegments(asList(answer.segments).map(asRecord)), answer };
}

function captionSource({ tracks }: CaptionTrackList, choice: TrackChoice): Source {
  const { languageName, auto, translated, note, track } = choice;
  const original = tracks.find(({ baseUrl }) => baseUrl === track.baseUrl)?.name ?? '';
  return {
    source: 'captions',
    languageName,
    auto,
    translated,
    ...(translated && { fromLanguage: original.replace(/\s*\(auto-generated\)$/i, '') }),
    ...(note && { note }),
  };
}

function untranslated(source: 'transcript' | 'panel', languageName: string, choice?: TrackChoice): Source {
  const note = [choice?.note, choice?.translated && NOT_TRANSLATED].filter(Boolean).join(' ');
  return {
    source,
    languageName,
    auto: source === 'transcript' && (choice?.auto ?? false),
    translated: false,
    ...(note && { note }),
  };
}

export async function readCaptions(
  { page, tabId, videoId, list, transcriptParams, language }: CaptionRequest,
  { progress }: Pick<ToolContext, 'progress'>,
): Promise<CaptionReading> {
  const reasons: string[] = [];
  const choice = chooseTrack(list, language);
  if (choice) {
    const { baseUrl, languageCode } = choice.track;
    const wanted = { videoId, baseUrl, tlang: choice.tlang, languageCode, waitMs: 6000 };
    const { segments } = await ask(page(tabId, 'captions', wanted, CAPTIONS_MS), reasons);
    if (segments.length > 0) return { segments, source: captionSource(list, choice), reasons };
  }
  if (transcriptParams) {
    const run = page(tabId, 'innertube', { params: transcriptParams }, TRANSCRIPT_MS);
    const { segments } = await ask(run, reasons);
    if (segments.length > 0)
      return { segments, source: untranslated('transcript', choice?.languageName ?? '', choice), reasons };
  }
  if (choice || transcriptParams) {
    progress(said("Opening the video's transcript"));
    const { segments, answer } = await ask(page(tabId, 'panel', { waitMs: 8000 }, PANEL_MS), reasons);
    const languageName = asString(answer.language) || (choice?.languageName ?? '');
    if (segments.length > 0)
      return { segments, source: untranslated('panel', languageName, choice), reasons };
  }
  return { segments: [], reasons };
}
