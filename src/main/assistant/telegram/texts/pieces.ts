// What the chat's texts are made of: names, durations, cuts, and messages that Telegram takes.
import { personsWords } from '../../../../shared/agent/answered-task.ts';
import { HOUR_MS, MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { cutText, shortenText } from '../../../../shared/text/cut.ts';
import { collapseSpaces, upperFirst } from '../../../../shared/text/strings.ts';
import { cleanName } from '../routing/words.ts';

const MAX_MESSAGE = 4000;

/** At most `most` characters, the last of which is then an ellipsis. */
export function clip(text: string, most: number): string {
  return shortenText(text.trim(), most);
}

/** A task as the chat quotes it: on one line, without the files that came with it. */
export function taskLine(task: string, most: number): string {
  return clip(collapseSpaces(personsWords(task)), most);
}

/** Addresses the user at the end of a phrase, or says nothing without a name. */
export function vocative(name: string, ar: boolean): string {
  const clean = cleanName(name);
  if (!clean) return '';
  return ar ? ` يا ${clean}` : `, ${clean}`;
}

/** A sentence that addresses the user first. */
export function opened(name: string, ar: boolean, sentence: string): string {
  const clean = cleanName(name);
  if (ar) return clean ? `يا ${clean}، ${sentence}` : sentence;
  return upperFirst(clean ? `${clean}, ${sentence}` : sentence);
}

/** Empty for no time at all. */
export function durationWords(ms: number, ar: boolean): string {
  const seconds = Math.round(ms / SECOND_MS);
  if (!(seconds > 0)) return '';
  if (seconds < MINUTE_MS / SECOND_MS) return ar ? `${seconds} ثانية` : `${seconds} s`;
  const minutes = Math.round((seconds * SECOND_MS) / MINUTE_MS);
  const hour = HOUR_MS / MINUTE_MS;
  if (minutes < hour) return ar ? `${minutes} دقيقة` : `${minutes} min`;
  const [hours, rest] = [Math.floor(minutes / hour), minutes % hour];
  return ar ? `${hours} ساعة و${rest} دقيقة` : `${hours} h ${rest} min`;
}

/** "≈2 h" in Arabic. */
export function arabicRough(text: string): string {
  return text.replace(/(\d+(?:\.\d+)?) h/, '$1 ساعة').replace(/(\d+) min/, '$1 دقيقة');
}

/** Where to end a message: at an empty line, a line break or a space, unless that would waste half of it. */
function cutAt(text: string): number {
  const places = ['\n\n', '\n', ' '].map((mark) => text.lastIndexOf(mark, MAX_MESSAGE));
  return places.find((at) => at >= MAX_MESSAGE / 2) ?? cutText(text, MAX_MESSAGE).length;
}

export function splitMessage(text: string): string[] {
  const pieces: string[] = [];
  let rest = text;
  while (rest.length > MAX_MESSAGE) {
    const at = cutAt(rest);
    pieces.push(rest.slice(0, at).trimEnd());
    rest = rest.slice(at).trimStart();
  }
  return [...pieces, rest].filter((piece) => piece.trim() !== '');
}
