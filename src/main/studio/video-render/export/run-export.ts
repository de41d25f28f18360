// Turns a source of frames and some sounds into a checked MP4 file. Hidden pages draw, one more encodes, and this side
// carries the frames over in order and keeps the files.
import { mkdir, stat, writeFile } from 'node:fs/promises';
import { availableParallelism } from 'node:os';
import path from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { randomLetters } from '../../../../shared/basics/ids.ts';
import { roundTo } from '../../../../shared/basics/numbers.ts';
import { asRecord, asString, isFiniteNumber } from '../../../../shared/basics/records.ts';
import type {
  FromEncoder,
  Grab,
  SoundEvent,
  ToEncoder,
} from '../../../../shared/video-render/port-messages.ts';
import type { AppWindow } from '../../../../platform/windows.ts';
import { logger } from '../../../core/log/logger.ts';
import { revokeMedia } from '../media/grants.ts';
import { type EncoderPage, openEncoderWindow } from '../pages/encoder-page.ts';
import { closeAll, lossOf } from '../pages/open-page.ts';
import { openRenderWindow, type RenderPage } from '../pages/paint-page.ts';
import { PortInbox } from '../pages/port-inbox.ts';
import { enterActive } from './active.ts';
import { creditsFor } from './credits.ts';
import { FrameStream, windowCount } from './frame-stream.ts';
import { OutputFiles } from './output-files.ts';
import { Recordings } from './recordings.ts';
import type { ExportOptions, ExportRequest, ExportResult, ExportStats, ExportStatus } from './request.ts';
import { lowered } from './size-limit.ts';
import { FileSender, sendSounds } from './sound-files.ts';
import { StatusReporter } from './status.ts';
import { drawingMessage } from './time-left.ts';

const STARTED_LIMIT_MS = 180_000;
const FINISHED_LIMIT_MS = 300_000;
const VERIFIED_LIMIT_MS = 600_000;
/** What the number of pages is reckoned by until the source tells its length. */
const USUAL_FRAMES = 300;

/** A file may come out larger than its rates promise. */
const TOO_LARGE = 'the file came out larger than it may be';
const MOST_TRIES = 3;

const log = logger('video export');

class Cancelled extends Error {
  constructor() {
    super('cancelled');
  }
}

function newExportId(): string {
  return `vx-${Date.now().toString(36)}-${randomLetters(5)}`;
}

function emptyStats(): ExportStats {
  return {
    windows: 0,
    audio: null,
    lostTracks: 0,
    loadMs: 0,
    fontsMs: 0,
    missingFonts: [],
    sourceErrors: [],
    places: new Map(),
    framesMs: 0,
    captureMsEach: 0,
    msPerFrame: 0,
    finishMs: 0,
    verifyMs: 0,
    totalMs: 0,
    bytes: 0,
    grabs: [],
  };
}

function isSoundEvent(value: unknown): value is SoundEvent {
  const { f, type } = asRecord(value);
  return typeof f === 'number' && typeof type === 'string';
}

class ExportRun {
  readonly id: string;
  readonly stats = emptyStats();
  readonly reporter: StatusReporter;
  readonly #request: ExportRequest;
  readonly #files: OutputFiles;
  readonly #windows: AppWindow[] = [];
  readonly #began = performance.now();
  /** Pages may still be opening when the export fails. */
  #openings: Promise<RenderPage>[] = [];
  readonly #recordings = new Recordings();
  #encoder: EncoderPage | undefined;
  #inbox: PortInbox | undefined;
  /** Told of each frame that the encoder has taken. */
  #onTaken: (frame: number) => void = () => {};
  #isAborted = false;

  constructor(request: ExportRequest, { onStatus }: ExportOptions) {
    this.id = newExportId();
    this.#request = request;
    this.#files = new OutputFiles(request.outPath, (message) => this.#inbox?.fail(message), request.beside);
    const now = Date.now();
    this.reporter = new StatusReporter(
      {
        id: this.id,
        projectId: request.projectId ?? '',
        state: 'rendering',
        progress: 0,
        frame: 0,
        totalFrames: request.totalFrames ?? 0,
        message: 'Getting ready',
        runId: request.runId,
        startedAt: now,
        updatedAt: now,
        credits: creditsFor(request.audio),
      },
      onStatus,
    );
  }

