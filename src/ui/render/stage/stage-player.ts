// Turns a storyboard and its timeline into pictures: builds the scenes, and poses the stage for any frame.
import { clamp } from '../../../shared/basics/numbers.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { resolveFormat, type VideoFormat } from '../../../shared/video/formats.ts';
import type { VideoProject } from '../../../shared/video/project.ts';
import type { SlotValues } from '../../../shared/video/scenes/slots.ts';
import type { StoryboardScene } from '../../../shared/video/storyboard.ts';
import type { Timeline, TimelineScene } from '../../../shared/video/timeline.ts';
import { applyPose, makeEl, setStyles, textOf } from '../drawing/elements.ts';
import { easeInCubic, easeOutCubic, lerp } from '../drawing/motion.ts';
import { meets, type Rect, sceneGeometry } from '../scenes/geometry.ts';
import { cornerLogo, decodeLogo, logoGround, showsLogo } from '../scenes/logo.ts';
import { findDetails } from '../scenes/media/over-picture.ts';
import { findGrounds, isCutOut } from '../scenes/media/picture-ground.ts';
import {
  introStart,
  type SceneEvent,
  type SceneTemplate,
  type TemplateInstance,
  type Size,
} from '../scenes/template.ts';
import { sceneTemplates } from '../scenes/templates.ts';
import { loadStageFonts } from '../theme/load-fonts.ts';
import type { StageTheme } from '../theme/stage-theme.ts';
import { groundVars } from '../theme/stage-vars.ts';
import { applyStageTheme, injectStageCss, unitScale } from './stage-css.ts';

type AssetUrl = (id: string) => string | null;

/** One scene of the timeline, as it stands on the stage. */
interface SceneSlot {
  /** Equal keys mean the same picture. */
  key: string;
  ts: TimelineScene;
  layer: HTMLElement;
  /** Null when the scene could not be built. */
  inst: TemplateInstance | null;
  /** Pictures and clips move by themselves. */
  isStill: boolean;
  error?: string;
}

type SceneReport = { sceneId: string } & ReturnType<TemplateInstance['measure']>;

/** The leaving scene is gone after this share of a cross-over. */
const crossExitShare = 0.55;
/** Of a cross-over, for pictures that do not cover the stage: until when one comes, and when the one below it goes. */
const passing = { coming: 0.6, leaves: 0.4, gone: 0.75 };
/** The entering scene is not seen before this share. */
const crossDelayShare = 0.45;
/**
 * How far its own entrance has come by then, in seconds: its first words are half-way up. From its very beginning, it
 * would first show empty ground.
 */
const LEAD_SECONDS = introStart + 0.2;
/** How far the first scene has entered when the video begins. Its first frame is what people see of it in a list. */
const OPENED_SECONDS = 1.2;
/** In units. */
const ENTRANCE_TRAVEL = 50;
const EXIT_TRAVEL = 40;
const EXIT_SHRINK = 0.1;
/** How much a page of texts grows while it lasts, as pictures do: one that stands for long would look like a fault. */
const PUSH = 0.05;
const CROSS_SOUND_GAIN = 0.35;

function projectAssetSize({ assets, storyboard }: VideoProject, id: string, url: string | null): Size | null {
  const { width = 0, height = 0, face, people } = assets.find((asset) => asset.id === id) ?? {};
  const subject = storyboard.meta.subjects?.[id] ?? people;
  return width > 0 && height > 0 ? { width, height, face, subject, isCutOut: isCutOut(url) } : null;
}

/** The slots of the scenes over which the recording of one goes on. */
function takeOf(laid: readonly TimelineScene[], at: number, scenes: ReadonlyMap<string, StoryboardScene>) {
  const first = laid.findLastIndex(({ isSameTake }, index) => index <= at && !isSameTake);
  const next = laid.findIndex(({ isSameTake }, index) => index > at && !isSameTake);
  const parts = laid.slice(Math.max(0, first), next < 0 ? undefined : next);
  return parts.map(({ id }): SlotValues => scenes.get(id)?.slots ?? {});
}

function chooseFormat(project: VideoProject, { width, height, fps }: Timeline): VideoFormat {
  const ofStoryboard = resolveFormat(project.storyboard.meta.format, fps);
  const isSame = ofStoryboard.width === width && ofStoryboard.height === height;
  return isSame ? ofStoryboard : resolveFormat(`${width}x${height}`, fps);
}

