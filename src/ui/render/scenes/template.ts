// The frame around every scene template: it hands a template its scene, and asks it for any frame in any order.
import type { VideoFormat } from '../../../shared/video/formats.ts';
import type { SlotValues } from '../../../shared/video/scenes/slots.ts';
import { TEMPLATE_DEFS, type TemplateDef, type TemplateId } from '../../../shared/video/scenes/templates.ts';
import type { Box } from '../../../shared/video/footage/edl.ts';
import type { PictureSubject } from '../../../shared/video/storyboard.ts';
import type { SceneVariation } from '../../../shared/video/timeline.ts';
import { isOneOf } from '../../../shared/basics/records.ts';
import { type OverflowReport, TextFitter } from '../drawing/fitting.ts';
import type { StageTheme } from '../theme/stage-theme.ts';
import { sceneGeometry, type SceneGeometry } from './geometry.ts';
import { besideLogo } from './logo.ts';
import { normalizeSvgPaths } from './strokes.ts';
import { settleBoxes } from './surfaces.ts';
import { areAmounts } from './numbers.ts';
import { inSlots } from './whole-numbers.ts';

type CueType = 'pop' | 'tick' | 'whoosh' | 'sweep' | 'thunk' | 'riser' | 'impact';

/** A sound that a scene asks for, in seconds from its start. */
interface Cue {
  t: number;
  type: CueType;
  gain?: number;
  dur?: number;
}

/** The same in frames. */
export interface SceneEvent {
  f: number;
  type: CueType;
  gain?: number;
  dur?: number;
}

export interface Size {
  width: number;
  height: number;
  /** Where across a picture lies what matters of it. The rest may be cut off. */
  subject?: PictureSubject;
  /** The face that a clip shows most, in shares of its picture. */
  face?: Box;
}

interface SceneInput {
  root: HTMLElement;
  scene: { slots?: SlotValues };
  take?: readonly SlotValues[];
  theme: StageTheme;
  format: VideoFormat;
  variation?: SceneVariation;
  durFrames: number;
  fps: number;
  assetUrl?: (id: string) => string | null;
  assetSize?: (id: string) => Size | null;
}

export interface TemplateContext {
  root: HTMLElement;
  slots: SlotValues;
  /** The slots of all scenes over which one recording goes on, these among them. They share a layout. */
  take: readonly SlotValues[];
  theme: StageTheme;
  g: SceneGeometry;
  /** How much larger its units are than usual. */
  enlarged: number;
  variant: string;
  /** The brand kit asks for this layout. */
  isPinned: boolean;
  seed: number;
  watermark: SceneVariation['watermark'];
  entrance: SceneVariation['entrance'];
  fps: number;
  durFrames: number;
  /** In seconds. */
  dur: number;
  fitter: TextFitter;
  rtl: boolean;
  /** Which way the reader reads: 1, or -1 from right to left. */
  ds: 1 | -1;
  def: TemplateDef;
  assetUrl: (id: string) => string | null;
  /** How large a picture is, in its own pixels; null where that is not known. */
  assetSize: (id: string) => Size | null;
  /** Seconds to frames. */
  fr: (seconds: number) => number;
}

export interface TemplateBody {
  /**
   * Poses everything for a moment of the scene, in seconds; before 0 everything stands at its start. Several windows
   * draw one scene, each some of its frames, so the pose follows from `t` alone.
   */
  at(t: number): void;
  events(): Cue[];
  /** Where its picture ends at the edge of the stage, so that it would show its own if the scene moved. */
  reaches?: 'sides' | 'everywhere';
  /** Resolves when the media of that moment can be seen. */
  prepare?(t: number): Promise<void>;
  destroy?(): void;
}

export interface TemplateInstance {
  measure(): OverflowReport;
  setFrame(frame: number): void;
  events(): SceneEvent[];
  reaches?: TemplateBody['reaches'];
  prepare?(frame: number): Promise<void>;
  destroy(): void;
}

export interface SceneTemplate {
  id: TemplateId;
  build(input: SceneInput): TemplateInstance;
}

/** When the first thing of every scene begins to enter. */
export const introStart = 0.12;

const RTL_LANGUAGE = /^(?:ar|fa|ur|he|ps|sd|ug|yi)\b/i;

function isRtlLanguage(code: string): boolean {
  return RTL_LANGUAGE.test(code);
}

/**
 * Most people watch on a phone, where smaller points and labels are hard to read: `type` is in units, and `most` how much
 * larger than usual a scene may be drawn for them.
 */
const READABLE = { type: 72, most: 1.6 };
/** A wide video is smaller there, and its lines have room to grow. The labels of a chart would meet. */
const READABLE_WIDE = { type: 92, most: 2 };
const LEAST_ENLARGED = 1.1;
/** How much larger its points must become for it. */
const LEAST_GAIN = 1.05;