  /** Ends every wait of the export at once. */
  readonly abort = (): void => {
    if (this.#isAborted) return;
    this.#isAborted = true;
    this.#encoder?.port.post({ t: 'abort' }).catch(() => {});
    this.#inbox?.fail(new Cancelled().message);
  };

  async run(): Promise<void> {
    try {
      await this.#make();
    } catch (error) {
      this.#tellFailure(error);
    }
    this.stats.totalMs = this.#elapsed();
  }

  async cleanUp(): Promise<void> {
    await this.#files.cleanUp();
    await this.#recordings.close();
    this.#inbox?.close();
    this.#encoder?.port.close();
    await Promise.allSettled(this.#openings);
    await closeAll(this.#windows);
  }

  async #make(): Promise<void> {
    const { width, height } = this.#request;
    this.#check();
    if (width % 2 || height % 2) throw new Error(`the size must be even (${width}×${height})`);
    this.#log(`start ${this.#request.kind} ${width}x${height}@${this.#request.fps}`);
    await this.#files.open();
    this.reporter.tell({ message: 'Getting ready' });

    const inbox = await this.#openEncoder();
    const count = await (this.#request.isPlain ? this.#encodePlain(inbox) : this.#encodeDrawn(inbox));
    await this.#finish(inbox);
    await this.#verify(inbox, count);
  }

  async #encodeDrawn(inbox: PortInbox): Promise<number> {
    const pages = await this.#openPages(inbox);
    const { count, events } = await this.#loadSource(inbox, pages);
    await this.#startEncoder(inbox, count, events);
    await this.#drawFrames(inbox, pages, count);
    return count;
  }

  async #encodePlain(inbox: PortInbox): Promise<number> {
    const { payload, totalFrames = 0 } = this.#request;
    this.reporter.tell({ message: 'Mixing the sound' });
    await this.#startEncoder(inbox, totalFrames, []);
    const began = performance.now();
    this.#onTaken = (frame) => this.#tellFrame(frame + 1, totalFrames, began);
    await Promise.all([
      inbox.next('drawn', FINISHED_LIMIT_MS),
      this.#send({ t: 'draw', payload, totalFrames }),
    ]);
    this.#noteFrames(began, totalFrames);
    return totalFrames;
  }

  #tellFrame(frame: number, count: number, began: number): void {
    const elapsed = performance.now() - began;
    this.reporter.progress({
      state: 'rendering',
      frame,
      progress: (0.9 * frame) / count,
      msPerFrame: Math.round(elapsed / frame),
      message: drawingMessage(frame, count, elapsed),
    });
  }

