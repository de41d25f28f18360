// Exports: one at a time for each video, each with a card of its own on the agent's desk.
import { basename, join, parse } from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { sum } from '../../../../shared/basics/numbers.ts';
import type { AgentRun } from '../../../../shared/agent/run.ts';
import { closingInArabic, runAnswer } from '../../../../shared/agent/tasks/run-answer.ts';
import { isRtl } from '../../../../shared/language/direction.ts';
import type { VideoProject } from '../../../../shared/video/project.ts';
import type { StoryboardMeta } from '../../../../shared/video/storyboard.ts';
import type { Timeline } from '../../../../shared/video/timeline.ts';
import { platform } from '../../../../platform/current.ts';
import { fillPlaceholders, joined, said, type Said } from '../../../../shared/language/said.ts';
import { withoutCopyNumber } from '../../../abilities/files/free-name.ts';
import {
  type DeskEntry,
  deskEntries,
  deskEntry,
  isLiveEntry,
  onAgentDesk,
  setRunVideo,
  updateCard,
  withdrawCard,
} from '../../../agent/runs/desk/desk.ts';
import { inWords } from '../../../agent/runs/desk/voice.ts';
import { startWorkflow, type WorkflowContext, type WorkflowResult } from '../../../agent/runs/workflow.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { logger } from '../../../core/log/logger.ts';
import { sizeOf, statOrNull } from '../../../core/store/file-facts.ts';
import { defaultVideoPath, plainName } from '../../video-render/default-path.ts';
import { inPlaceOfFirst, isStep, keepSave, noteSteps } from '../../video-render/export/mended-save.ts';
import type { ExportResult, ExportStatus } from '../../video-render/export/request.ts';
import { EXPORT_STOPPED, lackOf, withPercent } from '../../video-render/export/status.ts';
import { fitWithin } from '../../video-render/export/size-limit.ts';
import { musicTrack } from '../../video-render/export/music-track.ts';
import { renderVideo } from '../../video-render/render-video.ts';
import { spokenWords } from '../../video-render/spoken-words.ts';
import { noteVideo, readTelemetry } from '../../video/model/telemetry.ts';
import { timelineSeconds } from '../../video/timing/fit-timeline.ts';
import { NO_SUCH_VIDEO } from './changes.ts';
import { musicLevel, noteKeptMusic, usualMusicDb } from './music.ts';
import {
  cardOf,
  type ExportOutcome,
  isPlanned,
  type LiveVideo,
  loadVideo,
  type PlannedVideo,
  savedFile,
  type SavedVideo,
  saveVideoState,
  updateLive,
} from './live-videos.ts';

const log = logger('video');

const MAKING = 'Making the video';
const NOT_SAVED = 'The video could not be saved this time.';
const LONGEST_NAME = 60;

/** In the language of the request, as the card's answer is. */
const inWordsFor = ({ request }: Pick<VideoProject, 'request'>, text: Said) =>
  runAnswer({ task: request, closing: text }, inWords);

export interface StartOptions {
  /** Nobody is watching, so a notification says when it is ready. */
  unattended?: boolean;
  /** The run that wants it. */
  runId?: string;
}

/** What a file's name says of its shape, where there is one in another. */
const SHAPE_IN_NAME = / \(\d+x\d+\)(?=\.[^./\\]*$)/;

/** A new version goes beside the last one, whose name may have been numbered because it was taken. */
function outputPath({ filePath, fileFormat, storyboard, project, isPrivate }: PlannedVideo): string {
  const { format } = storyboard.meta;
  if (filePath && fileFormat && fileFormat !== format) {
    const { dir, name, ext } = parse(withoutCopyNumber(filePath).replace(SHAPE_IN_NAME, ''));
    return join(dir, `${name} (${format.replace(':', 'x')})${ext}`);
  }
  if (filePath) {
    const unnumbered = withoutCopyNumber(filePath);
    return statOrNull(unnumbered) ? unnumbered : filePath;
  }
  const title = storyboard.meta.title || 'Dorvane video';
  if (process.env.DORVANE_VIDEO_OUT !== 'project' || isPrivate) return defaultVideoPath(title);
  return join(project.dir, `${plainName(title, LONGEST_NAME) || 'video'}.mp4`);
}

const fileAt = (path: string): SavedVideo => ({ path, name: basename(path), bytes: sizeOf(path) });

function drawCard(runId: string, video: LiveVideo): void {
  try {
    setRunVideo(runId, cardOf(video));
  } catch (error) {
    log.warn(`could not draw the video on the card: ${errorMessage(error)}`);
  }
}

/** Why an export ends whose version nobody wants any more. */
const REPLACED = new Error('a newer version takes its place');

