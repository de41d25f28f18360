// Changes to a planned video: in words, in its look, and in its format. Each makes a new version.
import { existsSync } from 'node:fs';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { isOneOf } from '../../../../shared/basics/records.ts';
import { isSameName } from '../../../../shared/language/names.ts';
import { changedColours, withLook } from '../../../../shared/video/colour/asked-colours.ts';
import { parseFormat } from '../../../../shared/video/formats.ts';
import {
  PRESET_DEFAULT_MODE,
  PRESET_IDS,
  type Storyboard,
  type StoryboardStyle,
  type VideoMode,
} from '../../../../shared/video/storyboard.ts';
import type { VideoAsset } from '../../../../shared/video/project.ts';
import type { FootageMusic } from '../../../../shared/video/footage/edl.ts';
import type { Timeline } from '../../../../shared/video/timeline.ts';
import { logger } from '../../../core/log/logger.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import { nameChanges } from '../../video/edit/name-changes.ts';
import {
  editStoryboard,
  type Edited as EditedStoryboard,
  type MusicWish,
} from '../../video/edit/edit-storyboard.ts';
import { Unanswered } from '../../video/model/ask.ts';
import { noteVideo, readTelemetry } from '../../video/model/telemetry.ts';
import { measure } from '../../video/sources/assets.ts';
import { timelineSeconds } from '../../video/timing/fit-timeline.ts';
import { notDoneNote } from '../../video/plan/left-out.ts';
import {
  clipsOf,
  loadPlanned,
  noteIncognito,
  type PlannedVideo,
  prepareFor,
  saveVideo,
  updateLive,
} from './live-videos.ts';
import { chooseVideoMusic, isSong, ownMusic, type PickedMusic } from './music.ts';
import type { MusicLimits } from '../slots.ts';
import type { SpokenLines } from './project-files.ts';
import { recordVoice, type VoiceOutcome } from './voice.ts';

const log = logger('video');

const MAX_ALTERNATIVES = 2;

export const NO_SUCH_VIDEO = 'There is no such video.';

export type Edited =
  | ({ ok: true; did: string; voice?: VoiceOutcome } & Partial<
      Pick<EditedStoryboard, 'notDone' | 'leftOut' | 'rearranged'>
    >)
  | { ok: false; ask: string }
  | { ok: false; why: string };

export interface Restyle {
  preset?: string;
  mode?: VideoMode;
  seed?: string;
}

/** Records the lines that changed, and tells of the voice where that is news. */
async function refreshVoice(
  { voClips: earlier, folder: dir, storyboard: before }: PlannedVideo,
  storyboard: Storyboard,
  signal?: AbortSignal,
): Promise<{ voClips: SpokenLines | null; voice?: VoiceOutcome }> {
  // The change may be the first to ask for a voice.
  if (!earlier && !storyboard.scenes.some(({ vo }) => vo?.trim())) return { voClips: null };
  const isNewVoice = JSON.stringify(storyboard.meta.voice) !== JSON.stringify(before.meta.voice);
  const { lines, ...voice } = await recordVoice(storyboard, {
    dir,
    signal,
    earlier: earlier ?? {},
    isNewVoice,
  });
  const isNews = !earlier || isNewVoice || voice.missing > 0;
  return { voClips: lines, ...(isNews && { voice }) };
}

interface NewVersion {
  storyboard: Storyboard;
  /** The user's, whose numbers may be shown from now on. */
  words?: string;
  /** Null for none. Absent where it stays. */
  music?: FootageMusic | null;
  voClips?: SpokenLines | null;
  assets?: VideoAsset[];
}

/** Music that was to last to the end begins earlier in its file for a longer video, rather than anew at the end. */
function lastingMusic(music: FootageMusic, before: Timeline, after: Timeline): FootageMusic {
  const longer = timelineSeconds(after) - timelineSeconds(before);
  const { startSec = 0 } = music;
  return longer > 0 && startSec > 0 ? { ...music, startSec: Math.max(0, startSec - longer) } : music;
}