export class StagePlayer {
  readonly container: HTMLElement;
  readonly stage: HTMLElement;
  readonly scenesEl: HTMLElement;
  readonly assetUrl: AssetUrl;
  readonly transparent: boolean;
  slots: SceneSlot[] = [];
  timeline: Timeline | null = null;
  format: VideoFormat | null = null;
  themeKey = '';
  #logo: { el: HTMLElement; isShownBy: (t: TimelineScene['t']) => boolean } | null = null;

  constructor(
    container: HTMLElement,
    { assetUrl, transparent = false }: { assetUrl: AssetUrl; transparent?: boolean },
  ) {
    injectStageCss(container.ownerDocument);
    this.container = container;
    this.assetUrl = assetUrl;
    this.transparent = transparent;
    this.stage = makeEl('div', transparent ? 'vs-stage vs-transparent' : 'vs-stage', container);
    if (!transparent) for (const layer of ['vs-bg', 'vs-deco', 'vs-vig']) makeEl('div', layer, this.stage);
    this.scenesEl = makeEl('div', 'vs-scenes', this.stage);
  }

  /** Scenes that stay as they were are kept. */
  async load(project: VideoProject, timeline: Timeline, theme: StageTheme): Promise<void> {
    const format = chooseFormat(project, timeline);
    this.format = format;
    this.timeline = timeline;
    setStyles(this.stage, { width: format.width, height: format.height });
    applyStageTheme(this.stage, theme, format);
    // Texts are measured in their final faces, and pictures in their final size.
    await Promise.all([
      loadStageFonts(theme, { doc: this.stage.ownerDocument }),
      theme.logo && decodeLogo(theme.logo.url),
      findGrounds(
        project.assets
          .filter(({ kind }) => kind === 'image')
          .map(({ id, path }) => ({ path, url: this.assetUrl(id) })),
      ),
      findDetails(this.#filling(project, timeline)),
    ]);

    const themeKey = JSON.stringify(theme);
    const kept = new Map(themeKey === this.themeKey ? this.slots.map((slot) => [slot.key, slot]) : []);
    this.themeKey = themeKey;
    const scenes = new Map(project.storyboard.scenes.map((scene) => [scene.id, scene]));
    const slots = timeline.scenes.flatMap((ts, index) => {
      const scene = scenes.get(ts.id);
      if (!scene) return [];
      const { width, height } = format;
      const take = takeOf(timeline.scenes, index, scenes);
      const ground = this.#groundOf(scene, index, project, theme);
      const key = JSON.stringify([
        ts.id,
        ts.t,
        scene.slots,
        ground,
        take,
        ts.variation,
        ts.dur,
        width,
        height,
        timeline.fps,
        project.storyboard.meta.subjects,
      ]);
      const old = kept.get(key);
      kept.delete(key);
      return [
        old ? Object.assign(old, { ts }) : this.#build(key, ts, { scene, take, ground }, project, theme),
      ];
    });

    const inUse = new Set(slots);
    for (const slot of this.slots) if (!inUse.has(slot)) dropSlot(slot);
    for (const { layer } of slots) this.scenesEl.append(layer);
    this.slots = slots;
    this.#keepLogo(theme, format);
    const logos = this.stage.querySelectorAll<HTMLImageElement>('img.logo');
    await Promise.all(Array.from(logos, (logo) => logo.decode().catch(() => undefined)));
  }

  /** The pictures that were asked to fill the page, under their texts. */
  #filling({ storyboard }: VideoProject, { scenes }: Timeline): string[] {
    const filling = scenes.filter(
      ({ t, variation }) => t === 'image_focus' && variation.isPinned && variation.variant === 'full_bleed',
    );
    return storyboard.scenes
      .filter(({ id }) => filling.some((scene) => scene.id === id))
      .flatMap(({ slots }) => this.assetUrl(textOf(slots.image)) ?? []);
  }

