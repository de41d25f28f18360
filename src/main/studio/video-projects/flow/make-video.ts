// Carries one request for a new video from its words to a planned project, whose export then begins.
import { mkdirSync } from 'node:fs';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { utcDayKey } from '../../../../shared/basics/time.ts';
import { said, type Said } from '../../../../shared/language/said.ts';
import { collapseSpaces, listInWords } from '../../../../shared/text/strings.ts';
import { parseFormat } from '../../../../shared/video/formats.ts';
import type { Storyboard } from '../../../../shared/video/storyboard.ts';
import type { Timeline } from '../../../../shared/video/timeline.ts';
import { logger } from '../../../core/log/logger.ts';
import { loadBrandKit } from '../../video/brand/brand-kit.ts';
import { Unanswered } from '../../video/model/ask.ts';
import type { PlanEnvironment } from '../../video/model/prompts.ts';
import { spokenWords } from '../../video-render/spoken-words.ts';
import { assetKind } from '../../video/sources/assets.ts';
import type { VideoInput } from '../../video/sources/build-facts.ts';
import { factsToSidecar, writeSidecar } from '../../video/sources/sidecar.ts';
import { timelineSeconds } from '../../video/timing/fit-timeline.ts';
import { withoutPoints } from '../../video/timing/points.ts';
import { chooseVideoMusic, isSong, musicWish, ownMusic } from '../projects/music.ts';
import { startExport, takePlaceOf, waitForExport } from '../projects/exports.ts';
import {
  clipsOf,
  createLive,
  finishPlanning,
  type LiveVideo,
  noteIncognito,
  prepareFor,
  type SavedVideo,
  updateLive,
} from '../projects/live-videos.ts';
import { recordVoice, type VoiceOutcome } from '../projects/voice.ts';
import { voiceoverIn } from '../routing/details.ts';
import { videoRequest } from '../routing/video-request.ts';
import { type ChosenSource, fileName, lastSource } from './last-source.ts';
import { leanResearch, type LookUp } from './look-up.ts';
import { type PlannedProject, planVideo, writeProject } from './plan-video.ts';

const log = logger('video');

const STOPPED = 'Stopped.';
const NOT_PLANNED = 'The video could not be planned this time.';
const NOTHING_RECENT = 'There is nothing recent to make a video from. Say what it should be about.';

const isMediaFile = (path: string) => assetKind(path) !== null;

/** The first that matches decides. */
const DESTINATIONS: readonly (readonly [PlanEnvironment['destination'], RegExp])[] = [
  ['tiktok', /\btik\s*tok\b/i],
  ['reels', /\breels?\b|instagram/i],
  ['shorts', /\byoutube\s+shorts?\b|\bshorts\b/i],
  ['youtube', /\byoutube\b/i],
  ['linkedin', /\blinked\s*in\b/i],
  ['whatsapp', /\bwhats\s*app\b|واتس/i],
];

export interface MakeOptions {
  /** The user's words. */
  request: string;
  /** Whether the last report or answer is what it is made from. Without it, the words decide. */
  fromLast?: boolean;
  /** What it is about, with whatever the agent knows of it beside the user's words. */
  topic?: string;
  /** The request and the topic say all that it shows, such as the names of guests: nothing of it is looked up on the web. */
  isTold?: boolean;
  /** Absolute, and allowed to be read. A song among them is the video's music. */
  paths?: readonly string[];
  format?: string;
  seconds?: number;
  voiceover?: boolean;
  /** Whether to choose music. Where nobody says it, the words of the request decide. */
  music?: boolean;
  /** How much louder than usual the music is, in decibels. */
  musicDb?: number;
  /** How large its file may be, in megabytes. */
  maxMb?: number;
  /** The video of the same run that is not wanted any more. */
  insteadOf?: string;
  runId?: string;
  unattended?: boolean;
  signal?: AbortSignal;
  progress?: (status: Said) => void;
  /** Whether the run may open a file that it did not name. */
  mayRead: (path: string) => boolean;
  /** Whether the run may look on the web. */
  mayBrowse: boolean;
}

export interface MadeVideo {
  ok: true;
  id: string;
  storyboard: Storyboard;
  seconds: number;
  /** How many scenes it shows. Some of the storyboard's may not have fitted its length. */
  shown: number;
  /** What it was made from. */
  sourceLine: string;
  /** What was planned and is not shown. */
  leftOut: string[];
  /** What the checks added. */
  rearranged: string[];
  /** Present when a voice was asked for. */
  voice?: VoiceOutcome;
  /** Whether anybody is heard in it, where subtitles were asked for. */
  subtitled?: boolean;
  /** What became of its music; empty when none was asked for. */
  music: string;
  /** Present when the caller waited for it. */
  file?: SavedVideo;
  lacks?: string;
}

