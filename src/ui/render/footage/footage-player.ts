// Draws the frames of an edit of the user's own recordings: the source's picture, then cards, graphics and captions.
import { withTimeout } from '../../../shared/basics/time.ts';
import { captionTheme } from '../../../shared/video/captions/theme.ts';
import type { Box } from '../../../shared/video/footage/edl.ts';
import { lightAt } from '../../../shared/video/footage/fades.ts';
import { cropAt } from '../../../shared/video/footage/follow-face.ts';
import { recordFrameToSource, type ResolvedOverlay } from '../../../shared/video/footage/resolve-edl.ts';
import type { SourceFacts } from '../sources/registry.ts';
import { loadStageFonts } from '../theme/load-fonts.ts';
import { buildStageTheme, type StageTheme } from '../theme/stage-theme.ts';
import { drawBlurred, groundPixels } from './blurred-ground.ts';
import { CaptionLayer } from './caption-layer.ts';
import type { FootageDecoder, Rotation } from './decoder.ts';
import { drawSegmentFrame } from './draw-segment.ts';
import { openDecoder } from './open-decoder.ts';
import { type Graphics, loadGraphics, poseGraphics } from './load-graphics.ts';
import type { FootagePayload } from './overlay-storyboard.ts';

const footageLimits = { fontsMs: 12_000, openMs: 45_000 };

export interface FootageFacts extends SourceFacts {
  decoders: { id: string; kind: FootageDecoder['kind'] }[];
}

function layerIn(parent: HTMLElement): HTMLElement {
  const layer = document.createElement('div');
  layer.style.cssText = 'position: absolute; inset: 0; overflow: hidden';
  parent.append(layer);
  return layer;
}

export class FootagePlayer {
  showCaptions = true;
  preferSoftwareDecode = false;
  readonly #root: HTMLElement;
  readonly #canvas = document.createElement('canvas');
  readonly #brush: CanvasRenderingContext2D;
  readonly #cardBox: HTMLElement;
  readonly #overlayBox: HTMLElement;
  readonly #decoders = new Map<string, FootageDecoder>();
  #overlays: Graphics | undefined;
  #cards: Graphics | undefined;
  #cardSpans: readonly ResolvedOverlay[] = [];
  #captions: CaptionLayer | undefined;
  #payload: FootagePayload | undefined;
  #theme: StageTheme = buildStageTheme({});

