// The videos that this run of the program has made or touched, each with its plan, its version and its export.
import { basename } from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { type InTurn, oneAtATime } from '../../../../shared/basics/in-turn.ts';
import type { VideoCard } from '../../../../shared/agent/run.ts';
import type { FootageMusic } from '../../../../shared/video/footage/edl.ts';
import {
  BUSY_STATES,
  isVideoId,
  type VideoJobStatus,
  type VideoProject,
} from '../../../../shared/video/project.ts';
import type { Storyboard, StoryboardMeta } from '../../../../shared/video/storyboard.ts';
import type { Timeline, VoiceClip } from '../../../../shared/video/timeline.ts';
import { logger } from '../../../core/log/logger.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { type Prepared, prepare } from '../../video/plan/prepare.ts';
import { newProjectId } from '../../video/project-id.ts';
import { timelineSeconds } from '../../video/timing/fit-timeline.ts';
import { openPrivateFolder } from './private-folders.ts';
import {
  isStored,
  newestStoredId,
  projectDir,
  readProject,
  readState,
  saveProject,
  type SavedState,
  saveState,
  type SpokenLines,
} from './project-files.ts';

const log = logger('video');

export interface SavedVideo {
  path: string;
  name: string;
  bytes: number;
}

export type ExportOutcome =
  /** `lacks` is a sentence with a blank before it, or nothing. */
  { ok: true; file: SavedVideo; lacks?: string } | { ok: false; why: string };

interface RunningExport {
  controller: AbortController;
  /** The version that it makes. */
  version: number;
  /** Of that version. */
  meta: StoryboardMeta;
  /** Set when a newer version is to follow. */
  next?: { unattended?: boolean; runId?: string };
}

export interface LiveVideo extends Omit<SavedState, 'voClips' | 'music'> {
  readonly id: string;
  readonly createdAt: number;
  /** Null while it is planned. */
  project: VideoProject | null;
  storyboard: Storyboard | null;
  timeline: Timeline | null;
  /** Null when no voice was asked for. A line that could not be recorded is missing. */
  voClips: SpokenLines | null;
  /** Null when none was asked for, or none was found. */
  music: FootageMusic | null;
  running: RunningExport | null;
  /** Callers that wait for the export of a version. */
  waiters: { version: number; answer: (outcome: ExportOutcome) => void }[];
  /** Incognito has touched it, so its project lives in memory only. */
  isPrivate: boolean;
  /** Where its voice clips lie. */
  folder: string;
  /** The videos that its run no longer wants, now that there is this one: the last one first. */
  insteadOf: readonly string[];
  readonly inTurn: InTurn;
}

/** A video that has been planned. */
export type PlannedVideo = LiveVideo & { project: VideoProject; storyboard: Storyboard };

const videos = new Map<string, LiveVideo>();

function blankStatus(id: string, runId?: string): VideoJobStatus {
  const now = Date.now();
  return {
    id,
    projectId: id,
    state: 'planning',
    progress: 0,
    frame: 0,
    totalFrames: 0,
    message: 'Starting',
    ...(runId && { runId }),
    startedAt: now,
    updatedAt: now,
  };
}

function keep(video: Pick<LiveVideo, 'id' | 'createdAt' | 'folder'> & Partial<LiveVideo>): LiveVideo {
  const live: LiveVideo = {
    project: null,
    storyboard: null,
    timeline: null,
    voClips: null,
    music: null,
    running: null,
    waiters: [],
    isPrivate: false,
    insteadOf: [],
    inTurn: oneAtATime(),
    version: 1,
    exportedVersion: null,
    filePath: null,
    fileVersion: 0,
    exportedAt: null,
    status: blankStatus(video.id, video.runId),
    ...video,
  };
  videos.set(live.id, live);
  return live;
}

/** A video that is about to be planned. Two that begin in one millisecond get two names. */
export function createLive(runId?: string): LiveVideo {
  let createdAt = Date.now();
  while (videos.has(newProjectId(createdAt)) || isStored(newProjectId(createdAt))) createdAt++;
  const id = newProjectId(createdAt);
  const isPrivate = isIncognito();
  const folder = isPrivate ? openPrivateFolder() : projectDir(id);
  return keep({ id, createdAt, folder, isPrivate, ...(runId && { runId }) });
}

/** Call before a video changes: what changes in incognito is kept in memory only, from then on. */
export function noteIncognito(video: LiveVideo): void {
  if (video.isPrivate || !isIncognito()) return;
  video.isPrivate = true;
  video.folder = openPrivateFolder();
}

export function updateLive({ status }: LiveVideo, patch: Partial<VideoJobStatus>): void {
  Object.assign(status, patch, { updatedAt: Date.now() });
}

/** The clips as the timing takes them. */
export function clipsOf({ voClips }: Pick<LiveVideo, 'voClips'>): ReadonlyMap<string, VoiceClip> | undefined {
  if (!voClips) return undefined;
  return new Map(Object.entries(voClips).map(([id, { path, durSec }]) => [id, { path, durSec }]));
}