export type MakeResult = MadeVideo | { ok: false; id: string; why: string };

/** The request as it was settled from the options, or else from its words. */
interface Wishes {
  fromLast: boolean;
  topic: string;
  format: ReturnType<typeof parseFormat>;
  seconds?: number;
  voiceover: boolean;
}

/** Ends the flow with a reason that the user may read. */
class Halt extends Error {}

function settle({ request, paths = [], ...given }: MakeOptions): Wishes {
  const read = videoRequest(request);
  return {
    fromLast:
      given.fromLast ?? (paths.length === 0 && !given.isTold && !given.topic && read?.from === 'last'),
    topic: (given.topic || read?.topic || '').trim(),
    format: parseFormat(given.format ?? read?.format),
    seconds: given.seconds,
    voiceover: given.voiceover ?? voiceoverIn(withoutPoints(request)),
  };
}

function throwIfStopped({ signal }: MakeOptions): void {
  if (signal?.aborted) throw new Halt(STOPPED);
}

interface Material extends ChosenSource {
  /** What else was handed over. */
  beside?: VideoInput[];
  found?: LookUp & { topic: string };
}

/** Files, pictures and clips, and the last report where it is meant. */
function handedOver(
  { fromLast, topic }: Wishes,
  { request, paths = [], mayRead }: MakeOptions,
): ChosenSource[] {
  const last = fromLast ? lastSource(mayRead) : null;
  if (fromLast && !last && !topic) throw new Halt(NOTHING_RECENT);
  const media = paths.filter(isMediaFile);
  const [picture = ''] = media;
  const line =
    media.length === 1 ? `your file ${fileName(picture)}` : `your ${media.length} pictures and clips`;
  return [
    ...(last ? [last] : []),
    ...paths
      .filter((path) => !isMediaFile(path))
      .map((path): ChosenSource => ({ input: { kind: 'file', path }, line: `the file ${fileName(path)}` })),
    ...(media.length > 0 ? [{ input: { kind: 'media', paths: media, request }, line } as const] : []),
  ];
}

async function chooseMaterial(video: LiveVideo, wishes: Wishes, options: MakeOptions): Promise<Material> {
  const { request, signal, progress, mayBrowse } = options;
  const { topic } = wishes;
  // What the agent has found out, such as names from a letter, stands nowhere else.
  const told: VideoInput[] = options.topic ? [{ kind: 'prompt', request: options.topic }] : [];
  const [first, ...others] = handedOver(wishes, options);
  if (first) {
    const line = listInWords([first, ...others].map((each) => each.line));
    return { input: first.input, beside: [...others.map(({ input }) => input), ...told], line };
  }
  if (options.isTold) return { input: { kind: 'prompt', request }, beside: told, line: 'what you said' };

  updateLive(video, { message: 'Looking it up' });
  progress?.(said('Looking up the facts'));
  const asked = collapseSpaces(topic || request);
  const found = mayBrowse ? await leanResearch(asked, signal) : null;
  throwIfStopped(options);
  if (!found)
    return {
      input: { kind: 'prompt', request },
      beside: told,
      line: 'what you said (the web lookup did not answer)',
    };
  const { text, sources, via } = found;
  const count = sources.length > 0 ? ` (${sources.length} sources)` : '';
  return {
    input: { kind: 'research', topic: asked, text, sources },
    line: `${via} about ${topic ? asked : 'it'}${count}`,
    found: { ...found, topic: asked },
  };
}

async function plan(
  video: LiveVideo,
  { input, beside, found }: Material,
  { format, seconds, voiceover }: Wishes,
  options: MakeOptions,
): Promise<PlannedProject> {
  const { request, signal, progress } = options;
  updateLive(video, { message: 'Planning the video' });
  progress?.(said('Planning the video'));
  const words = withoutPoints(request);
  const destination = DESTINATIONS.find(([, names]) => names.test(words))?.[0];
  const planned = await planVideo(input, {
    request,
    topic: options.topic,
    env: {
      voiceover,
      ...(destination && { destination }),
      ...(format && { defaultFormat: format }),
      ...(seconds && { targetSec: seconds }),
    },
    brand: loadBrandKit(),
    projectId: video.id,
    dir: video.folder,
    beside,
    signal,
    onScene: (count) => progress?.(said('Planning the video: scene {n}', { n: count })),
  });
  const { factsMs, firstSceneMs, planMs } = planned.timings;
  log.info(`${video.id}: planned in ${planMs} ms (facts ${factsMs}, first scene ${firstSceneMs ?? '-'})`);
  noteIncognito(video);
  throwIfStopped(options);
  if (!video.isPrivate) {
    writeProject(planned);
    if (found) {
      const { topic, sources } = found;
      const info = { title: topic, sources, date: utcDayKey(Date.now()) };
      writeSidecar(video.folder, factsToSidecar(planned.project.facts, info));
    }
  }
  return planned;
}

