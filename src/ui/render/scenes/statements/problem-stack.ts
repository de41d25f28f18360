// What is broken, and then the fix.
import { asList } from '../../../../shared/basics/records.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { applyPose, makeBox, setStyles, textOf } from '../../drawing/elements.ts';
import { breathe, easeOutBack, easeOutCubic, lerp, progressAt } from '../../drawing/motion.ts';
import { byOrientation, endSide, unitsFor } from '../geometry.ts';
import { iconBox } from '../icons.ts';
import { popIn, shineSweep, staggerStep } from '../moves.ts';
import { drawStroke, handStrike } from '../strokes.ts';
import { type Glossy, layoutBox, makeGhost, makeGlossy, markBadge } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { fittedText, linesOf, matchTexts } from '../text.ts';

const MOST_ITEMS = 3;

interface Sizes {
  font: number;
  badge: number;
}

interface Built {
  fix: Glossy;
  pose(t: number, starts: readonly number[], fixAt: number): void;
}

function itemText(
  context: TemplateContext,
  parent: Element,
  text: string,
  { index, width, font, lines = 2 }: { index: number; width: number; font: number; lines?: number },
): HTMLElement {
  return fittedText(context, parent, text, {
    cls: 't-caps',
    slot: `items.${index}`,
    width,
    max: font,
    min: 22 * context.g.u,
    lines,
  });
}

function makeRow(
  context: TemplateContext,
  stack: Element,
  item: string,
  index: number,
  { font, badge }: Sizes,
) {
  const { g } = context;
  const card = makeGhost(stack, 'card', '', { '--r': `${24 * g.u}px` });
  setStyles(card.content, {
    display: 'flex',
    alignItems: 'center',
    gap: 24 * g.u,
    padding: `${24 * g.u}px ${30 * g.u}px`,
  });
  const cross = markBadge(card.content, 'neg', 0.8 * badge);
  const holder = makeBox(card.content, '', { position: 'relative', flex: 'none' });
  const width = g.w - badge - 120 * g.u;
  const text = itemText(context, holder, item, { index, width, font });
  setStyles(text, { width: 'fit-content', maxWidth: width });
  return { card, cross, text, holder };
}

/** Strikes each line of a text through its middle. */
function strikeLines(
  { g }: TemplateContext,
  holder: Element,
  text: HTMLElement,
  font: number,
): SVGPathElement[] {
  return linesOf(text).map(({ left, top, width, height }) => {
    const strike = handStrike(holder, 8 * g.u);
    const svg = strike.ownerSVGElement;
    if (svg) {
      setStyles(svg, {
        left: left - 0.02 * width,
        top: top + height / 2 - 0.1 * font,
        width: 1.04 * width,
        height: 0.3 * font,
        overflow: 'visible',
      });
    }
    return strike;
  });
}

function fixPill(context: TemplateContext, box: Element, font: number): Glossy {
  const { g, slots } = context;
  const fix = makeGlossy(box, 'pill', '', { flex: 'none' });
  setStyles(fix.content, {
    display: 'flex',
    alignItems: 'center',
    gap: 20 * g.u,
    padding: `${22 * g.u}px ${44 * g.u}px`,
    color: 'var(--acc-ink, white)',
  });
  iconBox(fix.content, 'check', 1.1 * font, 3);
  // The icon, the gap and the padding must fit beside it.
  const room = Math.min(0.8 * g.w, g.w - 1.1 * font - 112 * g.u);
  const text = textOf(slots.fix) || ' ';
  const label = fittedText(context, fix.content, text, {
    cls: 't-caps',
    slot: 'fix',
    width: room,
    max: 1.05 * font,
    min: 24 * g.u,
    lines: 2,
  });
  setStyles(label, { width: 'fit-content', maxWidth: room, color: 'var(--acc-ink, white)' });
  return fix;
}

