// The frame around every scene template: it hands a template its scene, and asks it for any frame in any order.
import type { VideoFormat } from '../../../shared/video/formats.ts';
import { runsRtl } from '../../../shared/language/mixed-text.ts';
import type { SlotSpec, SlotValues } from '../../../shared/video/scenes/slots.ts';
import { TEMPLATE_DEFS, type TemplateDef, type TemplateId } from '../../../shared/video/scenes/templates.ts';
import type { Box } from '../../../shared/video/footage/edl.ts';
import type { PictureSubject } from '../../../shared/video/storyboard.ts';
import type { SceneVariation } from '../../../shared/video/timeline.ts';
import { asList, asRecord, isOneOf } from '../../../shared/basics/records.ts';
import { textOf } from '../drawing/elements.ts';
import { type OverflowReport, TextFitter } from '../drawing/fitting.ts';
import { withoutMissingSigns } from '../drawing/signs.ts';
import type { StageTheme } from '../theme/stage-theme.ts';
import { bottomOf, rightOf, sceneGeometry, type SceneGeometry } from './geometry.ts';
import { besideLogo } from './logo.ts';
import { normalizeSvgPaths } from './strokes.ts';
import { settleBoxes } from './surfaces.ts';
import { areAmounts, arePrices } from './numbers.ts';
import { inSlots, withWholeNumbers } from './whole-numbers.ts';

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
  /** Nothing of its height may be cut off. */
  isHeightKept?: boolean;
  /** It has no ground of its own, as a logo has none, and stands on that of the stage. */
  isCutOut?: boolean;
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
  variant: string;
  /** The plan or the brand kit asks for this layout. */
  isPinned: boolean;
  seed: number;
  watermark: SceneVariation['watermark'];
  entrance: SceneVariation['entrance'];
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

/** How large the names and points of a scene are that stand at places of their own, in units. */
const POINT = { usual: 72, wide: 92 };

export function pointSize({ g, def }: Pick<TemplateContext, 'g' | 'def'>): number {
  return (g.o === 'landscape' && !def.chart ? POINT.wide : POINT.usual) * g.u;
}

function variantOf({ variants, upright }: TemplateDef, { variation, format }: SceneInput): string {
  if (upright && format.orientation === 'portrait' && !variation?.isPinned) return upright;
  const wanted = variation?.variant;
  return isOneOf(wanted, variants) ? wanted : variants[0];
}

function shownTexts(spec: SlotSpec, value: unknown): string[] {
  if (spec.kind === 'text') return [textOf(value)];
  if (spec.kind === 'list') return asList(value).flatMap((item) => shownTexts(spec.of, item));
  if (spec.kind !== 'group') return [];
  const values = asRecord(value);
  return Object.entries(spec.fields).flatMap(([name, field]) => shownTexts(field, values[name]));
}

function contextOf(
  def: TemplateDef,
  input: SceneInput,
  { enlarged, keepsOffLogo }: { enlarged: number; keepsOffLogo: boolean },
): TemplateContext {
  const { root, scene, theme, format, variation, durFrames, fps } = input;
  const slots = scene.slots ?? {};
  const rtl = runsRtl(
    shownTexts({ kind: 'group', fields: def.slots }, slots).join('\n'),
    theme.dir === 'rtl',
  );
  const families = Object.values(theme.fonts).map(({ family }) => family);
  const drawn = (text: string) => withWholeNumbers(withoutMissingSigns(text, families));
  const { width, height, orientation } = format;
  const whole = sceneGeometry(width, height, orientation, Math.sqrt(enlarged));
  const area = keepsOffLogo ? besideLogo(whole, def.id, theme) : whole;
  const g = { ...area, h: Math.min(area.h, (theme.subtitlesFrom ?? Infinity) - area.y) };
  return {
    root,
    slots: inSlots(slots, drawn),
    take: (input.take ?? [slots]).map((each) => inSlots(each, drawn)),
    theme: { ...theme, commas: areAmounts(slots), arePrices: arePrices(slots) },
    g,
    variant: variantOf(def, input),
    isPinned: variation?.isPinned === true,
    seed: variation?.seed ?? 1,
    watermark: variation?.watermark ?? 'center',
    entrance: variation?.entrance ?? 'bottom',
    dur: durFrames / fps,
    fitter: new TextFitter({ unit: g.plain, pieces: g.u / g.plain, type: enlarged, height: g.h }),
    rtl,
    ds: rtl ? -1 : 1,
    def,
    assetUrl: input.assetUrl ?? (() => null),
    assetSize: input.assetSize ?? (() => null),
  };
}

interface Drawn {
  built: TemplateBody;
  context: TemplateContext;
  /** No text was too long, and nothing too high. */
  hasRoom: boolean;
  /** And pieces at places of their own keep apart. */
  fits: boolean;
}

type Draw = (enlarged: number) => Drawn;

/** How much larger than usual a scene may be drawn. The bars of a chart need their room. */
const MOST_ENLARGED = { usual: 3.2, chart: 1.6 };
const HALVINGS = 4;

/** The user's own long texts may need more room than a template has. */
const SMALLEST = 0.6;

/** Draws a scene as large as its room allows: a few words fill it as well as many. */
function drawFilling(draw: Draw, most: number): Drawn {
  const drawLargest = (least: number, largest: number, isGood: (drawn: Drawn) => boolean) => {
    let drawn = draw(largest);
    if (isGood(drawn)) return drawn;
    let [low, high] = [least, largest];
    for (let round = 0; round < HALVINGS; round++) {
      const middle = (low + high) / 2;
      drawn = draw(middle);
      if (isGood(drawn)) low = middle;
      else high = middle;
    }
    return isGood(drawn) ? drawn : draw(low);
  };
  const drawn = drawLargest(1, most, ({ fits }) => fits);
  return drawn.hasRoom ? drawn : drawLargest(SMALLEST, 1, ({ hasRoom }) => hasRoom);
}