/** Gives what its length has no room for. The video stays as it was when the new version cannot be saved. */
function applyChange(
  video: PlannedVideo,
  { storyboard: given, words = '', music = video.music, assets = video.project.assets, ...voice }: NewVersion,
): string[] {
  const { project, storyboard, timeline, voClips, music: earlier, version, status } = video;
  const request = [project.request, words].filter(Boolean).join('\n');
  const clips = clipsOf({ voClips, ...voice });
  const prepared = prepareFor({ ...project, request }, given, clips);
  const { earlierMusic = [] } = video;
  if (earlier && earlier.path !== music?.path)
    video.earlierMusic = [...earlierMusic.filter(({ path }) => path !== earlier.path), earlier];
  Object.assign(video, voice, {
    storyboard: prepared.storyboard,
    timeline: prepared.timeline,
    music: music && timeline ? lastingMusic(music, timeline, prepared.timeline) : music,
    project: { ...project, request, assets, storyboard: prepared.storyboard },
    version: version + 1,
    status: { ...status },
  });
  if (status.state === 'done') updateLive(video, { state: 'ready', message: 'Changed since it was saved' });
  try {
    saveVideo(video);
  } catch (error) {
    Object.assign(video, { project, storyboard, timeline, voClips, music: earlier, version, status });
    throw error;
  }
  return prepared.leftOut;
}

const withLevel = (music: FootageMusic, louder: number): FootageMusic =>
  louder ? { ...music, louderDb: (music.louderDb ?? 0) + louder } : music;
const levelled = (louder: number) => `Made the music ${louder < 0 ? 'quieter' : 'louder'}`;

/** What it had before, and at the end what plays now. */
const songsOf = ({ music, earlierMusic = [] }: PlannedVideo) => [
  ...earlierMusic.filter(({ path }) => path !== music?.path),
  ...(music ? [music] : []),
];

/** A song that the video had, one of the user's, or one that is like the wish. */
async function otherMusic(
  video: PlannedVideo,
  { storyboard, timeline }: Pick<EditedStoryboard, 'storyboard' | 'timeline'>,
  wish: string | false,
  limits: MusicLimits,
): Promise<PickedMusic> {
  if (!wish) return { music: null, did: 'Took the music out' };
  const { music, project } = video;
  const isSpoken = storyboard.scenes.some(({ vo }) => vo);
  const known = songsOf(video).findLast(({ title = '' }) => isSameName(title, wish));
  if (known) return { music: known, did: 'Took the song that it had' };
  if (isSong(wish) && existsSync(wish) && limits.mayRead?.(wish))
    return { music: ownMusic(wish, isSpoken), did: 'Took your song' };
  const request = `${project.request}\n${wish}`;
  const picked = await chooseVideoMusic(storyboard, timeline, request, { ...limits, insteadOf: music?.path });
  limits.signal?.throwIfAborted();
  return { ...picked, music: picked.music ?? music };
}

async function musicFor(
  video: PlannedVideo,
  edited: EditedStoryboard,
  { other, louder = 0 }: MusicWish,
  limits: MusicLimits,
): Promise<PickedMusic> {
  const same = { music: video.music, did: video.music ? levelled(louder) : 'It has no music' };
  const { music, did } = other === undefined ? same : await otherMusic(video, edited, other, limits);
  return { music: music && withLevel(music, louder), did };
}

async function edit(video: PlannedVideo, change: string, limits: MusicLimits): Promise<Edited> {
  const { signal } = limits;
  noteIncognito(video);
  const { id, project, storyboard, timeline } = video;
  const { facts, assets, brand, request } = project;
  const telemetry = readTelemetry(project.dir);
  const edited = await editStoryboard(storyboard, facts, change, {
    projectId: id,
    assets,
    brand,
    request,
    signal,
    telemetry,
    timeline,
    songs: songsOf(video).flatMap(({ title }) => title ?? []),
  });
  if (!video.isPrivate) noteVideo(project.dir, telemetry);
  if (edited.ask) return { ok: false, ask: edited.ask };
  signal?.throwIfAborted();
  const { rearranged } = edited;
  const { style } = edited.storyboard;
  const isRecoloured = JSON.stringify(style.colors) !== JSON.stringify(storyboard.style.colors);
  const notDone = [...(edited.notDone ?? []), ...(isRecoloured ? changedColours(style) : [])];
  const changes = edited.did && nameChanges(storyboard, edited.storyboard);
  const picked = edited.music === undefined ? undefined : await musicFor(video, edited, edited.music, limits);
  if (!changes && !picked) return { ok: false, why: `nothing was changed.${notDoneNote(notDone)}` };
  const { voClips, voice } = await refreshVoice(video, edited.storyboard, signal);
  const outOfTime = applyChange(video, {
    storyboard: edited.storyboard,
    words: change,
    music: picked?.music,
    voClips,
  });
  const leftOut = [...new Set([...edited.leftOut, ...outOfTime])];
  // The scenes may not reach the length that was asked for, or some had to go for it.
  const notes = (video.timeline?.notes ?? []).filter((note) => !timeline?.notes.includes(note));
  const did = [...(changes ? [`Changed ${changes}`] : []), ...(picked ? [picked.did] : []), ...notes].join(
    '; ',
  );
  return { ok: true, did, voice, notDone, leftOut, rearranged };
}

