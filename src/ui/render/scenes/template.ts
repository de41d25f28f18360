// The frame around every scene template: it hands a template its scene, and asks it for any frame in any order.
import type { VideoFormat } from '../../../shared/video/formats.ts';
import type { SlotValues } from '../../../shared/video/scenes/slots.ts';
import { TEMPLATE_DEFS, type TemplateDef, type TemplateId } from '../../../shared/video/scenes/templates.ts';
import type { TimedWord } from '../../../shared/video/footage/caption-lines.ts';
import type { PictureSubject } from '../../../shared/video/storyboard.ts';
import type { SceneVariation } from '../../../shared/video/timeline.ts';
import { isOneOf } from '../../../shared/basics/records.ts';
import { type OverflowReport, TextFitter } from '../drawing/fitting.ts';
import type { StageTheme } from '../theme/stage-theme.ts';
import { sceneGeometry, type SceneGeometry } from './geometry.ts';
import { normalizeSvgPaths } from './strokes.ts';
import { settleBoxes } from './surfaces.ts';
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
}

interface SceneInput {
  root: HTMLElement;
  scene: { slots?: SlotValues };
  theme: StageTheme;
  format: VideoFormat;
  variation?: SceneVariation;
  durFrames: number;
  fps: number;
  assetUrl?: (id: string) => string | null;
  assetSize?: (id: string) => Size | null;
  assetWords?: (id: string) => readonly TimedWord[];
}

export interface TemplateContext {
  root: HTMLElement;
  slots: SlotValues;
  theme: StageTheme;
  g: SceneGeometry;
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
  /** What is said in a clip. */
  assetWords: (id: string) => readonly TimedWord[];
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

function contextOf(def: TemplateDef, input: SceneInput): TemplateContext {
  const { root, scene, theme, format, variation, durFrames, fps } = input;
  const rtl = theme.dir === 'rtl' || isRtlLanguage(theme.lang);
  const variant = variation?.variant;
  return {
    root,
    slots: inSlots(scene.slots ?? {}),
    theme,
    g: sceneGeometry(format.width, format.height, format.orientation),
    variant: isOneOf(variant, def.variants) ? variant : def.variants[0],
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
    assetWords: input.assetWords ?? (() => []),
    fr: (seconds) => Math.round(seconds * fps),
  };
}

export function defineTemplate(
  id: TemplateId,
  body: (context: TemplateContext) => TemplateBody,
): SceneTemplate {
  const def: TemplateDef = TEMPLATE_DEFS[id];
  return {
    id,
    build(input) {
      const { root, durFrames, fps } = input;
      const context = contextOf(def, input);
      const { fitter, fr } = context;
      root.replaceChildren();
      root.classList.add(`tpl-${id}`, `v-${context.variant}`);
      const built = body(context);
      settleBoxes(root);
      normalizeSvgPaths(root);
      fitter.snapshot();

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