/** Rows that are struck out, and the fix under them. */
function strikeRows(
  context: TemplateContext,
  box: HTMLElement,
  items: readonly string[],
  sizes: Sizes,
): Built {
  const { g, ds } = context;
  const stack = makeBox(box, '', {
    display: 'flex',
    flexDirection: 'column',
    flex: 'none',
    gap: 22 * g.u,
    width: g.w,
  });
  const rows = items.map((item, index) => makeRow(context, stack, item, index, sizes));
  matchTexts(
    context,
    rows.map(({ text }) => text),
    sizes.font,
  );
  const strikes = rows.map(({ text, holder }) => strikeLines(context, holder, text, sizes.font));
  return {
    fix: fixPill(context, box, sizes.font),
    pose(t, starts, fixAt) {
      const dimmed = lerp(1, 0.55, easeOutCubic(progressAt(t, fixAt - 0.1, 0.4)));
      rows.forEach(({ card, cross }, index) => {
        const start = starts[index] ?? 0;
        popIn(card.el, t, start, 0.45, 0.9, { x: -50 * g.u * ds });
        const shown = easeOutCubic(Math.min(1, 2 * progressAt(t, start, 0.45)));
        card.el.style.opacity = (shown * dimmed).toFixed(3);
        popIn(cross, t, start + 0.25, 0.4, 0.2);
        for (const strike of strikes[index] ?? []) drawStroke(strike, t, start + 0.35, 0.4);
      });
    },
  };
}

/** How much of each fanned card the next one leaves in sight: enough for its text. */
const STRIP = 92;

interface CardPlace {
  left: number;
  top: number;
  turn: number;
}

interface CardPlan {
  isFlip: boolean;
  width: number;
  height: number;
  fixHeight: number;
  fixWidth: number;
  fixTop: number;
  containerHeight: number;
  places: CardPlace[];
}

/** Cards side by side, one below the other, or fanned out over each other. */
function planCards(context: TemplateContext, count: number, { badge }: Sizes): CardPlan {
  const { g, variant, rtl, ds } = context;
  const isFlip = variant === 'cards_flip';
  const isRow = isFlip && g.o === 'landscape';
  const full = unitsFor(context, 220, 220, 190);
  const strip = STRIP * g.u;
  const height = isRow ? full : isFlip ? 0.72 * full : 1.45 * strip;
  const fixHeight = 1.04 * full;
  const width = isRow
    ? (g.w - 40 * g.u * (count - 1)) / count
    : g.w * (isFlip ? 0.86 : byOrientation(context, 0.82, 0.66, 0.7));
  const top = 0.4 * badge;
  const cards = isRow ? full + 24 * g.u : count * (isFlip ? height + 24 * g.u : strip);
  const fixTop = top + cards + 8 * g.u;
  const places = Array.from({ length: count }, (_, index): CardPlace => {
    if (isRow) return { left: (rtl ? count - 1 - index : index) * (width + 40 * g.u), top, turn: 0 };
    const left = (g.w - width) / 2;
    if (isFlip) return { left, top: top + index * (height + 24 * g.u), turn: 0 };
    const offset = index - (count - 1) / 2;
    return { left: left + offset * 26 * g.u * ds, top: top + strip * index, turn: offset * -3.5 * ds };
  });
  return {
    isFlip,
    width,
    height,
    fixHeight,
    fixWidth: Math.min(g.w, width * (isRow ? 1.6 : 1.04)),
    fixTop,
    containerHeight: fixTop + fixHeight,
    places,
  };
}

/** Stands out from its card, which itself clips what is inside it. */
function cornerBadge(
  context: TemplateContext,
  holder: Element,
  kind: 'neg' | 'pos',
  size: number,
): HTMLElement {
  const badge = markBadge(holder, kind, size);
  setStyles(badge, {
    position: 'absolute',
    top: -0.32 * size,
    [endSide(context)]: -0.22 * size,
    zIndex: '3',
  });
  return badge;
}

function fixCard(
  context: TemplateContext,
  container: Element,
  plan: CardPlan,
  { font, badge }: Sizes,
): Glossy {
  const { g, slots } = context;
  const { fixWidth: width, fixHeight: height, fixTop: top } = plan;
  const holder = makeBox(container, 'el', { left: (g.w - width) / 2, top, width, height, zIndex: '10' });
  const fix = makeGlossy(holder, 'card', '', { height: '100%', '--r': `${32 * g.u}px` });
  setStyles(fix.content, {
    display: 'flex',
    alignItems: 'center',
    gap: 24 * g.u,
    height: '100%',
    padding: `0 ${44 * g.u}px`,
  });
  const room = width - 88 * g.u - badge;
  const text = textOf(slots.fix) || ' ';
  const label = fittedText(context, fix.content, text, {
    cls: 't-caps',
    slot: 'fix',
    width: room,
    max: 1.08 * font,
    min: 22 * g.u,
    lines: 2,
  });
  label.style.color = 'var(--acc-ink, white)';
  const tick = cornerBadge(context, holder, 'pos', badge);
  setStyles(tick, { background: 'white' });
  for (const path of tick.querySelectorAll('path')) path.setAttribute('stroke', 'var(--acc-flat)');
  return { ...fix, el: holder };
}

