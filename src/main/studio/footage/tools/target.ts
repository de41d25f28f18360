// Which edit a call works on, and what the run may do with it.
import path from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asString, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { said, type Said } from '../../../../shared/language/said.ts';
import type { EDL } from '../../../../shared/video/footage/edl.ts';
import { scopeRefusal } from '../../../agent/safety/scope-check.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { refuse } from '../../../core/files/guard.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import { pathArguments, textArgument } from '../../video-projects/tools/arguments.ts';
import { statusLine } from '../export/status-line.ts';
import type { OpeningStage } from '../opening/open-footage.ts';
import { edlFor, openForEdit } from '../plan/open-for-edit.ts';
import type { MusicLimits } from '../../video-projects/slots.ts';
import { cacheFor, saveChanged } from '../store/edl-store.ts';
import { isFetched } from '../store/fetched-music.ts';
import type { FootageCache } from '../store/footage-cache.ts';

const VIDEO_FILE = /\.(?:mp4|m4v|mov|webm|mkv|avi|3gp)$/i;
const LONGEST_ID = 40;

const STAGES: Readonly<Record<OpeningStage, Said>> = {
  reading: said('Opening the video'),
  listening: said('Listening to the video (once; it is kept for later edits)'),
  timing: said('Timing every word'),
  done: said('Opened'),
};

/** An expected failure, in the words that the model reads. */
export class Refusal extends Error {}

/** What only the user can say. */
export class Question extends Error {}

/** The call of one tool. */
export interface Call {
  tool: string;
  args: UnknownRecord;
  context: ToolContext;
}

export async function answerCall(call: Call, run: (call: Call) => Promise<ToolResult>): Promise<ToolResult> {
  try {
    return await run(call);
  } catch (error) {
    if (error instanceof Refusal) return failed(error.message);
    if (error instanceof Question) return succeeded(`ASK the user: ${error.message}`);
    throw error;
  }
}

/** The paths that a call gives under whichever name. */
export function mediaOf({ media, path: single, file }: UnknownRecord): string[] {
  const given = [media, single, file].map((paths) => pathArguments(paths));
  return given.find((paths) => paths.length > 0) ?? [];
}

/**
 * A call that names no file works on the files of an edit. They meet the rules that named ones have met already, so
 * the tool must have `path` among its paths.
 */
export function holdToFolders(edl: EDL, { tool, context }: Call): EDL {
  const named = context.bounds?.scopes;
  const { music } = edl.audio;
  const own = music && !isFetched(music.path) ? [music.path] : [];
  const pictures = edl.overlays.map(({ slots }) => asString(slots.image)).filter(Boolean);
  for (const file of [...edl.sources.map((source) => source.path), ...own, ...pictures]) {
    const reason =
      refuse(file) ?? (named && scopeRefusal(named.scopes, named.folderPaths, tool, { path: file }));
    if (reason) throw new Refusal(reason);
  }
  return edl;
}

/** What a call may read that chooses among the user's files by itself. The tool must have `path` among its paths. */
export function limitsOf({ tool, context: { bounds, signal } }: Call): MusicLimits {
  const named = bounds?.scopes;
  if (!named) return { signal };
  const { scopes, folderPaths } = named;
  return { signal, mayRead: (place) => scopeRefusal(scopes, folderPaths, tool, { path: place }) === null };
}

/** Null when there is none. */
export async function namedEdit(call: Call): Promise<EDL | null> {
  const edl = await edlFor(textArgument(call.args.id, LONGEST_ID));
  return edl && holdToFolders(edl, call);
}

/** Opens the video that the call names, or takes the edit that is open. */
export async function findEdit(call: Call): Promise<EDL> {
  const { args, context } = call;
  const video = mediaOf(args).find((file) => VIDEO_FILE.test(file));
  if (!video) {
    const edl = await namedEdit(call);
    if (edl) return edl;
    throw new Refusal(String.raw`no video is open. Pass "media": ["C:\\path\\to\\video.mp4"]`);
  }
  if (!statOrNull(video)) throw new Refusal(`there is no file at ${path.resolve(video)}`);
  const onStage = (stage: OpeningStage) => context.progress(STAGES[stage]);
  const { edl } = await openForEdit(video, { signal: context.signal, onStage }).catch((error: unknown) => {
    throw new Refusal(errorMessage(error), { cause: error });
  });
  return holdToFolders(edl, call);
}

export function transcriptOf(edl: EDL, missing = "the video's transcript could not be read"): FootageCache {
  const cache = cacheFor(edl);
  if (!cache) throw new Refusal(missing);
  return cache;
}

export async function findEditAndCache(
  call: Call,
  missing?: string,
): Promise<{ edl: EDL; cache: FootageCache }> {
  const edl = await findEdit(call);
  return { edl, cache: transcriptOf(edl, missing) };
}

/** The answer of a tool that changes the edit and saves no video. */
export function keep(edl: EDL, did: string): ToolResult {
  const line = statusLine(saveChanged(edl));
  return succeeded(`${did}. Kept in the edit; footage.export saves the video. (${line})`);
}