export async function editVideo(id: unknown, change: string, limits: MusicLimits): Promise<Edited> {
  const video = loadPlanned(id);
  if (!video) return { ok: false, why: NO_SUCH_VIDEO };
  try {
    // Two changes at once would each start from the same version, and the later one undo the other.
    return await video.inTurn(() => edit(video, change, limits));
  } catch (error) {
    if (limits.signal?.aborted) return { ok: false, why: 'Stopped.' };
    log.warn(`${video.id}: a change of ${change.length} characters failed: ${errorMessage(error)}`);
    return {
      ok: false,
      why: error instanceof Unanswered ? error.message : 'That change could not be made this time.',
    };
  }
}

function restyled(style: StoryboardStyle, { preset, mode, seed }: Restyle): StoryboardStyle {
  const change = { ...(mode && { mode }), ...(seed && { seed }) };
  if (!isOneOf(preset, PRESET_IDS)) return withLook(style, change);
  const alts = [...new Set([style.preset, ...style.alts])].filter((other) => other !== preset);
  return withLook(style, {
    mode: PRESET_DEFAULT_MODE[preset],
    ...change,
    preset,
    alts: alts.slice(0, MAX_ALTERNATIVES),
  });
}

/** What changed, in a few words. Null when there is no such video. */
export async function restyleVideo(id: unknown, change: Restyle): Promise<string | null> {
  const video = loadPlanned(id);
  if (!video) return null;
  await video.inTurn(() => {
    noteIncognito(video);
    const { dir } = video.project;
    const telemetry = video.isPrivate ? null : readTelemetry(dir);
    if (telemetry) noteVideo(dir, telemetry, { restyles: telemetry.restyles + 1 });
    const { storyboard } = video;
    applyChange(video, { storyboard: { ...storyboard, style: restyled(storyboard.style, change) } });
  });
  if (change.preset) return `Style changed to ${change.preset}`;
  return change.mode ? `Made it ${change.mode}` : 'New colour';
}

/** How many decibels louder its music is to be, or quieter below 0. Null for a video without music. */
export async function changeMusicLevel(id: unknown, louder: number): Promise<string | null> {
  const video = loadPlanned(id);
  if (!video?.music) return null;
  await video.inTurn(() => {
    const { storyboard, music } = video;
    applyChange(video, { storyboard, music: music && withLevel(music, louder) });
  });
  return levelled(louder);
}

/** False when there is no such video, or no such format. */
export async function formatVideo(id: unknown, text: string): Promise<boolean> {
  const format = parseFormat(text);
  const video = loadPlanned(id);
  if (!video || !format) return false;
  await video.inTurn(() => {
    const { storyboard } = video;
    const { meta } = storyboard;
    if (meta.format === format) return;
    noteIncognito(video);
    applyChange(video, { storyboard: { ...storyboard, meta: { ...meta, format } } });
  });
  return true;
}

/** A picture or clip may have been saved anew since the video was. True where that makes a new version. */
export async function takeChangedFiles(id: unknown): Promise<boolean> {
  const video = loadPlanned(id);
  if (!video) return false;
  return video.inTurn(async () => {
    const { project, storyboard, status } = video;
    const isChanged = ({ path }: VideoAsset) => (statOrNull(path)?.ctimeMs ?? 0) > status.startedAt;
    if (!project.assets.some(isChanged)) return false;
    noteIncognito(video);
    const assets = await Promise.all(
      project.assets.map(async (asset) =>
        isChanged(asset) ? { ...asset, ...(await measure(asset)) } : asset,
      ),
    );
    applyChange(video, { storyboard, assets });
    return true;
  });
}
