// What the video tools read of their arguments and of the run that calls them.
import { asList, asString, isFiniteNumber, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { collapseSpaces, counted } from '../../../../shared/text/strings.ts';
import { isVideoId } from '../../../../shared/video/project.ts';
import { deskEntry } from '../../../agent/runs/desk/desk.ts';
import { scopeRefusal } from '../../../agent/safety/scope-check.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { refuse } from '../../../core/files/guard.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { latestId } from '../projects/live-videos.ts';
import type { VoiceOutcome } from '../projects/voice.ts';

export const MAX_PATHS = 12;
const LONGEST_TEXT = 400;
const LONGEST_ID = 40;
/** A drive, a network place, a folder from the root, or one from the user's home. */
const ABSOLUTE = /^(?:[a-z]:[\\/]|\\\\|[\\/~]\/?)/i;
const QUOTED = /^["']|["']$/g;

export function textArgument(value: unknown, longest = LONGEST_TEXT): string {
  return collapseSpaces(asString(value)).slice(0, longest).trim();
}

/** A list, or a single path. What is not absolute is left out. */
export function pathArguments(value: unknown, most = MAX_PATHS): string[] {
  const written = Array.isArray(value) ? asList(value) : [value];
  const texts = written
    .map((path) => asString(path).trim().replace(QUOTED, ''))
    .filter((path) => ABSOLUTE.test(path));
  return texts.slice(0, most).map(resolvePath);
}

export function videoIdOf(id: unknown, latest = latestId): string | null {
  const named = textArgument(id, LONGEST_ID);
  return isVideoId(named) ? named : latest();
}

/** Nobody watches a run that a routine or a job has started. */
export function unattendedRun({ runId = '' }: ToolContext): boolean {
  const run = deskEntry(runId)?.view;
  return Boolean(run?.taskId || run?.automation);
}

/** How large the file may be, where the user said so. */
export function sizeArgument({ max_mb: size }: UnknownRecord): { maxMb?: number } {
  return isFiniteNumber(size) && size > 0 ? { maxMb: size } : {};
}

/** The limits of the run, for what the tool opens and asks by itself. */
export function limitsOf({ bounds }: ToolContext): {
  mayRead: (path: string) => boolean;
  mayBrowse: boolean;
} {
  const named = bounds?.scopes;
  const isOutside = (path: string) =>
    named ? scopeRefusal(named.scopes, named.folderPaths, 'video.make', { source: path }) !== null : false;
  return {
    mayRead: (path) => refuse(resolvePath(path)) === null && !isOutside(path),
    mayBrowse: named?.scopes.browser !== false,
  };
}

export function badArguments(why: string): ToolResult {
  return { ok: false, text: `FAILED [BAD_ARGS]: ${why}` };
}

/** Whether a voice reads the video that was asked to have one, and why not. */
export function voiceNote({ heard, missing, why, gender, isOther }: VoiceOutcome): string {
  const whose = gender ? { female: "A woman's", male: "A man's" }[gender] : 'A';
  const only = isOther ? ', the only one for this language: tell the user' : '';
  if (missing === 0)
    return heard > 0
      ? ` ${whose} voice reads ${counted(heard, 'line')} in it${only}.`
      : ' No voice reads it, since its plan holds no line for one: video.edit can add them.';
  const lost = `${counted(missing, 'voice line')} could not be recorded${why && ` (${why.replace(/\.$/, '')})`}`;
  return heard === 0
    ? ` No voice reads it: ${lost}. Tell the user.`
    : ` ${lost}, so what is spoken there is missing or has its earlier words: tell the user.`;
}