/** A picture takes the room that short texts leave. */
function hasPicture({ slots: specs }: TemplateDef, { scene }: SceneInput): boolean {
  return Object.entries(specs).some(([name, { kind }]) => kind === 'asset' && scene.slots?.[name]);
}

const PIECES = '[data-slot], .glossy:not(.passing), .ghost';
/** Of a line's height, above and below its letters, but for what keeps two texts from touching. */
const LEADING = 0.1;
/** Of the stage's height: what is left around a piece, and below them all. */
const AROUND = 0.01;
const BELOW = 0.05;

type Edges = Pick<DOMRect, 'left' | 'right' | 'top' | 'bottom'>;

/** What a piece takes: of a text, only its letters. */
function takenBy(piece: Element, around: number): Edges {
  const isText = piece.matches('[data-slot]');
  const letters = document.createRange();
  letters.selectNodeContents(piece);
  const { left, right, top, bottom } = (isText ? letters : piece).getBoundingClientRect();
  const leading = isText ? LEADING * (letters.getClientRects()[0]?.height ?? 0) : -around;
  const side = isText ? 0 : around;
  return { left: left - side, right: right + side, top: top + leading, bottom: bottom - leading };
}

const meet = (one: Edges, other: Edges) =>
  Math.min(one.right, other.right) > Math.max(one.left, other.left) &&
  Math.min(one.bottom, other.bottom) > Math.max(one.top, other.top);

/** A number's faint shadow goes where a text would stand on it: two numbers on top of each other are hard to read. */
function clearShadows(root: Element): void {
  const texts = Array.from(root.querySelectorAll('[data-slot]'), (text) => takenBy(text, 0));
  for (const shadow of root.querySelectorAll<HTMLElement>('.wm'))
    if (texts.some((text) => meet(text, shadow.getBoundingClientRect()))) shadow.style.display = 'none';
}

/** Whether pieces at places of their own keep apart, and on the stage. */
function keepApart(root: Element): boolean {
  const { left, right, bottom, height } = root.getBoundingClientRect();
  const pieces = Array.from(root.querySelectorAll(PIECES), (el) => ({
    el,
    taken: takenBy(el, AROUND * height),
  }));
  return pieces.every(
    ({ el, taken }, index) =>
      taken.left >= left &&
      taken.right <= right &&
      taken.bottom <= bottom - BELOW * height &&
      pieces.slice(index + 1).every((other) => el.contains(other.el) || !meet(taken, other.taken)),
  );
}

/** Whether a piece stands where the video has its logo. */
function meetsLogo({ built, context }: Drawn, { root, theme }: SceneInput): boolean {
  const { g, def, dur } = context;
  const { corner } = besideLogo(sceneGeometry(g.W, g.H, g.o), def.id, theme);
  if (!corner) return false;
  built.at(dur);
  const { left, top, width } = root.getBoundingClientRect();
  // The whole stage may be shown at another size.
  const scale = width / g.W;
  const logo = {
    left: left + scale * corner.x,
    right: left + scale * rightOf(corner),
    top: top + scale * corner.y,
    bottom: top + scale * bottomOf(corner),
  };
  return Array.from(root.querySelectorAll(PIECES)).some((piece) => meet(takenBy(piece, 0), logo));
}

/** `isPlaced`: its pieces stand at places of their own, where larger ones may meet. */
export function defineTemplate(
  id: TemplateId,
  body: (context: TemplateContext) => TemplateBody,
  { isPlaced = () => false }: { isPlaced?: (variant: string) => boolean } = {},
): SceneTemplate {
  const def: TemplateDef = TEMPLATE_DEFS[id];
  return {
    id,
    build(input) {
      const { root, durFrames, fps } = input;
      const drawAt = (enlarged: number, keepsOffLogo: boolean): Drawn => {
        const context = contextOf(def, input, { enlarged, keepsOffLogo });
        root.replaceChildren();
        root.dir = context.rtl ? 'rtl' : 'ltr';
        root.classList.add(`tpl-${id}`, `v-${context.variant}`);
        const built = body(context);
        const hadRoom = settleBoxes(root);
        clearShadows(root);
        normalizeSvgPaths(root);
        context.fitter.snapshot();
        if (isPlaced(context.variant)) built.at(context.dur);
        const hasRoom = hadRoom && context.fitter.measure().overflows.length === 0;
        const fits = hasRoom && (!isPlaced(context.variant) || keepApart(root));
        return { built, context, hasRoom, fits };
      };
      const isFixed = def.overlay === true || hasPicture(def, input);
      const fill = (keepsOffLogo: boolean) =>
        drawFilling(
          (enlarged) => drawAt(enlarged, keepsOffLogo),
          MOST_ENLARGED[def.chart ? 'chart' : 'usual'],
        );
      let drawn = isFixed ? drawAt(1, true) : fill(def.chart === true);
      // A logo in a corner takes no room from texts that do not reach it.
      if (!isFixed && !def.chart && meetsLogo(drawn, input)) drawn = fill(true);
      const { built, context } = drawn;
      const { fitter } = context;
      const fr = (seconds: number) => Math.round(seconds * fps);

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

/** One whose pieces always stand so. */
export function definePlaced(
  id: TemplateId,
  body: (context: TemplateContext) => TemplateBody,
): SceneTemplate {
  return defineTemplate(id, body, { isPlaced: () => true });
}