function stackedCards(
  context: TemplateContext,
  box: HTMLElement,
  items: readonly string[],
  sizes: Sizes,
): Built {
  const { g } = context;
  const plan = planCards(context, Math.max(1, items.length), sizes);
  const { width, height, containerHeight } = plan;
  const container = makeBox(box, '', {
    position: 'relative',
    flex: 'none',
    width: g.w,
    height: containerHeight,
  });
  // They fade as one: through half a card the texts below it would show.
  const fan = makeBox(container, 'el', { inset: '0' });
  const cards = items.map((item, index) => {
    const { left = 0, top = 0 } = plan.places[index] ?? {};
    const el = makeBox(fan, 'el', { left, top, width, height, zIndex: String(index + 1) });
    const card = makeGhost(el, 'card', '', { height: '100%', '--r': `${30 * g.u}px` });
    setStyles(card.content, {
      display: 'flex',
      alignItems: 'center',
      height: plan.isFlip || index === items.length - 1 ? '100%' : STRIP * g.u,
      padding: `0 ${40 * g.u}px`,
    });
    const room = width - 80 * g.u - 0.5 * sizes.badge;
    const text = itemText(context, card.content, item, {
      index,
      width: room,
      font: sizes.font,
      lines: plan.isFlip ? 2 : 1,
    });
    return { el, text, cross: cornerBadge(context, el, 'neg', sizes.badge) };
  });
  matchTexts(
    context,
    cards.map(({ text }) => text),
    sizes.font,
  );
  const fix = fixCard(context, container, plan, sizes);

  function poseCard(el: HTMLElement, place: CardPlace, t: number, start: number, fixAt: number): void {
    const progress = progressAt(t, start, 0.5);
    const risen = easeOutBack(progress);
    const shown = easeOutCubic(Math.min(1, 2 * progress));
    const aside = easeOutCubic(progressAt(t, fixAt - 0.1, 0.5));
    applyPose(el, {
      y: lerp(80 * g.u, 0, risen) - 40 * g.u * aside,
      r: place.turn * risen,
      s: lerp(0.85, 1, risen) * lerp(1, 0.94, aside),
      o: shown,
    });
  }

  return {
    fix,
    pose(t, starts, fixAt) {
      fan.style.opacity = lerp(1, 0.5, easeOutCubic(progressAt(t, fixAt - 0.1, 0.5))).toFixed(3);
      cards.forEach(({ el, cross }, index) => {
        const start = starts[index] ?? 0;
        const place = plan.places[index];
        if (place) poseCard(el, place, t, start, fixAt);
        popIn(cross, t, start + 0.3, 0.4, 0.2, { r: -30 });
      });
    },
  };
}

export const problemStack = defineTemplate('problem_stack', (context) => {
  const { g, slots, variant } = context;
  const items = asList(slots.items).map(textOf).filter(Boolean).slice(0, MOST_ITEMS);
  const sizes = { font: unitsFor(context, 50, 44, 40), badge: unitsFor(context, 76, 70, 64) };
  const box = layoutBox(context, { gap: unitsFor(context, 50, 40, 36) });
  const { fix, pose } = (variant === 'strike_rows' ? strikeRows : stackedCards)(context, box, items, sizes);

  const count = Math.max(1, items.length);
  const step = staggerStep(context, count);
  const starts = items.map((_, index) => introStart + step * index);
  const fixAt = introStart + step * count + 0.45;
  return {
    at(t) {
      pose(t, starts, fixAt);
      const progress = progressAt(t, fixAt, 0.55);
      if (clamp(easeOutBack(progress), 0, 1) < 1) popIn(fix.el, t, fixAt, 0.55, 0.6, { y: 50 * g.u });
      else applyPose(fix.el, { s: breathe(Math.max(0, t - fixAt - 0.6), 0.012, 2.6), o: 1 });
      shineSweep(fix.shine, t, fixAt + 0.45);
    },
    events: () => [
      { t: 0.67, type: 'thunk', gain: 0.55 },
      { t: fixAt + 0.25, type: 'pop', gain: 0.75 },
    ],
  };
});
