// Draws each graphic of an edit as numbered pictures over nothing, so that an editor can lay them over the recording.
import { mkdir, rm } from 'node:fs/promises';
import { availableParallelism } from 'node:os';
import { join } from 'node:path';
import { abortError } from '../../../../shared/basics/errors.ts';
import { sum } from '../../../../shared/basics/numbers.ts';
import { unlessAborted } from '../../../../shared/basics/time.ts';
import type { EDL } from '../../../../shared/video/footage/edl.ts';
import type { ResolvedOverlay } from '../../../../shared/video/footage/resolve-edl.ts';
import { logger } from '../../../core/log/logger.ts';
import { WorkerClient } from '../../../core/workers/client.ts';
import { graphicsPayload } from '../../footage/export/export-footage.ts';
import { windowCount } from '../../video-render/export/frame-stream.ts';
import { revokeMedia } from '../../video-render/media/grants.ts';
import { closeAll } from '../../video-render/pages/open-page.ts';
import { openRenderWindow, type RenderPage } from '../../video-render/pages/paint-page.ts';
import type { OverlaySequence } from '../timeline/neutral-timeline.ts';
import { sequenceFile } from '../timeline/notation.ts';
import type { OverlayFramesApi } from './overlay-frames.worker.ts';

const PATTERN = 'frame_%05d.png';
const FIRST = 1;

const log = logger('handoff');

type GraphicsPayload = Awaited<ReturnType<typeof graphicsPayload>>['payload'];

class OverlayRenderer {
  readonly #payload: GraphicsPayload;
  readonly #folder: string;
  readonly #worker = new WorkerClient<OverlayFramesApi>('overlay-frames');
  readonly #pages: RenderPage[] = [];
  #isClosed = false;

  constructor(payload: GraphicsPayload, folder: string) {
    this.#payload = payload;
    this.#folder = folder;
  }

  async draw(): Promise<OverlaySequence[]> {
    const { overlays } = this.#payload.resolved;
    await this.#openPages(sum(overlays.map(({ frames }) => frames)));
    const sequences: OverlaySequence[] = [];
    for (const overlay of overlays) sequences.push(...(await this.#drawOne(overlay)));
    return sequences;
  }

  /** Whatever is still being drawn fails with it. */
  async close(): Promise<void> {
    this.#isClosed = true;
    this.#worker.stop();
    await closeAll(this.#pages.map(({ win }) => win));
  }

  async #openPages(frames: number): Promise<void> {
    const { width, height } = this.#payload.resolved;
    const count = windowCount(width, height, frames, undefined, availableParallelism());
    const open = async () => {
      const page = await openRenderWindow(width, height, { isTransparent: true });
      this.#pages.push(page);
      if (this.#isClosed) await closeAll([page.win]);
    };
    await Promise.all(Array.from({ length: count }, open));
  }

  /** Gives nothing for a graphic that cannot be drawn. */
  async #drawOne(overlay: ResolvedOverlay): Promise<OverlaySequence[]> {
    const { id, frames } = overlay;
    const dir = join(this.#folder, id);
    await rm(dir, { recursive: true, force: true });
    const { width, height, fps } = this.#payload.resolved;
    const payload = { ...this.#payload, only: id };
    const spec = { kind: 'graphic', payload, width, height, fps, transparent: true } as const;
    const [facts] = await Promise.all(this.#pages.map((page) => page.load(spec)));
    if (facts && facts.errors.length > 0) {
      log.warn(`the graphic ${id} could not be built:`, facts.errors);
      return [];
    }
    await mkdir(dir, { recursive: true });
    try {
      const left = Array.from({ length: frames }, (_, at) => at).values();
      await Promise.all(this.#pages.map((page) => this.#drawOn(page, overlay, left, dir)));
    } catch (error) {
      // Half a graphic would later be taken for the whole.
      await rm(dir, { recursive: true, force: true });
      throw error;
    }
    return [{ id, dir, pattern: PATTERN, first: FIRST, count: frames }];
  }

  async #drawOn(
    page: RenderPage,
    { startFrame }: ResolvedOverlay,
    left: Iterable<number>,
    dir: string,
  ): Promise<void> {
    const { width, height } = this.#payload.resolved;
    let saving: Promise<void> = Promise.resolve();
    for (const at of left) {
      const frame = startFrame + at;
      const { bytes, isPng } = await page.capture(frame);
      // One picture is packed while the next is drawn.
      await saving;
      const file = join(dir, sequenceFile(PATTERN, FIRST + at));
      saving = this.#worker.request('saveFrame', { file, frame, bytes, isPng, width, height });
      saving.catch(() => {});
    }
    await saving;
  }
}

/** Each goes into a folder of its own, which is emptied first. Rejects when the signal fires. */
export async function renderOverlaySequence(
  edl: EDL,
  folder: string,
  signal: AbortSignal = new AbortController().signal,
): Promise<OverlaySequence[]> {
  const { payload, grants } = await graphicsPayload(edl, signal);
  if (payload.resolved.overlays.length === 0) return [];
  const renderer = new OverlayRenderer(payload, folder);
  try {
    const sequences = await unlessAborted(renderer.draw(), signal, null);
    if (!sequences) throw abortError();
    return sequences;
  } finally {
    await renderer.close();
    revokeMedia(grants);
  }
}
