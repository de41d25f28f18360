// `video.make`: turns the call into a request for the flow, and its outcome into what the model reads next.
import { existsSync } from 'node:fs';
import { roundTo } from '../../../../shared/basics/numbers.ts';
import { asString, isFiniteNumber, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { changedColours } from '../../../../shared/video/colour/asked-colours.ts';
import { failed } from '../../../agent/tools/failure.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import { leftOutNote, notDoneNote } from '../../video/plan/left-out.ts';
import { rearrangedNote } from '../../video/plan/rearranged.ts';
import { type MadeVideo, makeVideo, makeVideoAndWait, type MakeOptions } from '../flow/make-video.ts';
import { isSong } from '../projects/music.ts';
import { footageRoute, routeVideo, videoRequest, wholeRequest } from '../routing/video-request.ts';
import {
  badArguments,
  limitsOf,
  MAX_PATHS,
  pathArguments,
  sizeArgument,
  textArgument,
  unattendedRun,
  voiceNote,
} from './arguments.ts';
import { withPages } from './look-at-pages.ts';
import { savedLater } from './saved-later.ts';

const FOOTAGE_ENTRY = 'footage.edit';
const LONGEST_FORMAT = 12;
const [SHORTEST_SECONDS, LONGEST_SECONDS] = [3, 600];

const WHICH_FILES =
  'this video is made of the user\'s own pictures or clips. Give their paths in "media": look for them in the folder that was named, or ask which ones are meant. A video that shows none of them has "source": "request".';

/** Pictures and clips of phones and cameras that no page can show. Read as a text, one would fill the video with nonsense. */
const NOT_SHOWN = /\.(?:heic|heif|avif|tiff?|dng|avi|wmv|3gp|mpe?g)$/i;

function handOff(request: string, media: string[]): ToolResult {
  const route = footageRoute(request);
  const inApp = route.target === 'app';
  const args = { request, ...(media.length > 0 && { media }), ...(inApp && { app: route.app }) };
  const where = inApp
    ? `(it works in ${route.app}; the procedure is the "${route.skill}" skill).`
    : "(Dorvane's own editor).";
  return {
    ok: true,
    text: `This is an edit of the user's own footage, not a new generated video, so video.make does nothing here. Call ${FOOTAGE_ENTRY} ${JSON.stringify(args)} instead ${where}`,
  };
}

function formatSeconds(seconds: number): string {
  return seconds >= 90 ? `${roundTo(seconds / 60, 1)} min` : `${seconds} s`;
}

/** Nobody should hear only at the end that a video has no music. */
function soundNote({ music, storyboard }: MadeVideo): string {
  if (music) return ` ${music}.`;
  if (storyboard.scenes.some(({ vo }) => vo)) return '';
  return storyboard.scenes.some(({ t }) => t === 'clip')
    ? ' Its clips keep their own sound, with everybody about equally loud. It has no music, since none was asked for.'
    : ' It is silent, since neither music nor a voice was asked for.';
}

function subtitlesNote({ subtitled }: MadeVideo): string {
  if (subtitled === undefined) return '';
  return subtitled
    ? ' What is said has subtitles.'
    : ' It has no subtitles, because nobody was heard speaking in it: tell the user.';
}

/** Nobody who asked for 30 seconds minds 28. */
const NOTICED_SHARE = 0.1;

function lengthNote({ seconds, storyboard: { meta } }: MadeVideo): string {
  const missed = Math.abs(seconds - meta.target_sec) / meta.target_sec;
  if (!meta.length_asked || missed <= NOTICED_SHARE) return '';
  return ` ${formatSeconds(meta.target_sec)} were asked for: where that matters, tell the user, or have video.edit change what is said and shown.`;
}

/** The pictures and clips that one video has room for, and a song for its music. */
function mediaArguments(value: unknown): { media: string[]; tooMany: string } {
  const given = pathArguments(value, Infinity);
  const seen = given.filter((path) => !isSong(path));
  const media = [...seen.slice(0, MAX_PATHS), ...given.filter(isSong).slice(0, 1)];
  const tooMany = ` Only the first ${MAX_PATHS} of the ${seen.length} pictures and clips are in it: tell the user.`;
  return { media, tooMany: seen.length > MAX_PATHS ? tooMany : '' };
}

function summaryOf(made: MadeVideo): string {
  const { id, storyboard, seconds, shown, sourceLine, voice, leftOut, rearranged } = made;
  const { meta, style } = storyboard;
  const length = formatSeconds(seconds || meta.target_sec);
  const assumed = meta.assumptions?.length ? ` Assumed: ${meta.assumptions.join('; ')}.` : '';
  return (
    `Video ${id}: "${meta.title}" — ${counted(shown, 'scene')}, about ${length}, ${meta.format}, ` +
    `style ${style.preset} ${style.mode}. Made from ${sourceLine || 'what was said'}.${assumed}${lengthNote(made)}${soundNote(made)}${subtitlesNote(made)}${voice ? voiceNote(voice) : ''}${notDoneNote([...(meta.not_done ?? []), ...changedColours(style)])}${leftOutNote(leftOut)}${rearrangedNote(rearranged)}`
  );
}

export async function runMake(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const topic = asString(args.topic).trim();
  const source = textArgument(args.source).toLowerCase();
  const isLast = source === 'last';
  const request = context.task?.trim() || topic;
  if (!request)
    return badArguments('say what the video is about in "topic", or "source": "last" for the last report.');
  const { media, tooMany } = mediaArguments(args.media);
  const paths = [...(isLast ? [] : pathArguments(args.source)), ...media];
  // An invitation to an exhibition may speak of "my photos", and show none.
  const isTold = source === 'request';
  const showsNone = isTold && paths.length === 0;
  // Several clips are to be joined, which no edit of a recording does.
  const isMade = (media.length > 1 || showsNone) && footageRoute(request).target === 'in-app';
  if (routeVideo(request) === 'footage' && !isMade) return handOff(request, paths);
  // Without them the flow would look the request's own words up on the web.
  if (paths.length === 0 && !isTold && videoRequest(request)?.from === 'media')
    return badArguments(WHICH_FILES);
  const missing = paths.find((path) => !existsSync(path));
  if (missing) return failed(`${missing} does not exist`);
  const folder = paths.find((path) => statOrNull(path)?.isDirectory());
  if (folder) return badArguments(`${folder} is a folder. Give the paths of the files in it.`);
  const unseen = paths.find((path) => NOT_SHOWN.test(path));
  if (unseen)
    return failed(`a video cannot show files like ${unseen}. Saved again as JPEG or MP4, it can be shown`);

  const unattended = unattendedRun(context);
  const format = textArgument(args.format, LONGEST_FORMAT);
  const { seconds } = args;
  const hasLength = isFiniteNumber(seconds) && seconds > SHORTEST_SECONDS && seconds <= LONGEST_SECONDS;
  const { signal, progress, runId } = context;
  const options: MakeOptions = {
    request,
    topic,
    ...(isLast && { fromLast: true }),
    isTold,
    paths,
    ...(format && { format }),
    ...(hasLength && { seconds: Math.round(seconds) }),
    ...(typeof args.music === 'boolean' && { music: args.music }),
    ...(isFiniteNumber(args.music_db) && { musicDb: args.music_db }),
    ...(typeof args.voice === 'boolean' && { voiceover: args.voice }),
    ...sizeArgument(args),
    insteadOf: textArgument(args.instead_of),
    runId,
    unattended,
    signal,
    progress,
    ...limitsOf(context),
  };
  const waits = args.wait === true || (args.wait !== false && !wholeRequest(request));
  const made = waits ? await makeVideoAndWait(options) : await makeVideo(options);
  if (!made.ok) return failed(`${made.why} (video ${made.id})`);

  const summary = summaryOf(made) + tooMany;
  const { file, lacks = '' } = made;
  if (file) {
    const text = `${summary}\nSaved and verified: ${file.path}. Use this exact path for the next step.${lacks}`;
    return withPages(made.id, { ok: true, text, file });
  }
  const place = unattended
    ? 'the user gets a notification when it is ready.'
    : 'on its own card, which plays it the moment it is ready.';
  const saving = `It is being saved in the background${unattended ? '; ' : ' '}${place}`;
  const answer = savedLater(
    `${summary}\n${saving} Do not wait for it, unless a later step needs the file, which video.export gives: do what else was asked, and say so in one short sentence.`,
  );
  return withPages(made.id, answer);
}