/** In another shape or language it is one more video, beside the one that is being saved. */
const replaces = (newer: StoryboardMeta, older: StoryboardMeta) =>
  newer.format === older.format && newer.lang === older.lang;

/** True when an export of the newest version runs now, or follows the one that runs. */
export function startExport(id: unknown, options: StartOptions = {}): boolean {
  const video = loadVideo(id);
  if (!isPlanned(video) || !video.timeline) return false;
  const { running, version, storyboard } = video;
  if (running) {
    if (running.version === version) return true;
    running.next = options;
    if (replaces(storyboard.meta, running.meta)) running.controller.abort(REPLACED);
    return true;
  }
  const work = begin(video, video.timeline, options);
  void startWorkflow(
    inWordsFor(work.project, said('Making your video: {title}', { title: work.title })),
    (context) => carryOut(work, context),
    options.runId,
  );
  return true;
}

function begin(
  video: PlannedVideo,
  timeline: Timeline,
  { unattended = false, runId }: StartOptions,
): ExportWork {
  const { music, version, storyboard } = video;
  const work: ExportWork = {
    music,
    video,
    version,
    timeline,
    project: { ...video.project, storyboard },
    title: storyboard.meta.title || inWordsFor(video.project, said('your video')),
    controller: new AbortController(),
    unattended,
    runId,
    startedAt: Date.now(),
  };
  video.running = { controller: work.controller, version, meta: storyboard.meta };
  delete video.status.error;
  updateLive(video, {
    state: 'rendering',
    progress: 0,
    frame: 0,
    totalFrames: timeline.totalFrames,
    message: MAKING,
    startedAt: work.startedAt,
  });
  return work;
}

/** What an export makes. Later changes to the video leave it as it is. */
interface ExportWork {
  video: PlannedVideo;
  version: number;
  music: LiveVideo['music'];
  timeline: NonNullable<LiveVideo['timeline']>;
  project: PlannedVideo['project'];
  title: string;
  controller: AbortController;
  unattended: boolean;
  runId: string | undefined;
  startedAt: number;
}

/** Where clips mostly talk, music that came up at their end would be louder than they are. */
const UNDER_TALK_DB = 6;

function isTalk(project: VideoProject, timeline: Timeline, voiceover: boolean): boolean {
  const spokenMs = sum(spokenWords(project, timeline, voiceover).map(({ s, e }) => e - s));
  return !voiceover && spokenMs > 500 * timelineSeconds(timeline);
}

/** Nobody else wants to hear a picture come in. */
const EFFECTS_WISHED = /\b(?:sound effects?|sfx)\b|مؤثرات/i;

async function render(work: ExportWork, outPath: string, context: WorkflowContext) {
  const { video, project, timeline, controller, music } = work;
  let shown = -1;
  const onStatus = (status: ExportStatus) => {
    updateLive(video, ownStatus(video, status));
    const percent = Math.floor(status.progress * 100);
    if (percent === shown) return;
    shown = percent;
    context.status(withPercent({ ...status, message: status.message || MAKING }));
    drawCard(context.id, video);
  };
  const voiceover = timeline.scenes.some(({ vo }) => vo);
  // A change may have given the video its voice after the music.
  const usualDb = usualMusicDb(voiceover) - (isTalk(project, timeline, voiceover) ? UNDER_TALK_DB : 0);
  const gainDb = musicLevel(usualDb + (music?.louderDb ?? 0));
  const fitted = video.maxMb ? fitWithin(timeline, timelineSeconds(timeline), video.maxMb) : null;
  if (typeof fitted === 'string') return { state: 'failed', error: fitted } as const;
  const { limit, ...size } = fitted ?? {};
  try {
    const result = await renderVideo(
      {
        project,
        timeline: { ...timeline, ...size },
        outPath,
        audio: { sfx: EFFECTS_WISHED.test(project.request), voiceover },
      },
      {
        signal: controller.signal,
        onStatus,
        limit,
        ...(music && { tracks: [musicTrack({ ...music, gainDb })] }),
      },
    );
    if (result.state !== 'done' || !result.outputPath) return result;
    noteSteps(
      work.runId,
      project.assets.map(({ path }) => path),
    );
    return { ...result, outputPath: await inPlaceOfLast(work, result.outputPath, context) };
  } catch (error) {
    log.error(`${video.id}: the render threw:`, error);
    return { state: 'failed', error: NOT_SAVED } as const;
  }
}

/** What its own run mends leaves one file, and one card that says it is ready. */
async function inPlaceOfLast(
  { video, project, runId }: ExportWork,
  file: string,
  context: WorkflowContext,
): Promise<string> {
  const { format, lang } = project.storyboard.meta;
  const ids = [video.id, ...video.insteadOf];
  const place = await inPlaceOfFirst(runId, { file, of: [ids.at(-1), format, lang, video.maxMb] });
  if (place === file) return file;
  const showsLast = ({ id, video: shown }: AgentRun) =>
    id !== context.id && shown && ids.includes(shown.projectId) && shown.fileName === basename(place);
  for (const entry of deskEntries().filter(({ view }) => showsLast(view))) withdrawCard(entry);
  return place;
}

