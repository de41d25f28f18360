// A number over footage.
import type { OverlayPosition } from '../../../../shared/video/footage/overlay-positions.ts';
import { applyPose, numberOf, setStyles, textOf } from '../../drawing/elements.ts';
import { breathe, easeOutCubic, progressAt } from '../../drawing/motion.ts';
import { byOrientation, unitsFor } from '../geometry.ts';
import { applyExit, popIn, shineSweep, slideIn } from '../moves.ts';
import { numberBlock } from '../parts.ts';
import { type Ghost, type Glossy, makeGhost, makeGlossy } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { fittedText } from '../text.ts';
import { overlayPosition, overlayRoot, settleOverlay } from './placement.ts';

const COUNT_START = 0.27;
const COUNT_SECONDS = 0.85;
const LANDED = COUNT_START + COUNT_SECONDS;
const FALLBACKS: Partial<Record<string, OverlayPosition>> = { corner_card: 'top_right', pill: 'bottom' };
const ON_ACCENT = 'var(--acc-ink, white)';

function makeSurface({ g, variant }: TemplateContext, root: Element): (Ghost & Partial<Glossy>) | null {
  if (variant === 'pill') {
    const pill = makeGlossy(root);
    setStyles(pill.content, {
      display: 'flex',
      alignItems: 'center',
      gap: 22 * g.u,
      padding: `${18 * g.u}px ${44 * g.u}px ${18 * g.u}px ${36 * g.u}px`,
    });
    return pill;
  }
  if (variant !== 'corner_card') return null;
  const card = makeGhost(root, 'card', '', { '--r': `${30 * g.u}px` });
  setStyles(card.content, {
    display: 'flex',
    flexDirection: 'column',
    alignItems: 'flex-start',
    gap: 8 * g.u,
    padding: `${30 * g.u}px ${40 * g.u}px ${32 * g.u}px`,
  });
  return card;
}

function makeNumber(context: TemplateContext, parent: Element) {
  const { g, slots, variant } = context;
  const isBig = variant === 'big_center';
  const max = isBig
    ? unitsFor(context, 300, 260, 240)
    : variant === 'pill'
      ? unitsFor(context, 84, 72, 72)
      : unitsFor(context, 150, 130, 72);
  const number = numberBlock(context, parent, {
    value: numberOf(slots.value),
    prefix: textOf(slots.prefix),
    suffix: textOf(slots.suffix),
    slot: 'value',
    max,
    min: 40 * g.u,
    // A pill also needs room for its label, on the same line.
    width: g.w * byOrientation(context, variant === 'pill' ? 0.5 : 0.8, 0.4, variant === 'pill' ? 0.5 : 0.6),
    align: isBig ? 'center' : 'start',
  });
  number.el.style.width = 'max-content';
  if (isBig) number.el.classList.add('ov-ink');
  if (variant === 'pill') {
    for (const element of [number.el, ...number.el.querySelectorAll<HTMLElement>('.hl')]) {
      element.style.color = ON_ACCENT;
    }
  }
  return number;
}

function makeLabel(
  context: TemplateContext,
  parent: Element,
  text: string,
  numberWidth: number,
): HTMLElement {
  const { g, variant } = context;
  const isBig = variant === 'big_center';
  const isPill = variant === 'pill';
  const widest = g.w * byOrientation(context, 0.8, 0.5, 0.6);
  // On a pill the number and the padding take their part.
  const width = isPill ? Math.min(widest, g.w - numberWidth - 106 * g.u) : widest;
  const cls = isBig ? 't-caps ov-ink' : isPill ? 't-lbl' : 't-lbl t-muted';
  const max = isBig ? unitsFor(context, 64, 56) : unitsFor(context, 40, 34, 34);
  const align = isBig ? 'center' : 'start';
  const label = fittedText(context, parent, text, {
    cls,
    slot: 'label',
    width,
    max,
    min: 20 * g.u,
    lines: 2,
    align,
  });
  if (!isBig) setStyles(label, { width: 'max-content', maxWidth: width });
  if (isPill) label.style.color = ON_ACCENT;
  return label;
}

export const statCallout = defineTemplate('stat_callout', (context) => {
  const { g, slots, variant } = context;
  const root = overlayRoot(context, {
    display: 'flex',
    flexDirection: 'column',
    alignItems: 'center',
    gap: 6 * g.u,
  });
  const surface = makeSurface(context, root);
  const parent = surface?.content ?? root;
  const number = makeNumber(context, parent);
  const text = textOf(slots.label);
  const label = text ? makeLabel(context, parent, text, number.el.offsetWidth) : null;
  settleOverlay(context, root, overlayPosition(context, FALLBACKS[variant] ?? 'center'));
  const main = surface?.el ?? number.el;
  return {
    at(t) {
      number.count.at(t, COUNT_START, COUNT_SECONDS);
      if (t < LANDED) popIn(main, t, introStart, 0.5, 0.6, { y: 30 * g.u });
      else {
        const swell = 1 + 0.04 * (1 - easeOutCubic(progressAt(t, LANDED, 0.3)));
        applyPose(main, { s: swell * breathe(Math.max(0, t - LANDED - 0.3), 0.012, 2.6), o: 1 });
      }
      if (surface?.shine) shineSweep(surface.shine, t, LANDED);
      if (label) slideIn(label, t, 0.42, 0.5, 16 * g.u);
      applyExit(root, context, t);
    },
    events: () => [
      { t: 0.32, type: 'pop', gain: 0.6 },
      { t: LANDED, type: 'tick', gain: 0.5 },
    ],
  };
});