  /** The colour that a scene stands on, where that is not the stage's. */
  #groundOf(
    { t, ground, slots }: StoryboardScene,
    index: number,
    { assets }: VideoProject,
    theme: StageTheme,
  ): string | undefined {
    // It would hide the picture underneath.
    if (this.transparent) return undefined;
    // A picture or a logo has colours of its own.
    const isColourful =
      showsLogo(t, theme.logo) || assets.some(({ id }) => Object.values(slots).includes(id));
    const alternates = theme.background === 'blocks' && !theme.isPlain && index % 2 === 1 && !isColourful;
    return ground ?? logoGround(t, theme) ?? (alternates ? theme.colors.accent.mid : undefined);
  }

  /** In its corner it stays the same from the first frame to the last, but for a scene that shows it large. */
  #keepLogo(theme: StageTheme, { width, height, orientation }: VideoFormat): void {
    this.#logo?.el.remove();
    const g = sceneGeometry(width, height, orientation);
    const isOnMany = (place: Rect) => this.#changesAt(place, theme);
    const el = cornerLogo(this.stage, theme, { g, isOnMany });
    this.#logo = el && { el, isShownBy: (t) => showsLogo(t, theme.logo) };
  }

  /** Whether the stage shows pictures or other colours there. */
  #changesAt(place: Rect, { logo }: StageTheme): boolean {
    const stage = this.stage.getBoundingClientRect();
    const scale = this.stage.offsetWidth / stage.width;
    return this.slots.some(({ ts, layer }) => {
      if (showsLogo(ts.t, logo)) return false;
      const isOnPicture = Array.from(layer.querySelectorAll('.media')).some((media) => {
        const { left, top, width, height } = media.getBoundingClientRect();
        const [x, y] = [left - stage.left, top - stage.top];
        return meets(place, { x: scale * x, y: scale * y, w: scale * width, h: scale * height });
      });
      return layer.classList.contains('on-colour') || isOnPicture;
    });
  }

  #build(
    key: string,
    ts: TimelineScene,
    { ground, ...content }: { scene: StoryboardScene; take: readonly SlotValues[]; ground?: string },
    project: VideoProject,
    theme: StageTheme,
  ): SceneSlot {
    const layer = makeEl('div', 'vs-scene', this.scenesEl);
    layer.dataset.scene = ts.id;
    layer.dataset.template = ts.t;
    layer.style.visibility = 'hidden';
    const colours = ground ? groundVars(ground, theme) : {};
    for (const [name, value] of Object.entries(colours)) layer.style.setProperty(name, value);
    layer.classList.toggle('on-colour', ground !== undefined);
    try {
      const template: SceneTemplate | undefined = sceneTemplates[ts.t];
      if (!template) throw new Error(`unknown template ${ts.t}`);
      const inst = template.build({
        root: layer,
        ...content,
        theme: content.scene.ground ? { ...theme, hasAskedGround: true } : theme,
        format: this.format ?? resolveFormat(),
        variation: ts.variation,
        durFrames: ts.dur,
        fps: this.timeline?.fps ?? 30,
        assetUrl: this.assetUrl,
        assetSize: (id) => projectAssetSize(project, id, this.assetUrl(id)),
      });
      const isStill = !this.transparent && !layer.querySelector('.media');
      return { key, ts, layer, isStill, inst: ground ? { ...inst, reaches: 'everywhere' } : inst };
    } catch (error) {
      layer.replaceChildren();
      return { key, ts, layer, isStill: true, inst: null, error: errorMessage(error) };
    }
  }

  totalFrames(): number {
    return this.timeline?.totalFrames ?? 0;
  }

  setFrame(frame: number): void {
    if (!this.format) return;
    this.slots.forEach((slot, index) => {
      const { ts, layer, inst } = slot;
      const local = frame - ts.start;
      if (local < 0 || local >= ts.dur) {
        setVisibility(layer, false);
        return;
      }
      this.#poseLayer(index, frame);
      try {
        inst?.setFrame(local - this.delayOf(index));
      } catch {
        // The scene keeps the pose that it has, and the frame is drawn all the same.
      }
    });
    const showing = this.slots.find(
      ({ ts, layer }) => this.#logo?.isShownBy(ts.t) && layer.style.visibility === 'visible',
    );
    if (this.#logo) applyPose(this.#logo.el, { o: 1 - Number(showing?.layer.style.opacity ?? 0) });
  }

  /** Moves and fades a scene through the cross-overs at its two ends. */
  #poseLayer(index: number, frame: number): void {
    const { ts, layer, inst, isStill } = this.slots[index] ?? {};
    if (!ts || !layer || !this.format) return;
    const next = this.slots[index + 1]?.ts;
    // One picture passes into the next above it, and nothing shows between them. What the next may leave free goes as well.
    const reachOf = (at: number) => this.slots[at]?.inst?.reaches;
    const reach = reachOf(index);
    const [isOverPicture, isUnderPicture] = [-1, 1].map((step) => reach && reach === reachOf(index + step));
    const staysBelow = isUnderPicture && reach === 'everywhere';
    const entry = ts.crossIn > 0 ? clamp((frame - ts.start) / ts.crossIn, 0, 1) : 1;
    const exit = next && next.crossIn > 0 ? clamp((frame - next.start) / next.crossIn, 0, 1) : 0;
    // A colour is there before its words are, or they would lie over those before them.
    const fadeShare = layer.classList.contains('on-colour')
      ? crossDelayShare
      : reach === 'sides'
        ? passing.coming
        : 1;
    const entered = isOverPicture
      ? clamp(entry / fadeShare, 0, 1)
      : easeOutCubic(clamp((entry - crossDelayShare) / crossExitShare, 0, 1));
    const left =
      isUnderPicture && !staysBelow
        ? clamp((exit - passing.leaves) / (passing.gone - passing.leaves), 0, 1)
        : easeInCubic(clamp(exit / crossExitShare, 0, 1));

    const unit = unitScale(this.format);
    const sign = this.stage.dir === 'rtl' ? -1 : 1;
    const moves = inst?.reaches ? 0 : 1;
    const coming = moves * ENTRANCE_TRAVEL * unit * (1 - entered);
    const going = moves * EXIT_TRAVEL * unit * left;
    const from = ts.variation?.entrance ?? 'bottom';
    const towards = next?.variation?.entrance ?? 'bottom';
    const across = { left: -1, right: 1, bottom: 0 };
    applyPose(layer, {
      x: (across[from] * coming - across[towards] * going) * sign,
      y: (from === 'bottom' ? coming : 0) - (towards === 'bottom' ? going : 0),
      s: (1 - moves * EXIT_SHRINK * left) * (isStill ? lerp(1 - PUSH, 1, (frame - ts.start) / ts.dur) : 1),
      o: (ts.crossIn > 0 ? entered : 1) * (staysBelow ? 1 : 1 - left),
    });
    setVisibility(layer, staysBelow || left < 1);
  }

  /**
   * How many frames a scene's own entrance waits for the cross-over; below 0 it has begun before the scene does. That of
   * the first is over when the video begins.
   */
  delayOf(index: number): number {
    const fps = this.timeline?.fps ?? 30;
    const opensVideo = this.slots[index]?.ts.start === 0;
    const hasEntered = (index === 0 && opensVideo && !this.transparent) || this.slots[index]?.ts.isSameTake;
    if (hasEntered) return -Math.round(OPENED_SECONDS * fps);
    const crossIn = this.slots[index]?.ts.crossIn ?? 0;
    // A card that follows footage has nothing to cross over, and what lies over footage leaves no empty ground.
    const isMet = index > 0 ? crossIn > 0 : !this.transparent;
    return isMet ? Math.round(crossIn * crossDelayShare - LEAD_SECONDS * fps) : 0;
  }

  /** Clips run from the first frame of their scene, as their sound does. */
  async prepare(frame: number): Promise<void> {
    await Promise.all(
      this.slots.map(async ({ ts, inst }) => {
        const local = frame - ts.start;
        if (local >= 0 && local < ts.dur) await inst?.prepare?.(local);
      }),
    );
  }

  /** Sound cues by the frame of the video. */
  events(): SceneEvent[] {
    const events = this.slots.flatMap(({ ts, inst }, index): SceneEvent[] => {
      const delay = this.delayOf(index);
      const cross: SceneEvent = { f: ts.start, type: 'sweep', gain: CROSS_SOUND_GAIN, dur: ts.crossIn };
      const own = (inst?.events() ?? [])
        .filter(({ f }) => f + Math.min(0, delay) >= 0 && f + delay < ts.dur)
        .map((event) => ({ ...event, f: event.f + delay + ts.start }));
      return index > 0 && ts.crossIn > 0 ? [cross, ...own] : own;
    });
    return events.toSorted((one, other) => one.f - other.f);
  }

  errors(): { sceneId: string; error: string }[] {
    return this.slots.flatMap(({ ts, error }) => (error === undefined ? [] : [{ sceneId: ts.id, error }]));
  }

  /** Texts that are too long for their scene. */
  measure(): SceneReport[] {
    return this.slots.map(({ ts, inst }) => ({
      sceneId: ts.id,
      ...(inst?.measure() ?? { overflows: ['build'], minFont: 0 }),
    }));
  }

  /** Shrinks or grows the whole stage into a box, for looking at it. */
  fit(width: number, height: number): number {
    if (!this.format) return 1;
    const scale = Math.min(width / this.format.width, height / this.format.height);
    setStyles(this.stage, { transformOrigin: '0 0', transform: `scale(${scale})` });
    setStyles(this.container, { width: this.format.width * scale, height: this.format.height * scale });
    return scale;
  }

  destroy(): void {
    for (const slot of this.slots) dropSlot(slot);
    this.slots = [];
    this.stage.remove();
  }
}

function dropSlot({ inst, layer }: SceneSlot): void {
  inst?.destroy();
  layer.remove();
}

function setVisibility(layer: HTMLElement, visible: boolean): void {
  const wanted = visible ? 'visible' : 'hidden';
  if (layer.style.visibility !== wanted) layer.style.visibility = wanted;
}
