// The button that both closings end on, with an arrow that nudges and a chevron that bounces under it.
import { applyPose, makeEl, setStyles } from '../../drawing/elements.ts';
import { breathe } from '../../drawing/motion.ts';
import { iconBox } from '../icons.ts';
import { bounceIn, popIn, shineSweep } from '../moves.ts';
import { makeChevron, makeGlossy } from '../surfaces.ts';
import type { TemplateContext } from '../template.ts';
import { fittedText } from '../text.ts';

const POP = 0.5;

/** Gives what poses it for a moment of the scene, when it enters at `start`. */
export function callToAction(
  context: TemplateContext,
  parent: Element,
  {
    text,
    font: most,
    width,
    chevron: chevronSize,
  }: { text: string; font: number; width: number; chevron: number | null },
): (t: number, start: number) => void {
  const { g, rtl, ds } = context;
  const button = makeGlossy(parent, 'pill', 'cta', { display: 'inline-block', flex: 'none' });
  const label = fittedText(context, button.content, text, {
    cls: 't-lbl cta-label',
    slot: 'button',
    width,
    max: most,
    min: 0.6 * most,
    lines: 1,
    align: 'center',
  });
  // It was fitted with the room of the padding and the arrow, which are as large as its type.
  label.classList.remove('cta-label');
  setStyles(label, { width: 'max-content', whiteSpace: 'nowrap' });
  const font = Number.parseFloat(label.style.fontSize);
  setStyles(button.content, {
    display: 'flex',
    alignItems: 'center',
    gap: 0.45 * font,
    padding: `${0.62 * font}px ${1.25 * font}px ${0.6 * font}px`,
    color: 'var(--acc-ink, white)',
  });
  const arrow = iconBox(button.content, rtl ? 'arrow-left' : 'arrow-right', 1.05 * font, 2.8);
  const chevron = chevronSize === null ? null : makeChevron(parent, chevronSize);
  return (t, start) => {
    const rest = t - start - POP;
    if (rest >= 0) applyPose(button.el, { s: breathe(rest, 0.018, 2.2), o: 1 });
    else popIn(button.el, t, start, POP, 0.6);
    shineSweep(button.shine, t, start + 0.35, 2);
    const nudge = Math.sin(Math.PI * Math.max(0, t - start - 0.35)) ** 8;
    applyPose(arrow, { x: nudge * 10 * g.u * ds });
    if (chevron) bounceIn(chevron, t, start + POP, 12 * g.u);
  };
}

/** A handle such as "@name" keeps its order in every language, and its place beside the other texts. */
export function leftToRight(element: HTMLElement, text: string): void {
  const run = makeEl('span', 'num-ltr', null, text);
  element.replaceChildren(run);
}
