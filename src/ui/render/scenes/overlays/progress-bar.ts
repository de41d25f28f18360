// How far the video has played.
import { asList, asRecord } from '../../../../shared/basics/records.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { applyPose, makeBox, numberOf, setStyles, textOf } from '../../drawing/elements.ts';
import { easeOutBack, easeOutCubic, lerp, progressAt } from '../../drawing/motion.ts';
import { startSide, unitsFor } from '../geometry.ts';
import { exitFactor, popIn, shineSweep } from '../moves.ts';
import { type Glossy, makeGlossy } from '../surfaces.ts';
import { defineTemplate, type TemplateContext } from '../template.ts';
import { fittedText } from '../text.ts';
import { overlayRoot } from './placement.ts';

const MOST_CHAPTERS = 8;
const FILL = 'linear-gradient(to bottom, var(--acc-hi), var(--acc-mid) 55%, var(--acc-low))';

interface Chapter {
  label: string;
  at: number;
  /** Its place among the chapters that were given. */
  slot: number;
}

interface Track {
  fill: HTMLElement;
  from: number;
  to: number;
}

function readChapters(chapters: unknown): Chapter[] {
  return asList(chapters)
    .map(asRecord)
    .map(({ label, at }, slot) => ({ label: textOf(label), at: clamp(numberOf(at), 0, 1), slot }))
    .filter(({ label }) => label !== '')
    .toSorted((one, other) => one.at - other.at)
    .slice(0, MOST_CHAPTERS);
}

function makeTrack(
  context: TemplateContext,
  parent: Element,
  { width, height, from = 0, to = 1 }: { width: number; height: number; from?: number; to?: number },
  { background = 'rgb(255 255 255 / 35%)', fill = FILL } = {},
): Track {
  const track = makeBox(parent, '', {
    flex: 'none',
    overflow: 'hidden',
    width,
    height,
    borderRadius: height,
    background,
  });
  const filled = makeBox(track, '', {
    height: '100%',
    background: fill,
    transformOrigin: `${startSide(context)} center`,
  });
  return { fill: filled, from, to };
}

/** One track, or one for each chapter. */
function makeTracks(context: TemplateContext, root: Element, chapters: readonly Chapter[]): Track[] {
  const { g, variant } = context;
  const isCut = variant === 'segmented' && chapters.length > 0;
  const height = (variant === 'segmented' ? 12 : 10) * g.u;
  const gap = 10 * g.u;
  const row = makeBox(root, '', { display: 'flex', gap, width: g.w });
  if (!isCut) return [makeTrack(context, row, { width: g.w, height })];
  const bounds = [...new Set([0, ...chapters.map(({ at }) => at)])].filter((at) => at < 1);
  const room = g.w - gap * (bounds.length - 1);
  return bounds.map((from, index) => {
    const to = bounds[index + 1] ?? 1;
    return makeTrack(context, row, { width: Math.max(8 * g.u, room * (to - from)), height, from, to });
  });
}

function namePill(
  context: TemplateContext,
  row: Element,
  text: string,
  slot: string,
  isOver: boolean,
): Glossy {
  const { g } = context;
  const pill = makeGlossy(row, 'pill', isOver ? 'el' : '', { width: 'max-content' });
  if (isOver) setStyles(pill.el, { top: 0, [startSide(context)]: 0 });
  setStyles(pill.content, { padding: `${8 * g.u}px ${20 * g.u}px` });
  const max = unitsFor(context, 26, 24, 22);
  const label = fittedText(context, pill.content, text, {
    cls: 't-lbl',
    slot,
    width: 0.6 * g.w,
    max,
    min: 16 * g.u,
    lines: 1,
  });
  setStyles(label, { width: 'max-content', whiteSpace: 'nowrap', color: 'var(--acc-ink, white)' });
  return pill;
}

/** A bar inside a pill at the bottom, with the label before it. */
function makeBottomPill(
  context: TemplateContext,
  root: HTMLElement,
  label: string,
): { pill: Glossy; track: Track } {
  const { g } = context;
  setStyles(root, { display: 'flex', justifyContent: 'center' });
  const pill = makeGlossy(root);
  setStyles(pill.content, {
    display: 'flex',
    alignItems: 'center',
    gap: 22 * g.u,
    padding: `${16 * g.u}px ${30 * g.u}px`,
  });
  if (label) {
    const max = unitsFor(context, 32, 30, 28);
    const text = fittedText(context, pill.content, label, {
      cls: 't-lbl',
      slot: 'label',
      width: 0.5 * g.w,
      max,
      min: 18 * g.u,
      lines: 1,
    });
    setStyles(text, { width: 'max-content', whiteSpace: 'nowrap', color: 'var(--acc-ink, white)' });
  }
  const size = { width: unitsFor(context, 300, 360, 300), height: 14 * g.u };
  const track = makeTrack(context, pill.content, size, {
    background: 'rgb(255 255 255 / 30%)',
    fill: 'white',
  });
  setStyles(root, { top: g.y + g.h - (pill.el.offsetHeight || 80 * g.u) });
  return { pill, track };
}

function poseChapters(pills: readonly Glossy[], chapters: readonly Chapter[], t: number, dur: number): void {
  const played = clamp(t / dur, 0, 1);
  const current = Math.max(
    0,
    chapters.findLastIndex(({ at }) => at <= played),
  );
  pills.forEach(({ el }, index) => {
    const progress = progressAt(t, Math.max(0.05, (chapters[index]?.at ?? 0) * dur), 0.4);
    applyPose(el, {
      s: lerp(0.6, 1, easeOutBack(progress)),
      o: index === current ? easeOutCubic(Math.min(1, 2.5 * progress)) : 0,
    });
  });
}

export const progressBar = defineTemplate('progress_bar', (context) => {
  const { g, slots, variant } = context;
  const dur = Math.max(0.1, context.dur);
  const label = textOf(slots.label);
  const chapters = readChapters(slots.chapters);
  const root = overlayRoot(context, { left: g.x, top: 0.55 * g.y, width: g.w });
  const bottom = variant === 'pill_bottom' ? makeBottomPill(context, root, label) : null;
  const tracks = bottom ? [bottom.track] : makeTracks(context, root, chapters);

  const names =
    chapters.length > 0
      ? chapters.map(({ label: name, slot }) => ({ name, slot: `chapters.${slot}.label` }))
      : label
        ? [{ name: label, slot: 'label' }]
        : [];
  const row =
    bottom || names.length === 0 ? null : makeBox(root, '', { position: 'relative', marginTop: 14 * g.u });
  const pills = row
    ? names.map(({ name, slot }, index) => namePill(context, row, name, slot, index > 0))
    : [];

  return {
    at(t) {
      const shown = easeOutCubic(progressAt(t, 0, 0.35));
      applyPose(root, { y: (1 - shown) * -16 * g.u, o: shown * exitFactor(context, t, 0.3) });
      const played = clamp(t / dur, 0, 1);
      for (const { fill, from, to } of tracks) {
        applyPose(fill, { sx: Math.max(0.0001, clamp((played - from) / (to - from), 0, 1)) });
      }
      if (bottom) shineSweep(bottom.pill.shine, t, 0.4, 3);
      const [only] = pills;
      if (chapters.length > 0) poseChapters(pills, chapters, t, dur);
      else if (only) popIn(only.el, t, 0.15);
    },
    events: () => [],
  };
});
