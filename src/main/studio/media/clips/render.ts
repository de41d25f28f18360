// The text that the agent gets of a clip: what was heard and how, and its words as far as they fit into one answer.
import { type Site, siteName } from '../../../../shared/media/sites.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { clock } from '../transcript/clock.ts';
import { describeHits } from '../transcript/find.ts';
import {
  cleanSegments,
  formatLines,
  joinLines,
  linesBetween,
  type TranscriptLine,
  type TranscriptSegment,
} from '../transcript/segments.ts';

const CLIP_LIMIT = 16_000;
/** For the blank lines and the note that it was cut. */
const SPARE_CHARS = 200;
const LEAST_CHARS = 1000;
const TITLE_CHARS = 140;
const CAPTION_CHARS = 300;

export interface ClipFacts {
  url: string;
  site: Site;
  title: string;
  /** The post's own text. */
  caption: string;
  /** 0 when not known. */
  durationMs: number;
  /** Taken from a media file, or listened to while the clip played. */
  source: 'audio' | 'listen';
  rate?: number;
  language?: string;
  note?: string;
}

export interface ClipView {
  fromMs: number;
  toMs?: number;
  find?: string;
}

/** In one line, with an ellipsis where it was cut. */
function shortened(text: string, limit: number): string {
  const line = collapseSpaces(text);
  return line.length > limit ? `${cutText(line, limit).trimEnd()}…` : line;
}

function clipHeader({ url, site, title, caption, durationMs, source, rate, language, note }: ClipFacts) {
  const name = siteName(site);
  const length = durationMs > 0 ? ` (${clock(durationMs)})` : '';
  const how =
    source === 'audio'
      ? "Dorvane took the clip's audio only (decoded in the page; the video itself was never downloaded)"
      : `Dorvane listened to the clip at ${rate ?? 2}x in a muted tab`;
  const inLanguage = language ? `, ${language}` : '';
  const rows = [
    `"${shortened(title || name, TITLE_CHARS)}" on ${name}${length} — ${url}`,
    `${how} and transcribed it with its own speech-to-text${inLanguage}. It may mishear names.`,
    caption.trim() && `The post's own caption: "${shortened(caption, CAPTION_CHARS)}"`,
    note && `NOTE: ${note}`,
  ];
  return rows.filter(Boolean).join('\n');
}

interface Words {
  intro?: string;
  body: string;
}

function wordsOf(lines: readonly TranscriptLine[], { find, fromMs, toMs }: ClipView): Words {
  if (lines.length === 0) return { body: 'Nothing was said in it.' };
  if (find?.trim()) {
    const hits = describeHits(lines, find);
    return 'none' in hits ? { body: hits.none } : hits;
  }
  if (fromMs <= 0 && toMs === undefined) return { body: formatLines(lines) };
  const range = `${clock(fromMs)}–${toMs === undefined ? 'the end' : clock(toMs)}`;
  const within = linesBetween(lines, fromMs, toMs);
  return within.length > 0
    ? { intro: `From ${range}:`, body: formatLines(within) }
    : { body: `Nothing is said between ${range}.` };
}

/** Back to the last whole line, with the place from which to ask on. */
function cutBody(body: string, room: number): string {
  if (body.length <= room) return body;
  const start = cutText(body, room);
  const lineEnd = start.lastIndexOf('\n');
  const kept = lineEnd > 0 ? start.slice(0, lineEnd) : start;
  const at = Array.from(kept.matchAll(/^\[([\d:]+)\]/gm)).at(-1)?.[1];
  const from = at ? ` "from": "${at}"` : ' "from"';
  return `${kept}\n…(cut here — call clip.transcribe again with${from} or "find": "words" for the rest)`;
}

export function renderClip(facts: ClipFacts, segments: readonly TranscriptSegment[], view: ClipView): string {
  const header = clipHeader(facts);
  const { intro, body } = wordsOf(joinLines(cleanSegments(segments)), view);
  const used = header.length + (intro?.length ?? 0) + SPARE_CHARS;
  const room = Math.max(LEAST_CHARS, CLIP_LIMIT - used);
  return [header, intro, cutBody(body, room)].filter(Boolean).join('\n\n');
}
