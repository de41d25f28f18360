// The captions of an edit: their look, and what is written in their lines. A line keeps its place and its time, so each
// can be named by the time at which it was first told.
import { asList, asString, isFiniteNumber, isOneOf, oneOf } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { collapseInLines, counted } from '../../../../shared/text/strings.ts';
import { CAPTION_POSITIONS, CAPTION_STYLES } from '../../../../shared/video/captions/preferences.ts';
import { captionRoom, captionUnitChars } from '../../../../shared/video/footage/caption-lines.ts';
import type { EDL } from '../../../../shared/video/footage/edl.ts';
import { succeeded } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { exactStamp } from '../../media/transcript/clock.ts';
import { textArgument } from '../../video-projects/tools/arguments.ts';
import type { Edited } from '../edits/operation.ts';
import { editCaptionLine, nothingToCaption, setCaptions } from '../edits/picture.ts';
import { resolveWithCaptions } from '../export/export-footage.ts';
import { withFocus } from '../opening/find-focus.ts';
import { parseTime } from '../request/times.ts';
import { type Call, findEdit, keep, Refusal, transcriptOf } from './target.ts';

const LONGEST_TIME = 12;
const LONGEST_LINE = 400;
/** How early or late a time may name a caption. */
const SLACK_MS = 300;

interface Line {
  startMs: number;
  endMs: number;
  keys: string[];
  text: string;
}

/** In the edited video. Also those whose text was taken out. */
function linesOf(edl: EDL): Line[] {
  const { edits = {}, ...captions } = edl.captions;
  return resolveWithCaptions({ ...edl, captions }).captions.map(({ startMs, endMs, words }) => ({
    startMs,
    endMs,
    keys: words.map(({ key }) => key),
    text: collapseInLines(words.map(({ key, text }) => edits[key] ?? text).join(' ')),
  }));
}

function roomOf({ output, captions }: EDL): number {
  const { lang, scale } = captions;
  return captionRoom(captionUnitChars(output.width, output.height, lang, scale));
}

/** A line break in it begins a row of its own. */
const writtenText = (value: unknown) => collapseInLines(asString(value)).slice(0, LONGEST_LINE);

/** As it would be given. */
const toldText = ({ text }: Line) => text.replaceAll('\n', '\\n');

/** Rounded up, so that the line has begun. */
const timeOf = ({ startMs }: Line) => exactStamp(Math.ceil(startMs / 100) * 100);

/**
 * The line that is said at a time. Transcripts round to whole seconds, so one of these means the line that begins
 * around it, rather than the one before that has not quite ended.
 */
function lineAt(lines: readonly Line[], ms: number): number {
  const away = lines.map(({ startMs }) => Math.abs(startMs - ms));
  const nearest = away.indexOf(Math.min(...away));
  if (ms % SECOND_MS === 0 && (away[nearest] ?? Infinity) <= SECOND_MS / 2) return nearest;
  const shown = lines.findLastIndex(({ startMs, endMs }) => startMs <= ms && ms < endMs);
  if (shown !== -1) return shown;
  return lines.findIndex(({ startMs, endMs }) => startMs - SLACK_MS <= ms && ms < endMs + SLACK_MS);
}

function correctLine(edl: EDL, at: unknown, text: string): Edited {
  const when = textArgument(at, LONGEST_TIME);
  const ms = parseTime(when);
  if (ms === null) throw new Refusal('"at" is a time like "0:12"');
  const lines = linesOf(edl);
  const index = lineAt(lines, ms);
  const [line, next] = [lines[index], lines[index + 1]];
  if (!line) throw new Refusal(`no caption is on screen at ${when}`);
  const after = next ? `. The next line, at "${timeOf(next)}", is "${toldText(next)}"` : '';
  return {
    edl: editCaptionLine(edl, line.keys, text).edl,
    did: `Changed the caption at ${when} to "${text}". It was "${toldText(line)}"${after}`,
  };
}

function rewriteLines(edl: EDL, given: readonly unknown[]): Edited {
  const lines = linesOf(edl);
  const texts = given.map(writtenText);
  if (texts.length !== lines.length)
    throw new Refusal(
      `the captions have ${counted(lines.length, 'line')}, and these are ${texts.length}. "lines": true tells them`,
    );
  let changed = edl;
  for (const [at, { keys }] of lines.entries()) changed = editCaptionLine(changed, keys, texts[at] ?? '').edl;
  return { edl: changed, did: `Wrote ${counted(lines.length, 'caption line')} anew` };
}

export async function changeCaptions(given: EDL, { args, context }: Call): Promise<Edited> {
  const { at, text, lines } = args;
  if (textArgument(at, LONGEST_TIME) && typeof text === 'string')
    return correctLine(given, at, writtenText(text));
  if (lines === true) throw new Refusal('only footage.captions by itself tells the lines');
  const written = Array.isArray(lines) ? rewriteLines(given, asList(lines)) : undefined;
  const edl = written?.edl ?? given;
  const style = textArgument(args.style, 12);
  if (style && !isOneOf(style, CAPTION_STYLES)) throw new Refusal(`"style" is ${CAPTION_STYLES.join(', ')}`);
  const enabled = args.on !== false;
  if (enabled && transcriptOf(edl).words.length === 0) return nothingToCaption(edl);
  const position = oneOf(textArgument(args.position, 8), CAPTION_POSITIONS, undefined);
  const looked = enabled && !position ? await withFocus(edl, context) : edl;
  const shown = setCaptions(looked, {
    enabled,
    style: oneOf(style, CAPTION_STYLES, undefined),
    position,
    ...(isFiniteNumber(args.size) && { scale: args.size }),
  });
  return written ? { ...shown, did: `${shown.did}. ${written.did}` } : shown;
}

function tellLines(edl: EDL): ToolResult {
  const lines = linesOf(edl);
  if (lines.length === 0) return succeeded('Nothing is said in this edit, so it has no caption lines.');
  return succeeded(
    [
      `${counted(lines.length, 'caption line')}, with their times in the edited video. Two rows take ${roomOf(edl)} characters.`,
      ...lines.map((line) => `${timeOf(line)} ${toldText(line)}`),
    ].join('\n'),
  );
}

export async function runCaptions(call: Call): Promise<ToolResult> {
  const found = await findEdit(call);
  if (call.args.lines === true) return tellLines(found);
  const { edl, did } = await changeCaptions(found, call);
  return keep(edl, did);
}
