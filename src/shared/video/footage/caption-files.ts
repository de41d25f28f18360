// Captions as the files that players and editors read.
import type { CaptionCue } from './caption-lines.ts';

type Cue = Pick<CaptionCue, 'startMs' | 'endMs' | 'text'>;

const ESCAPES: Readonly<Record<string, string>> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' };

/** "01:02:03,004"; hours take more digits when they need them. */
export function srtTime(ms: number, separator: ',' | '.'): string {
  const whole = Math.max(0, Math.round(ms));
  const padded = (value: number, digits: number) => String(Math.floor(value)).padStart(digits, '0');
  const clock = [whole / 3_600_000, (whole / 60_000) % 60, (whole / 1000) % 60];
  return `${clock.map((field) => padded(field, 2)).join(':')}${separator}${padded(whole % 1000, 3)}`;
}

function timesOf({ startMs, endMs }: Cue, separator: ',' | '.'): string {
  return `${srtTime(startMs, separator)} --> ${srtTime(endMs, separator)}`;
}

export function toSrt(cues: readonly Cue[]): string {
  return cues.map((cue, at) => `${at + 1}\n${timesOf(cue, ',')}\n${cue.text}\n`).join('\n');
}

/** In WebVTT a "<" opens a mark, and swallows the rest of its cue. */
export function toVtt(cues: readonly Cue[], language = ''): string {
  const escaped = (text: string) => text.replace(/[&<>]/g, (mark) => ESCAPES[mark] ?? mark);
  const header = `WEBVTT\n${language && `Language: ${language}\n`}`;
  return `${header}\n${cues.map((cue) => `${timesOf(cue, '.')}\n${escaped(cue.text)}\n`).join('\n')}`;
}