/** An export reports under an id of its own. */
function ownStatus({ id }: LiveVideo, status: ExportStatus) {
  const { state, progress, frame, totalFrames, message, error } = status;
  return { id, projectId: id, state, progress, frame, totalFrames, message, ...(error && { error }) };
}

async function carryOut(work: ExportWork, context: WorkflowContext): Promise<WorkflowResult<ExportOutcome>> {
  const { video, controller } = work;
  context.signal.addEventListener('abort', () => controller.abort(), { once: true });
  const endStep = context.step(said(MAKING));
  drawCard(context.id, video);
  const outPath = outputPath(video);
  const result = await render(work, outPath, context);
  const next = video.running?.next;
  video.running = null;

  const made = 'outputPath' in result ? (result.outputPath ?? outPath) : outPath;
  const isDone = result.state === 'done' && 'stats' in result && statOrNull(made)?.isFile() === true;
  const isReplaced = next && controller.signal.reason === REPLACED && !context.signal.aborted;
  // The newer version goes on under the same card, and whoever waits for this one gets that.
  if (isReplaced && !isDone && video.timeline) return carryOut(begin(video, video.timeline, next), context);
  const wasStopped = !isReplaced && (result.state === 'cancelled' || controller.signal.aborted);
  const ending = isDone ? succeed(work, made, result) : failExport(work, wasStopped, result.error);
  endStep(ending.outcome.ok, ending.stepError);
  drawCard(context.id, video);
  answerWaiters(work, ending.outcome);

  if (wasStopped || !next || !startExport(video.id, next)) answerLater(video, wasStopped);
  if (isDone) await announce(work, made, context);
  // Some places show a card's ending in plain words, without a page that could translate it.
  const answer = isRtl(work.project.request) ? closingInArabic(ending.result) : ending.result;
  return { ok: ending.outcome.ok, result: answer, value: ending.outcome, wasStopped };
}

/** A run that looks at its video may still mend it. Only what it leaves is said to be ready. */
async function announce(
  { runId = '', unattended, project, title }: ExportWork,
  path: string,
  { id, signal }: WorkflowContext,
): Promise<void> {
  const card = deskEntry(id);
  // Behind the run, which is what the user talks to and stops.
  if (card && isLiveEntry(deskEntry(runId))) updateCard(card, { phase: 'idle', status: said('Ready') });
  await endOfRun(runId, signal);
  if (card && isStep(path)) withdrawCard(card);
  const isReplaced = !deskEntry(id);
  if (unattended && !isReplaced) notifyReady(inWordsFor(project, said('Your video is ready')), title, path);
}

/** At once where there is no such run, or none that goes on. */
async function endOfRun(runId: string, signal: AbortSignal): Promise<void> {
  const { promise, resolve } = Promise.withResolvers<void>();
  const look = () => {
    if (signal.aborted || !isLiveEntry(deskEntry(runId))) resolve();
  };
  const unfollow = onAgentDesk(look);
  signal.addEventListener('abort', look, { once: true });
  look();
  return promise.finally(unfollow);
}

/** The video's file is worth more than the record of it. */
function keepState(video: LiveVideo): void {
  try {
    saveVideoState(video);
  } catch (error) {
    log.warn(`${video.id}: its state could not be saved: ${errorMessage(error)}`);
  }
}

interface Ending {
  outcome: ExportOutcome;
  /** What the card says. */
  result: Said;
  stepError?: string;
}

function succeed(work: ExportWork, path: string, exported: ExportResult): Ending {
  const { msPerFrame } = exported;
  const { video, version, timeline, startedAt, project } = work;
  const exportedAt = Date.now();
  Object.assign(video, {
    filePath: path,
    fileFormat: project.storyboard.meta.format,
    exportedVersion: version,
    fileVersion: video.fileVersion + 1,
    exportedAt,
  });
  updateLive(video, { state: 'done', progress: 1, message: 'Ready' });
  keepState(video);
  if (!video.isPrivate && !isIncognito())
    noteVideo(project.dir, readTelemetry(project.dir), {
      exportMs: exportedAt - startedAt,
      outcome: 'exported',
      ...(msPerFrame && { msPerFrame }),
    });
  noteKeptMusic(work.music?.path);
  const file = fileAt(path);
  const seconds = Math.round(exported.video?.seconds ?? timelineSeconds(timeline));
  const lacks = lackOf(exported);
  const result = joined([
    said('Your video is ready: {name} ({seconds} s).', { name: file.name, seconds }),
    lacks,
    silentNote(work),
    creditNote(work),
  ]);
  return { outcome: { ok: true, file, lacks: lacks && ` ${fillPlaceholders(lacks)}` }, result };
}