async function addVoice(
  video: LiveVideo,
  storyboard: Storyboard,
  options: MakeOptions,
): Promise<VoiceOutcome> {
  if (!storyboard.scenes.some(({ vo }) => vo?.trim())) return { heard: 0, missing: 0, why: '' };
  updateLive(video, { message: 'Recording the voice' });
  options.progress?.(said('Recording the voice'));
  const { lines, ...voice } = await recordVoice(storyboard, {
    dir: video.folder,
    signal: options.signal,
  });
  throwIfStopped(options);
  video.voClips = lines;
  return voice;
}

async function addMusic(
  video: LiveVideo,
  { storyboard, timeline }: { storyboard: Storyboard; timeline: Timeline },
  { request, song, music: isWanted, signal, mayRead, progress }: MakeOptions & { song?: string },
): Promise<string> {
  if (song) {
    const isSpoken = timeline.scenes.some(({ vo }) => vo);
    video.music = ownMusic(song, isSpoken);
    return `Its music is your file ${fileName(song)}`;
  }
  if (!(isWanted ?? musicWish(withoutPoints(request)))) return '';
  updateLive(video, { message: 'Choosing the music' });
  progress?.(said('Choosing the music'));
  const { music, did } = await chooseVideoMusic(storyboard, timeline, request, { signal, mayRead });
  video.music = music;
  return did;
}

async function make(video: LiveVideo, given: MakeOptions): Promise<MadeVideo> {
  const { paths = [] } = given;
  const options = { ...given, paths: paths.filter((path) => !isSong(path)), song: paths.find(isSong) };
  const wishes = settle(options);
  const material = await chooseMaterial(video, wishes, options);
  const planned = await plan(video, material, wishes, options);
  const { format, voiceover } = wishes;
  const { project } = planned;
  let { timeline } = planned;
  let { storyboard } = project;
  const voice = voiceover ? await addVoice(video, storyboard, options) : undefined;

  const isOther = format !== null && storyboard.meta.format !== format;
  if (isOther) storyboard = { ...storyboard, meta: { ...storyboard.meta, format } };
  let outOfTime: string[] = [];
  if (isOther || video.voClips)
    ({ storyboard, timeline, leftOut: outOfTime } = prepareFor(project, storyboard, clipsOf(video)));
  const music = await addMusic(video, { storyboard, timeline }, options);
  if (video.music && options.musicDb) video.music.louderDb = options.musicDb;
  finishPlanning(video, { ...project, storyboard, createdAt: video.createdAt }, timeline);
  if (options.insteadOf) takePlaceOf(video, options.insteadOf);
  startExport(video.id, options);
  const seconds = Math.round(timelineSeconds(timeline));
  return {
    ok: true,
    id: video.id,
    storyboard,
    seconds,
    shown: timeline.scenes.length,
    sourceLine: material.line,
    leftOut: [...new Set([...planned.leftOut, ...outOfTime])],
    rearranged: planned.rearranged,
    ...(voice && { voice }),
    ...(storyboard.meta.subtitles && {
      subtitled: spokenWords({ ...project, storyboard }, timeline, voiceover).length > 0,
    }),
    music,
  };
}

/** Never throws. The export has begun when it answers. */
export async function makeVideo(options: MakeOptions): Promise<MakeResult> {
  const video = createLive(options.runId);
  if (options.maxMb) video.maxMb = options.maxMb;
  try {
    mkdirSync(video.folder, { recursive: true });
    return await make(video, options);
  } catch (error) {
    const why = options.signal?.aborted
      ? STOPPED
      : error instanceof Halt || error instanceof Unanswered
        ? error.message
        : NOT_PLANNED;
    if (why === NOT_PLANNED) log.error(`making the video failed: ${errorMessage(error)}`);
    updateLive(
      video,
      why === STOPPED ? { state: 'cancelled', message: why } : { state: 'failed', message: why, error: why },
    );
    return { ok: false, id: video.id, why };
  }
}

export async function makeVideoAndWait(options: MakeOptions): Promise<MakeResult> {
  const made = await makeVideo(options);
  if (!made.ok) return made;
  options.progress?.(said('Saving the video'));
  const exported = await waitForExport(made.id, options.signal);
  if (!exported.ok) return { ok: false, id: made.id, why: exported.why };
  const { file, lacks } = exported;
  return { ...made, file, lacks };
}