  #noteFrames(began: number, count: number): void {
    this.stats.framesMs = Math.round(performance.now() - began);
    this.stats.msPerFrame = roundTo(this.stats.framesMs / count, 1);
    this.#log('frames drawn');
    this.#check();
  }

  async #openEncoder(): Promise<PortInbox> {
    const encoder = (this.#encoder = await openEncoderWindow());
    this.#windows.push(encoder.win);
    const inbox = (this.#inbox = new PortInbox(encoder.port, (message) => this.#hear(message)));
    this.#failWith(lossOf(encoder.win, 'the encoding page was lost'));
    this.#check();
    this.#log('encoder window');
    return inbox;
  }

  async #openPages(inbox: PortInbox): Promise<RenderPage[]> {
    const { width, height, totalFrames, windows } = this.#request;
    const count = windowCount(width, height, totalFrames || USUAL_FRAMES, windows, availableParallelism());
    this.#openings = Array.from({ length: count }, async () => {
      const page = await openRenderWindow(width, height);
      this.#windows.push(page.win);
      return page;
    });
    const pages = await inbox.orFailure(Promise.all(this.#openings));
    this.#check();
    this.stats.windows = count;
    this.#log(`${count} paint windows`);
    return pages;
  }

  async #loadSource(inbox: PortInbox, pages: readonly RenderPage[]) {
    const { kind, payload, width, height, fps, totalFrames } = this.#request;
    const spec = { kind, payload, width, height, fps };
    const [facts] = await inbox.orFailure(Promise.all(pages.map((page) => page.load(spec))));
    const count = totalFrames || facts?.totalFrames || 0;
    if (count < 1) throw new Error('there is nothing to export (zero frames)');
    this.stats.loadMs = this.#elapsed();
    this.stats.fontsMs = facts?.fontsMs ?? 0;
    this.stats.missingFonts = facts?.missingFonts ?? [];
    this.stats.sourceErrors = facts?.errors ?? [];
    const places = (facts?.places ?? []).map(asRecord);
    this.stats.places = new Map(
      places.map(({ id, where, ms }) => [
        asString(id),
        { where: asString(where), ...(isFiniteNumber(ms) && { ms }) },
      ]),
    );
    this.#log(`source loaded, ${count} frames`);
    this.reporter.tell({ totalFrames: count, message: 'Mixing the sound' });
    this.#check();
    return { count, events: (facts?.events ?? []).filter(isSoundEvent) };
  }

  async #startEncoder(inbox: PortInbox, totalFrames: number, events: SoundEvent[]): Promise<void> {
    const { width, height, fps, audio: sounds, limit } = this.#request;
    const rates = limit && { rates: limit.rates };
    const audio = await inbox.orFailure(sendSounds(sounds, events, this.#sender, this.#recordings));
    const [answer] = await Promise.all([
      inbox.next('started', STARTED_LIMIT_MS),
      this.#send({ t: 'start', width, height, fps, totalFrames, ...rates, audio }),
    ]);
    await this.#recordings.close();
    this.stats.encoder = answer.video;
    this.stats.audio = answer.audio;
    for (const name of answer.audio?.silentClips ?? [])
      this.stats.sourceErrors.push({ error: `the sound of ${name} could not be read` });
    const unsent = (sounds?.tracks?.length ?? 0) - (audio?.tracks.length ?? 0);
    this.stats.lostTracks = unsent + (answer.audio?.unheard ?? 0);
    this.#log(`encoder started ${JSON.stringify(answer.video)} ${JSON.stringify(answer.audio)}`);
    this.#check();
    this.reporter.tell({ state: 'rendering', message: 'Drawing the frames' });
  }

  async #drawFrames(inbox: PortInbox, pages: readonly RenderPage[], count: number): Promise<void> {
    const { width, height } = this.#request;
    const began = performance.now();
    const stream = new FrameStream({
      pages,
      count,
      pictureBytes: width * height * 4,
      check: () => this.#check(),
      send: this.#send,
      onSent: (frame) => this.#tellFrame(frame, count, began),
    });
    this.#onTaken = (frame) => stream.hear(frame);
    await inbox.orFailure(stream.run());
    this.stats.captureMsEach = roundTo(stream.captureMs / count, 1);
    this.#noteFrames(began, count);
    await this.#dismiss(pages);
    this.#check();
  }

  async #finish(inbox: PortInbox): Promise<void> {
    this.reporter.tell({ state: 'encoding', progress: 0.92, message: 'Finishing the file' });
    const began = performance.now();
    await Promise.all([inbox.next('finished', FINISHED_LIMIT_MS), this.#send({ t: 'end' })]);
    await this.#files.close();
    this.stats.finishMs = Math.round(performance.now() - began);
    this.#log('stream finished');
    this.#check();
  }

  async #verify(inbox: PortInbox, frames: number): Promise<void> {
    const { width, height, fps, limit, grabFrames: grab = [] } = this.#request;
    this.reporter.tell({ state: 'verifying', progress: 0.96, message: 'Checking the video' });
    const began = performance.now();
    const bytes = await inbox.orFailure(this.#sender.send(this.#files.partPath));
    const audio = this.stats.audio !== null;
    const [{ problems, grabs }] = await Promise.all([
      inbox.next('verified', VERIFIED_LIMIT_MS),
      this.#send({ t: 'verify', bytes, width, height, fps, frames, audio, grab }),
    ]);
    this.stats.verifyMs = Math.round(performance.now() - began);
    this.#log(`checked ${problems.join('; ') || 'ok'}`);
    this.#check();
    this.stats.grabs = await this.#saveGrabs(grabs);
    if (problems.length > 0)
      throw new Error(`the finished video did not pass its check: ${problems.join('; ')}`);
    this.stats.bytes = (await stat(this.#files.partPath)).size;
    if (limit && this.stats.bytes > limit.maxBytes) throw new Error(TOO_LARGE);
    const outputPath = await this.#files.publish();
    this.reporter.tell({
      state: 'done',
      progress: 1,
      frame: frames,
      outputPath,
      video: { width, height, fps, seconds: frames / fps },
      msPerFrame: this.stats.msPerFrame,
      message: 'Your video is ready',
    });
  }

  async #saveGrabs(grabs: readonly Grab[]): Promise<string[]> {
    const { grabDir } = this.#request;
    if (!grabDir) return [];
    await mkdir(grabDir, { recursive: true });
    return Promise.all(
      grabs.map(async ({ frame, jpeg }) => {
        const file = path.join(grabDir, `frame-${String(frame).padStart(5, '0')}.jpg`);
        await writeFile(file, jpeg);
        return file;
      }),
    );
  }

  /** What the encoding page says unasked. */
  #hear(message: FromEncoder): void {
    if (message.t === 'ack') this.#onTaken(message.f);
    if (message.t === 'read') void this.#recordings.answer(message).then(this.#send);
    if (message.t !== 'data') return;
    if (!(message.bytes instanceof Uint8Array)) throw new Error('the encoder sent data that is not bytes');
    this.#files.write(message.bytes, message.position);
  }

  async #dismiss(pages: readonly RenderPage[]): Promise<void> {
    const windows = pages.map(({ win }) => win);
    for (const window of windows) this.#windows.splice(this.#windows.indexOf(window), 1);
    await closeAll(windows);
  }

  readonly #send = async (message: ToEncoder): Promise<void> => {
    await this.#encoder?.port.post(message);
  };
  readonly #sender = new FileSender(this.#send);

  #failWith(loss: Promise<never>): void {
    loss.catch((error: unknown) => this.#inbox?.fail(errorMessage(error)));
  }

  #check(): void {
    if (this.#isAborted) throw new Cancelled();
    if (this.#inbox?.error) throw new Error(this.#inbox.error);
  }

  #tellFailure(error: unknown): void {
    if (this.#isAborted || error instanceof Cancelled)
      return this.reporter.tell({ state: 'cancelled', message: 'Stopped' });
    const reason = this.#inbox?.error || errorMessage(error);
    // Pages that still draw stop at their next frame.
    this.#inbox?.fail(reason);
    this.reporter.tell({
      state: 'failed',
      message: `The video could not be made: ${reason}`,
      error: reason,
    });
  }

  #elapsed(): number {
    return Math.round(performance.now() - this.#began);
  }

  #log(step: string): void {
    log.info(`${this.id} ${step} +${this.#elapsed()}ms`);
  }
}