/** The licences ask for it, and below the video is where people look for it. */
function creditNote({ music }: ExportWork): Said | undefined {
  if (!music?.credit) return undefined;
  return said('Where you post it, write below it who made the music: {credit}', { credit: music.credit });
}

/** Lines that no voice could speak. Nobody may have read the tool's answer, which says so too. */
function silentNote({ video, project, timeline }: ExportWork): Said | undefined {
  if (!video.voClips) return undefined;
  const spoken = new Set(timeline.scenes.flatMap(({ id, vo }) => (vo ? [id] : [])));
  const silent = project.storyboard.scenes.filter(({ id, vo }) => vo?.trim() && !spoken.has(id)).length;
  if (silent === 0) return undefined;
  return silent === 1
    ? said('1 voice line could not be recorded.')
    : said('{n} voice lines could not be recorded.', { n: silent });
}

function failExport({ video }: ExportWork, wasStopped: boolean, error?: string): Ending {
  updateLive(
    video,
    wasStopped
      ? { state: 'cancelled', message: 'Stopped' }
      : { state: 'failed', message: 'Could not save the video', error: error || NOT_SAVED },
  );
  keepState(video);
  if (wasStopped)
    return {
      outcome: { ok: false, why: EXPORT_STOPPED },
      result: said('Stopped.'),
      stepError: 'Stopped',
    };
  return {
    outcome: { ok: false, why: error || NOT_SAVED },
    result: said('The video could not be saved this time. Ask again and it tries once more.'),
    stepError: error || 'The video could not be saved',
  };
}

/** Whoever waits for a newer version goes on waiting. */
function answerWaiters({ video, version }: ExportWork, outcome: ExportOutcome): void {
  const { waiters } = video;
  video.waiters = waiters.filter((waiter) => waiter.version > version);
  for (const waiter of waiters) if (waiter.version <= version) waiter.answer(outcome);
}

/** The newer version that they wait for does not follow. */
function answerLater(video: LiveVideo, wasStopped: boolean): void {
  const why = wasStopped ? EXPORT_STOPPED : NOT_SAVED;
  for (const { answer } of video.waiters.splice(0)) answer({ ok: false, why });
}

function notifyReady(title: string, body: string, path: string): void {
  const { notifications, shell } = platform();
  if (!notifications.isSupported()) return;
  const onClick = () => {
    keepSave(path);
    void shell.openPath(path).catch(() => log.warn('the finished video would not open'));
  };
  notifications.show({ title, body, onClick });
}

/** Gives the file of the version that is newest now. The export goes on when `signal` ends the wait. */
export async function waitForExport(id: unknown, signal?: AbortSignal): Promise<ExportOutcome> {
  const video = loadVideo(id);
  if (!video) return { ok: false, why: NO_SUCH_VIDEO };
  const { running, version, exportedVersion } = video;
  const saved = savedFile(video);
  if (!running)
    return saved && exportedVersion === version
      ? { ok: true, file: fileAt(saved) }
      : { ok: false, why: 'The video is not being exported.' };

  const stopped: ExportOutcome = { ok: false, why: 'Stopped.' };
  if (signal?.aborted) return stopped;
  const { promise, resolve } = Promise.withResolvers<ExportOutcome>();
  const waiter = { version, answer: resolve };
  const leave = () => {
    video.waiters = video.waiters.filter((other) => other !== waiter);
    resolve(stopped);
  };
  video.waiters.push(waiter);
  signal?.addEventListener('abort', leave, { once: true });
  return promise.finally(() => signal?.removeEventListener('abort', leave));
}

/** Stops the export that runs, if there is one. */
export function stopExport(id: string): void {
  const running = loadVideo(id)?.running;
  delete running?.next;
  running?.controller.abort();
}

/** For a video that its own run makes anew. What was saved stays until the new one is. */
export function takePlaceOf(video: LiveVideo, id: string): void {
  const earlier = loadVideo(id);
  if (!earlier || earlier === video || !video.runId || earlier.runId !== video.runId) return;
  video.insteadOf = [id, ...earlier.insteadOf];
  if (!earlier.running) return;
  stopExport(id);
  const isItsOwn = ({ view }: DeskEntry) => view.video?.projectId === id && view.video.state === 'rendering';
  for (const entry of deskEntries().filter(isItsOwn)) withdrawCard(entry);
}

/** The exported file of a video, when there is one. */
export function savedFileOf(id: string): string | null {
  const video = loadVideo(id);
  return video && savedFile(video);
}