  constructor(container: HTMLElement, width: number, height: number) {
    this.#root = layerIn(container);
    Object.assign(this.#root.style, { width: `${width}px`, height: `${height}px`, background: 'black' });
    Object.assign(this.#canvas, { width, height });
    this.#canvas.style.cssText = 'position: absolute; inset: 0; width: 100%; height: 100%';
    this.#root.append(this.#canvas);
    this.#cardBox = layerIn(this.#root);
    this.#cardBox.style.visibility = 'hidden';
    this.#overlayBox = layerIn(this.#root);
    const brush = this.#canvas.getContext('2d', { alpha: false });
    if (!brush) throw new Error('the page has no canvas to draw on');
    brush.imageSmoothingQuality = 'high';
    this.#brush = brush;
  }

  async load(payload: FootagePayload): Promise<FootageFacts> {
    this.#payload = payload;
    const { style, lang, dir, resolved } = payload;
    this.#theme = buildStageTheme(style, { lang, dir, asWritten: true });
    const fonts = await this.#loadFonts();
    await this.#openSources(payload);

    this.#cardSpans = resolved.overlays.filter(({ mode }) => mode === 'card');
    this.#overlays?.stage.destroy();
    this.#cards?.stage.destroy();
    const overlays = await loadGraphics('overlay', payload, this.#theme, this.#overlayBox);
    const cards = await loadGraphics('card', payload, this.#theme, this.#cardBox);
    this.#overlays = overlays;
    this.#cards = cards;
    this.#loadCaptions(payload);
    // The graphics may use faces that nothing had asked for before.
    await this.#loadFonts();

    const graphics = [overlays, cards].filter((made) => made !== undefined);
    return {
      totalFrames: resolved.totalFrames,
      events: graphics.flatMap(({ events }) => events).toSorted((a, b) => a.f - b.f),
      errors: graphics.flatMap(({ errors }) => errors),
      places: graphics.flatMap(({ places }) => places),
      fontsMs: fonts.ms,
      missingFonts: fonts.missing,
      decoders: Array.from(this.#decoders, ([id, { kind }]) => ({ id, kind })),
    };
  }

  async frame(frame: number): Promise<void> {
    if (!this.#payload) throw new Error('not loaded');
    const { resolved } = this.#payload;
    const drawn = Math.min(Math.max(0, frame), resolved.totalFrames - 1);
    await this.#drawSource(this.#payload, drawn);

    this.#darken(this.#payload, drawn);

    const hasCard = this.#cardSpans.some(
      ({ startFrame, frames }) => startFrame <= frame && frame < startFrame + frames,
    );
    this.#cardBox.style.visibility = hasCard ? 'visible' : 'hidden';
    await poseGraphics(this.#cards, frame, `a full-frame card did not get ready for frame ${frame}`);
    const late = `a graphic over the video did not get ready for frame ${frame}`;
    await poseGraphics(this.#overlays, frame, late);
    if (!this.#captions) return;
    this.#captions.el.style.display = this.showCaptions ? '' : 'none';
    this.#captions.setTime((frame * 1000) / resolved.fps);
  }

  /** The picture and all that lies over it. */
  #darken({ fades, resolved }: FootagePayload, frame: number): void {
    if (!fades) return;
    const frameMs = 1000 / resolved.fps;
    // The last frame is as dark as the first.
    const light = lightAt(fades, frame * frameMs, (resolved.totalFrames - 1) * frameMs);
    const { width, height } = this.#canvas;
    this.#brush.fillStyle = `rgb(0 0 0 / ${1 - light})`;
    this.#brush.fillRect(0, 0, width, height);
    for (const over of [this.#cardBox, this.#overlayBox, this.#captions?.el])
      if (over) over.style.opacity = String(light);
  }

  /** What is drawn, without the graphics and captions over it. */
  picture(times: VideoFrameInit): VideoFrame {
    return new VideoFrame(this.#canvas, { ...times, alpha: 'discard' });
  }

  /** Scales the picture into a box. Returns by how much. */
  fit(width: number, height: number): number {
    const scale = Math.min(width / this.#canvas.width, height / this.#canvas.height);
    Object.assign(this.#root.style, { transformOrigin: '0 0', transform: `scale(${scale})` });
    return scale;
  }

  destroy(): void {
    for (const decoder of this.#decoders.values()) decoder.close();
    this.#decoders.clear();
    this.#overlays?.stage.destroy();
    this.#cards?.stage.destroy();
    this.#captions?.destroy();
    this.#root.remove();
    this.#payload = undefined;
  }

  async #loadFonts(): Promise<{ missing: string[]; ms: number }> {
    const { fontsMs: limit } = footageLimits;
    try {
      return await withTimeout(loadStageFonts(this.#theme), limit, 'late');
    } catch {
      return { missing: ['(fonts did not finish loading)'], ms: limit };
    }
  }

  async #openSources({ sources, resolved }: FootagePayload): Promise<void> {
    for (const { id, url, name, fps, turn } of sources) {
      const isUsed = resolved.segments.some(({ sourceId }) => sourceId === id);
      if (!isUsed || this.#decoders.has(id)) continue;
      const { openMs } = footageLimits;
      const opened = openDecoder(url, {
        fps,
        turn,
        preferSoftware: this.preferSoftwareDecode,
      });
      const late = `the video ${name} took longer than ${openMs / 1000} s to open`;
      this.#decoders.set(id, await withTimeout(opened, openMs, late));
    }
  }

  #loadCaptions({ captions, resolved }: FootagePayload): void {
    this.#captions?.destroy();
    this.#captions = undefined;
    if (!captions.enabled || resolved.captions.length === 0) return;
    const { width, height } = this.#canvas;
    this.#captions = new CaptionLayer(this.#root, captionTheme(this.#theme, { width, height }, captions));
    this.#captions.setLines(resolved.captions);
  }

  /** For a picture that does not fill the frame. */
  #drawGround(
    picture: Awaited<ReturnType<FootageDecoder['frameAt']>>,
    rotation: Rotation,
    crop: Box,
    placed: Box,
  ): void {
    const { width, height } = this.#canvas;
    const small = Object.assign(document.createElement('canvas'), groundPixels(placed));
    const ground = Object.assign(document.createElement('canvas'), groundPixels({ w: width, h: height }));
    const brush = small.getContext('2d');
    if (!brush) return;
    drawSegmentFrame(brush, picture, rotation, crop, { x: 0, y: 0, w: small.width, h: small.height });
    if (drawBlurred(ground, small)) this.#brush.drawImage(ground, 0, 0, width, height);
  }

  async #drawSource({ resolved, reframeMode }: FootagePayload, frame: number): Promise<void> {
    const { width, height } = this.#canvas;
    const playing = recordFrameToSource(resolved.segments, frame, resolved.fps);
    const decoder = playing && this.#decoders.get(playing.segment.sourceId);
    const picture = playing && (await decoder?.frameAt(playing.sourceMs, playing.segment.inMs));
    this.#brush.fillStyle = reframeMode === 'fit' ? this.#theme.colors.bg : 'black';
    this.#brush.fillRect(0, 0, width, height);
    if (!playing || !decoder || !picture) return;
    const { crop, dest, follow = [] } = playing.segment;
    const placed = { x: dest.x * width, y: dest.y * height, w: dest.w * width, h: dest.h * height };
    const shown = cropAt(crop, follow, playing.sourceMs);
    if (reframeMode === 'fill' && dest.w * dest.h < 1)
      this.#drawGround(picture, decoder.rotation, shown, placed);
    drawSegmentFrame(this.#brush, picture, decoder.rotation, shown, placed);
  }
}