/** Never throws for an export that goes wrong: its status says "failed" or "cancelled". */
export async function runExport(request: ExportRequest, options: ExportOptions = {}): Promise<ExportResult> {
  const { grants = [], ...job } = request;
  let { limit } = request;
  const onStatus = (status: ExportStatus) => {
    if (status.error !== TOO_LARGE) options.onStatus?.(status);
  };
  try {
    for (let tries = 1; ; tries++) {
      const result = await runOnce({ ...job, limit }, { ...options, onStatus });
      if (!limit || result.error !== TOO_LARGE || tries === MOST_TRIES) return result;
      limit = lowered(limit, result.stats.bytes);
    }
  } finally {
    revokeMedia(grants);
  }
}

async function runOnce(request: ExportRequest, options: ExportOptions): Promise<ExportResult> {
  const run = new ExportRun(request, options);
  const { promise: ended, resolve: end } = Promise.withResolvers<void>();
  const leave = enterActive(run.id, run.abort, ended);
  const { signal } = options;
  if (signal?.aborted) run.abort();
  signal?.addEventListener('abort', run.abort, { once: true });
  try {
    await run.run();
  } finally {
    leave();
    signal?.removeEventListener('abort', run.abort);
    await run.cleanUp().catch((error: unknown) => log.warn('an export left something behind:', error));
    end();
  }
  return { ...run.reporter.status, stats: run.stats };
}