/** Checks and times a new storyboard of a project. */
export function prepareFor(
  { id, facts, brand, request }: VideoProject,
  storyboard: Storyboard,
  voClips: ReadonlyMap<string, VoiceClip> | undefined,
): Prepared {
  return prepare(storyboard, facts, { projectId: id, brand, request, voClips });
}

/** The program may have stopped in the middle of planning or of an export. */
function settledStatus({ status, version, exportedVersion, filePath }: SavedState): VideoJobStatus {
  if (!BUSY_STATES.includes(status.state)) return status;
  const isExported = exportedVersion === version && filePath;
  return { ...status, state: isExported ? 'done' : 'ready', message: '' };
}

function loadStored(id: string): LiveVideo | null {
  const project = readProject(id);
  if (!project) return null;
  const saved = readState(id);
  const { voClips = null, music = null, ...state } = saved ?? {};
  const video = keep({
    ...state,
    id,
    createdAt: project.createdAt,
    folder: project.dir,
    project,
    storyboard: project.storyboard,
    voClips,
    music,
    status: saved ? settledStatus(saved) : { ...blankStatus(id), state: 'ready', message: '' },
  });
  try {
    const { storyboard, timeline } = prepareFor(project, project.storyboard, clipsOf(video));
    Object.assign(video, { storyboard, timeline });
  } catch (error) {
    log.warn(`${id}: the saved storyboard did not prepare: ${errorMessage(error)}`);
  }
  return video;
}

/** Null for a bad id, and for a project that is missing or damaged. */
export function loadVideo(id: unknown): LiveVideo | null {
  if (!isVideoId(id)) return null;
  return videos.get(id) ?? loadStored(id);
}

export function loadPlanned(id: unknown): PlannedVideo | null {
  const video = loadVideo(id);
  return isPlanned(video) ? video : null;
}

export function isPlanned(video: LiveVideo | null): video is PlannedVideo {
  return Boolean(video?.project && video.storyboard);
}

export function finishPlanning(video: LiveVideo, project: VideoProject, timeline: Timeline): void {
  noteIncognito(video);
  Object.assign(video, { project, timeline, storyboard: project.storyboard });
  updateLive(video, { state: 'ready', message: 'Planned', totalFrames: timeline.totalFrames });
  saveVideo(video);
}

/** Holds for its later versions too. */
export function limitVideo(id: string, maxMb?: number): void {
  const video = loadVideo(id);
  if (!video || !maxMb) return;
  video.maxMb = maxMb;
  saveVideoState(video);
}

/** Writes the project and its state, unless incognito has touched it. */
export function saveVideo(video: LiveVideo): void {
  const { project, isPrivate } = video;
  if (!project || isPrivate || isIncognito()) return;
  saveProject(project);
  saveVideoState(video);
}

export function saveVideoState(video: LiveVideo): void {
  if (!video.project || video.isPrivate || isIncognito()) return;
  const { version, exportedVersion, filePath, fileVersion, exportedAt, status, runId } = video;
  const { fileFormat, voClips, music, earlierMusic, maxMb } = video;
  saveState(video.id, {
    version,
    exportedVersion,
    filePath,
    fileVersion,
    exportedAt,
    status,
    ...(fileFormat && { fileFormat }),
    ...(runId && { runId }),
    ...(voClips && { voClips }),
    ...(music && { music }),
    ...(earlierMusic && { earlierMusic }),
    ...(maxMb && { maxMb }),
  });
}

function newestOf(candidates: LiveVideo[]): string | null {
  const newest = candidates.sort((one, other) => other.createdAt - one.createdAt)[0];
  return newest?.id ?? newestStoredId();
}

/** The newest one, which is what "the video" means. */
export function latestId(): string | null {
  return newestOf([...videos.values()]);
}

/** What "the video" means to a change: planning that failed or was stopped has left nothing to work on. */
export function latestToChange(): string | null {
  return newestOf(
    [...videos.values()].filter(({ project, status }) => project || status.state === 'planning'),
  );
}

/** The exported file, when it is still there. */
export function savedFile({ filePath }: LiveVideo): string | null {
  return filePath && statOrNull(filePath)?.isFile() ? filePath : null;
}

/** What the agent card draws. */
export function cardOf(video: LiveVideo): VideoCard {
  const { id, status, timeline, fileVersion, exportedVersion, version } = video;
  const { state, progress, message } = status;
  const file = state === 'done' && exportedVersion === version ? savedFile(video) : null;
  return {
    kind: 'video',
    projectId: id,
    state,
    progress,
    message,
    fileName: file && basename(file),
    fileVersion,
    ...(timeline && {
      seconds: Math.round(timelineSeconds(timeline)),
      width: timeline.width,
      height: timeline.height,
    }),
  };
}

export function forgetVideos(): void {
  videos.clear();
}