const readableFor = ({ g, def }: Pick<TemplateContext, 'g' | 'def'>) =>
  g.o === 'landscape' && !def.chart ? READABLE_WIDE : READABLE;

/** How large the points of a scene are drawn where they have room. */
export function pointSize(context: Pick<TemplateContext, 'g' | 'def'>): number {
  return readableFor(context).type * context.g.u;
}

function variantOf({ variants }: TemplateDef, { variation }: SceneInput): string {
  const wanted = variation?.variant;
  return isOneOf(wanted, variants) ? wanted : variants[0];
}

function contextOf(def: TemplateDef, input: SceneInput, enlarged: number): TemplateContext {
  const { root, scene, theme, format, variation, durFrames, fps } = input;
  const rtl = theme.dir === 'rtl' || isRtlLanguage(theme.lang);
  const g = besideLogo(sceneGeometry(format.width, format.height, format.orientation), theme);
  return {
    root,
    slots: inSlots(scene.slots ?? {}),
    take: (input.take ?? [scene.slots ?? {}]).map(inSlots),
    theme: { ...theme, commas: areAmounts(scene.slots ?? {}) },
    g: { ...g, u: enlarged * g.u },
    enlarged,
    variant: variantOf(def, input),
    isPinned: variation?.isPinned === true,
    seed: variation?.seed ?? 1,
    watermark: variation?.watermark ?? 'center',
    entrance: variation?.entrance ?? 'bottom',
    fps,
    durFrames,
    dur: durFrames / fps,
    fitter: new TextFitter(),
    rtl,
    ds: rtl ? -1 : 1,
    def,
    assetUrl: input.assetUrl ?? (() => null),
    assetSize: input.assetSize ?? (() => null),
    fr: (seconds) => Math.round(seconds * fps),
  };
}

interface Drawn {
  built: TemplateBody;
  context: TemplateContext;
  /** No text was too long, and nothing too high. */
  fits: boolean;
}

type Draw = (enlarged: number) => Drawn;

/** Draws a scene with few points larger, for as long as they have room and, unless they `mayWrap`, need no more lines. */
function drawReadable(draw: Draw, mayWrap: boolean): Drawn {
  const usual = draw(1);
  const { fitter } = usual.context;
  const [size, lines] = [fitter.groupSize, fitter.lines()];
  let enlarged = usual.fits ? Math.min(readableFor(usual.context).most, pointSize(usual.context) / size) : 1;
  if (enlarged < LEAST_ENLARGED) return usual;
  usual.built.destroy?.();
  for (; enlarged >= LEAST_ENLARGED; enlarged = (1 + enlarged) / 2) {
    const larger = draw(enlarged);
    const drawn = larger.context.fitter;
    if (larger.fits && drawn.groupSize > LEAST_GAIN * size && (mayWrap || drawn.lines() <= lines))
      return larger;
    larger.built.destroy?.();
  }
  return draw(1);
}

/** `hasPoints`: for layouts in rows or columns, where larger pieces cannot meet. `mayWrap`: they are whole phrases. */
export function defineTemplate(
  id: TemplateId,
  body: (context: TemplateContext) => TemplateBody,
  {
    hasPoints = () => false,
    mayWrap = false,
  }: { hasPoints?: (variant: string) => boolean; mayWrap?: boolean } = {},
): SceneTemplate {
  const def: TemplateDef = TEMPLATE_DEFS[id];
  return {
    id,
    build(input) {
      const { root, durFrames, fps } = input;
      const draw: Draw = (enlarged) => {
        const context = contextOf(def, input, enlarged);
        root.replaceChildren();
        root.classList.add(`tpl-${id}`, `v-${context.variant}`);
        const built = body(context);
        const hadRoom = settleBoxes(root);
        normalizeSvgPaths(root);
        context.fitter.snapshot();
        return { built, context, fits: hadRoom && context.fitter.measure().overflows.length === 0 };
      };
      const { built, context } = hasPoints(variantOf(def, input)) ? drawReadable(draw, mayWrap) : draw(1);
      const { fitter, fr } = context;

      const onFrames = ({ t, type, gain, dur }: Cue): SceneEvent => ({
        f: fr(t),
        type,
        ...(gain !== undefined && { gain }),
        ...(dur !== undefined && { dur: fr(dur) }),
      });
      return {
        measure: () => fitter.measure(),
        setFrame: (frame) => built.at(frame / fps),
        events: () =>
          built
            .events()
            .map(onFrames)
            .filter(({ f }) => f >= 0 && f < durFrames),
        reaches: built.reaches,
        ...(built.prepare && { prepare: async (frame: number) => built.prepare?.(frame / fps) }),
        destroy() {
          built.destroy?.();
          root.replaceChildren();
        },
      };
    },
  };
}
