// A title over footage.
import { isFiniteNumber } from '../../../../shared/basics/records.ts';
import type { OverlayPosition } from '../../../../shared/video/footage/overlay-positions.ts';
import { applyPose, makeBox, makeEl, setStyles, textOf } from '../../drawing/elements.ts';
import { breathe, easeOutCubic, progressAt } from '../../drawing/motion.ts';
import { byOrientation, unitsFor } from '../geometry.ts';
import { applyExit, wipeOpen } from '../moves.ts';
import type { Align } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { headlineBlock, hugWords, revealWordBlock, wordBlock, type WordBlock } from '../text.ts';
import { overlayPosition, overlayRoot, settleOverlay } from './placement.ts';

const FALLBACKS: Partial<Record<string, OverlayPosition>> = { top_left: 'top_left', boxed: 'bottom_left' };
const CENTRED: readonly OverlayPosition[] = ['center', 'top', 'bottom'];

function makeBlocks(context: TemplateContext, root: Element, width: number, align: Align) {
  const { g, slots, variant, fitter } = context;
  const isPanel = variant === 'top_left';
  const isBoxed = variant === 'boxed';
  const [kicker, accent] = [textOf(slots.kicker), textOf(slots.accent)];
  const kickerBlock = kicker
    ? wordBlock(root, fitter, {
        text: kicker,
        cls: isPanel ? 't-acc' : 't-acc ov-ink',
        slot: 'kicker',
        width,
        max: unitsFor(context, 58, 50, 48),
        min: 26 * g.u,
        lines: 1,
        align,
      })
    : null;
  const title = headlineBlock(context, root, textOf(slots.title), {
    cls: variant === 'center' ? 't-caps ov-ink' : 't-caps',
    width,
    max: isPanel ? unitsFor(context, 84, 72) : unitsFor(context, 112, 104, 96),
    min: 36 * g.u,
    lines: 3,
    align,
    accent,
    keepsLetters: variant === 'center',
    ...(isBoxed && { ulinePx: 0 }),
  });
  return { kicker: kickerBlock, title };
}

/** Puts each line of a title into a box of its own, and returns the boxes' masks. */
function boxLines({ el, lines }: WordBlock, { rtl }: TemplateContext): HTMLElement[] {
  if (!rtl) el.style.lineHeight = '1.1';
  return lines.flatMap((line) => {
    const box = makeEl('span', 'ov-box');
    box.append(...line.childNodes);
    line.append(box);
    const mask = line.parentElement;
    if (!mask) return [];
    setStyles(mask, { margin: '0 -0.3em 0.14em', padding: '0.08em 0.3em', overflow: 'visible' });
    return [mask];
  });
}

/** White letters with an outline alone look hollow on a light picture. A darker shade would look like a stain there. */
function makeShade(root: HTMLElement, unit: number): HTMLElement {
  root.style.isolation = 'isolate';
  return makeBox(root, '', {
    position: 'absolute',
    inset: -8 * unit,
    zIndex: '-1',
    borderRadius: 40 * unit,
    background: 'rgb(0 0 0 / 26%)',
    filter: `blur(${30 * unit}px)`,
  });
}

export const titleOverlay = defineTemplate('title_overlay', (context) => {
  const { g, slots, variant } = context;
  const isPanel = variant === 'top_left';
  const isBoxed = variant === 'boxed';
  const position = overlayPosition(context, FALLBACKS[variant] ?? 'center');
  const align = variant === 'center' && CENTRED.includes(position) ? 'center' : 'start';
  const root = overlayRoot(context, {
    display: 'flex',
    flexDirection: 'column',
    alignItems: align === 'center' ? 'center' : 'flex-start',
    gap: 14 * g.u,
  });
  if (isPanel) {
    root.classList.add('ov-panel');
    root.style.padding = `${30 * g.u}px ${40 * g.u}px ${36 * g.u}px`;
  }
  const share = isPanel ? byOrientation(context, 0.86, 0.5, 0.7) : byOrientation(context, 1, 0.72, 0.9);
  // Beside somebody's face there may be less room.
  const room = isFiniteNumber(slots.room) ? slots.room : Infinity;
  const width = Math.min(room, g.w * share) * (isBoxed ? 0.86 : 1);
  const { kicker, title } = makeBlocks(context, root, width, align);
  const boxes = isBoxed ? boxLines(title, context) : [];
  for (const block of [kicker, title]) if (block) hugWords(block, isBoxed ? Infinity : width);
  const shade = variant === 'center' ? makeShade(root, g.u) : null;
  settleOverlay(context, root, position);

  const titleStart = kicker ? 0.3 : introStart;
  const settled = titleStart + title.doneAt;
  return {
    at(t) {
      if (shade) applyPose(shade, { o: easeOutCubic(progressAt(t, titleStart, 0.5)) });
      if (kicker) revealWordBlock(kicker, t, introStart);
      revealWordBlock(title, t, titleStart);
      boxes.forEach((box, index) => {
        const open = easeOutCubic(progressAt(t, titleStart + 0.08 * index, 0.45));
        wipeOpen(box, context, open, { edge: '-10%' });
      });
      if (isPanel) {
        wipeOpen(root, context, easeOutCubic(progressAt(t, introStart, 0.5)), { round: `${22 * g.u}px` });
      } else applyPose(title.el, { s: breathe(Math.max(0, t - settled), 0.008, 3.2) });
      applyExit(root, context, t, 0.4);
    },
    events: () => [
      { t: introStart, type: 'whoosh', gain: 0.55 },
      ...(title.acc && !isBoxed
        ? [{ t: titleStart + title.accentAt + 0.1, type: 'sweep' as const, gain: 0.35, dur: 0.5 }]
        : []),
    ],
  };
});
