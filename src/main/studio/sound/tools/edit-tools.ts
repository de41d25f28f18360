// `sound.spot` and `sound.music`, which read an edit of the user's recordings.
import path from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import type { EDL } from '../../../../shared/video/footage/edl.ts';
import { succeeded } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import type { MusicLimits } from '../../video-projects/slots.ts';
import { edlFor, openForEdit } from '../../footage/plan/open-for-edit.ts';
import { loadWords } from '../../footage/store/edl-store.ts';
import { type Call, holdToFolders, limitsOf, Refusal } from '../../footage/tools/target.ts';
import { pathArguments, textArgument } from '../../video-projects/tools/arguments.ts';
import { isOneOf, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { said } from '../../../../shared/language/said.ts';
import { listRoots } from '../library/library.ts';
import { cutsPerMinute } from '../music/choose.ts';
import { catalogMusic } from '../music/catalogue-music.ts';
import { makeBrief } from '../music/make-brief.ts';
import { rankMusic } from '../music/rank-music.ts';
import { contextFromTimeline, type MusicPick } from '../music/score-track.ts';
import type { MusicBrief } from '../music/words-brief.ts';
import { fmtSec } from '../ranking/pick.ts';
import { MOMENTS } from '../rules/moments.ts';
import { find, PLACES } from '../service/find.ts';
import { musicFor, spotTimeline } from '../service/service.ts';
import type { Cue, CueLayer } from '../spotting/spot.ts';
import { type SoundTimeline, timelineFromEdl } from '../spotting/timeline.ts';
import { numberArgument } from './arguments.ts';
import { briefStart, musicLine, onlineLines } from './lines.ts';

const EDIT_ID = /^f[a-z0-9]+$/i;
const USUAL_SECONDS = 60;
const NO_EDIT = 'no video is open; pass media with a video file path';

async function openVideo(video: string, call: Call): Promise<EDL> {
  if (!statOrNull(video)?.isFile()) throw new Refusal(`no such file: ${video}`);
  const { context } = call;
  context.progress(said('Opening the video (listens once, cached)'));
  const { edl } = await openForEdit(video, { signal: context.signal }).catch((error: unknown) => {
    throw new Refusal(errorMessage(error), { cause: error });
  });
  return holdToFolders(edl, call);
}

/** Null when there is none. */
async function storedEdit(id: string, call: Call): Promise<EDL | null> {
  const edl = await edlFor(id);
  return edl && holdToFolders(edl, call);
}

async function findEdit(call: Call): Promise<EDL> {
  const [video] = pathArguments(call.args.media);
  const edl = video ? await openVideo(video, call) : await storedEdit(textArgument(call.args.id, 40), call);
  if (!edl) throw new Refusal(NO_EDIT);
  return edl;
}

const timelineOf = (edl: EDL) => timelineFromEdl(edl, loadWords(edl));

/** To hundredths of a second: "0:05.25". */
function clockTime(ms: number): string {
  const hundredths = Math.round(ms / 10);
  const seconds = ((hundredths % 6000) / 100).toFixed(2).padStart(5, '0');
  return `${Math.floor(hundredths / 6000)}:${seconds}`;
}

function layerLine({ role, want, picks: [pick] }: CueLayer): string {
  if (!pick) return `   ${role}: nothing in the folders — needs ${want}`;
  const { entry, why, warn, offsetMs, gainDb } = pick;
  const reasons = why.slice(0, 2).join('; ') || 'closest by name';
  const careful = warn[0] ? ` (careful: ${warn[0]})` : '';
  return `   ${role}: ${path.basename(entry.path)} — ${reasons}; ${offsetMs} ms, ${gainDb} dB${careful}`;
}

function cueLines({ id, atMs, kind, reason, underSpeech, layers }: Cue): string[] {
  const spoken = underSpeech ? ' (under speech: lower, out of the voice band)' : '';
  return [`${id} ${clockTime(atMs)} ${MOMENTS[kind].label} — ${reason}${spoken}`, ...layers.map(layerLine)];
}

export async function runSpot(call: Call): Promise<ToolResult> {
  const { args, context } = call;
  const edl = await findEdit(call);
  const looks = args.look === true;
  context.progress(looks ? said('Watching the motion and spotting cues') : said('Spotting cues'));
  const timeline = timelineOf(edl);
  const cues = await spotTimeline(timeline, { ...limitsOf(call), ...(looks && { lookAt: edl }) });
  const named = `"${edl.name}" (${fmtSec(timeline.durationSec)})`;
  if (cues.length === 0)
    return succeeded(
      `Spotted ${named}: nothing needs designed sound — the cuts sit inside speech, and there are no graphics or big moves. That restraint is correct.`,
    );
  const isMissing = cues.some(({ layers }) => layers.some(({ picks }) => picks.length === 0));
  return succeeded(
    [
      `Cue sheet for ${named}, ${cues.length} cues (most cuts left silent on purpose):`,
      ...cues.flatMap(cueLines),
      ...(isMissing
        ? [
            "Missing layers: use sound.find with the moment to search the free catalogue and the user's sound sites.",
          ]
        : []),
    ].join('\n'),
  );
}

/** What the music is for: the edit or video that is named, or the one that is open when nothing is said. */
async function musicTarget(call: Call, target: string, what: string): Promise<EDL | null> {
  const [video] = pathArguments(call.args.for);
  if (video) return openVideo(video, call);
  if (EDIT_ID.test(target)) {
    const edl = await storedEdit(target, call);
    if (!edl) throw new Refusal(NO_EDIT);
    return edl;
  }
  return target || what ? null : storedEdit('', call);
}

/** "0:32" or "32". */
function climaxSeconds(text: string): number | undefined {
  const [, minutes, seconds] = /^(\d+):(\d{1,2})$/.exec(text) ?? [];
  if (minutes) return Number(minutes) * 60 + Number(seconds);
  return text ? numberArgument(text) : undefined;
}

function briefText(brief: MusicBrief): string {
  const { arc, climaxSec, instrumental } = brief;
  const climax = climaxSec === null ? '' : `, climax ${fmtSec(climaxSec)}`;
  const sung = instrumental ? '; instrumental (no singing under speech)' : '';
  return `${briefStart(brief)}; ${arc}${climax}${sung}.`;
}

/** Fetched, so that each has a path to lay it under a video by. */
async function freeMusic(
  words: string,
  timeline: SoundTimeline,
  brief: MusicBrief,
  { signal }: MusicLimits,
): Promise<MusicPick[]> {
  const entries = await catalogMusic(words, timeline.durationSec, signal);
  return rankMusic(entries, contextFromTimeline(timeline, brief));
}

/** What the music lies under: the edit, or talk of some length. */
function timelineUnder(
  edl: EDL | null,
  { seconds, under_speech: underSpeech }: UnknownRecord,
): SoundTimeline {
  const opened = edl && timelineOf(edl);
  const durationSec = numberArgument(seconds) || opened?.durationSec || USUAL_SECONDS;
  if (opened) return { ...opened, durationSec };
  const speech: SoundTimeline['speech'] = underSpeech === false ? [] : [[0, durationSec]];
  return { durationSec, cuts: [], words: [], speech, overlays: [] };
}

async function briefFor(
  request: string,
  timeline: SoundTimeline,
  climax: string,
  limits: MusicLimits,
): Promise<MusicBrief> {
  const { words, durationSec } = timeline;
  const transcript = words.map(({ text }) => text).join(' ');
  const made = await makeBrief(
    { request, transcript, durationSec, cutsPerMinute: cutsPerMinute(timeline) },
    limits,
  );
  return { ...made, climaxSec: climaxSeconds(climax) ?? made.climaxSec };
}

interface Elsewhere {
  request: string;
  where: string;
  timeline: SoundTimeline;
  brief: MusicBrief;
  /** Nothing of the user's own fits, so a few tracks are fetched. */
  fetches: boolean;
}

async function musicElsewhere(
  { request, where, timeline, brief, fetches }: Elsewhere,
  limits: MusicLimits,
): Promise<string[]> {
  const words = [request, ...brief.mood, ...brief.styles].filter(Boolean).join(' ') || 'instrumental';
  const found = await find({
    what: words,
    kind: 'music',
    where: isOneOf(where, PLACES) ? where : 'anywhere',
    seconds: timeline.durationSec,
    model: false,
    ...limits,
  });
  const fetched = fetches ? await freeMusic(words, timeline, brief, limits) : [];
  if (fetched.length === 0) return onlineLines(found);
  // What the user pays for may have something better.
  const paidFor = found.links.filter(({ mine }) => mine);
  return [
    'From the free library, already on this computer:',
    ...fetched.flatMap(musicLine),
    ...onlineLines({ online: [], links: paidFor }),
  ];
}

export async function runMusic(call: Call): Promise<ToolResult> {
  const { args, context } = call;
  const limits = limitsOf(call);
  const target = textArgument(args.for, 400);
  const what = textArgument(args.what, 300);
  const edl = await musicTarget(call, target, what);
  const isWords = !/[\\/]/.test(target) && !EDIT_ID.test(target);
  const request = what || (isWords ? target : '');
  const timeline = timelineUnder(edl, args);

  context.progress(said('Reading the mood and the pace'));
  const subject = request || edl?.name || 'background music';
  const brief = await briefFor(subject, timeline, textArgument(args.climax, 10), limits);
  const picks = await musicFor(timeline, brief, limits);
  const where = textArgument(args.where, 10);
  const elsewhere =
    where === 'mine'
      ? []
      : await musicElsewhere({ request, where, timeline, brief, fetches: picks.length === 0 }, limits);
  const none =
    (await listRoots()).length > 0 ? "No track in the user's folders fits." : 'No music folders added yet.';
  return succeeded(
    [
      briefText(brief),
      ...(picks.length > 0 ? ["From the user's folders:", ...picks.flatMap(musicLine)] : [none]),
      ...elsewhere,
      "To use one in Dorvane's editor: footage.audio with music = the path (then music_level = the bed level).",
    ].join('\n'),
  );
}
