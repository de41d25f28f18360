// What a YouTube page gives of a video's words, read as the page itself would read it.
import {
  asList,
  asNumber,
  asRecord,
  asString,
  parseJson,
  type UnknownRecord,
} from '../../src/shared/basics/records.ts';
import { collapseSpaces } from '../../src/shared/text/strings.ts';
import { YOUTUBE_PAGE } from './site-pages.ts';

interface TimedText {
  start: number;
  dur: number;
  text: string;
}

function joinedTexts(pieces: unknown, key: 'utf8' | 'text'): string {
  return asList(pieces)
    .map((piece) => asString(asRecord(piece)[key]))
    .join('');
}

async function answerOf(response: Response): Promise<UnknownRecord> {
  if (!response.ok) throw new Error(`YouTube answered ${response.status}`);
  return asRecord(parseJson(await response.text()));
}

/** A caption track. Without the player's own proof YouTube may answer with nothing. */
export async function readTrack(address: string): Promise<TimedText[]> {
  const { events } = await answerOf(await fetch(address));
  return asList(events)
    .map(asRecord)
    .map(({ tStartMs, dDurationMs, segs }) => ({
      start: asNumber(tStartMs),
      dur: asNumber(dDurationMs),
      text: joinedTexts(segs, 'utf8'),
    }));
}

/** The address by which the player itself has fetched captions. */
export function captionsAsFetched(): string {
  const fetched = performance.getEntriesByType('resource').map(({ name }) => name);
  return (
    fetched.findLast((name) => {
      const url = URL.parse(name);
      return url?.pathname === YOUTUBE_PAGE.captionsPath && url.searchParams.has('pot');
    }) ?? ''
  );
}

/** The first list of that name, however deep it lies. */
function findList(value: unknown, name: string): unknown[] {
  if (typeof value !== 'object' || value === null) return [];
  const own = asList(asRecord(value)[name]);
  if (own.length > 0) return own;
  for (const inner of Object.values(value)) {
    const found = findList(inner, name);
    if (found.length > 0) return found;
  }
  return [];
}

export async function readTranscript(request: { context: unknown; params: string }): Promise<TimedText[]> {
  const answer = await answerOf(
    await fetch(YOUTUBE_PAGE.transcriptPath, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(request),
    }),
  );
  return findList(answer, 'initialSegments').map((each) => {
    const { startMs, endMs, snippet } = asRecord(asRecord(each).transcriptSegmentRenderer);
    const start = Number(startMs) || 0;
    return {
      start,
      dur: Math.max(0, (Number(endMs) || 0) - start),
      text: joinedTexts(asRecord(snippet).runs, 'text'),
    };
  });
}

const textAt = (within: ParentNode, selector: string) =>
  collapseSpaces(within.querySelector(selector)?.textContent ?? '');

/** "1:02:03" */
function msOf(clock: string): number {
  return clock.split(':').reduce((seconds, part) => seconds * 60 + Number(part), 0) * 1000;
}

export function readPanel() {
  const rows = Array.from(document.querySelectorAll(YOUTUBE_PAGE.transcriptRow), (row) => ({
    start: msOf(textAt(row, YOUTUBE_PAGE.transcriptTime)),
    text: textAt(row, YOUTUBE_PAGE.transcriptText),
  }));
  const segments = rows.map(({ start, text }, at) => ({
    start,
    dur: Math.max(0, (rows[at + 1]?.start ?? start) - start),
    text,
  }));
  return { segments, language: textAt(document, YOUTUBE_PAGE.transcriptLanguage) };
}

/** Gives whether the page has a button for it. */
export function openPanel(): boolean {
  document.querySelector<HTMLElement>(YOUTUBE_PAGE.moreDescription)?.click();
  const button = document.querySelector<HTMLElement>(YOUTUBE_PAGE.openTranscript);
  button?.click();
  return button !== null;
}

export function closePanel(): void {
  document.querySelector<HTMLElement>(YOUTUBE_PAGE.closeTranscript)?.click();
}
