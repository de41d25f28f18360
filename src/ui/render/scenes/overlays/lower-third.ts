// The name and the role of the person on screen.
import type { OverlayPosition } from '../../../../shared/video/footage/overlay-positions.ts';
import { applyPose, makeBox, setStyles, textOf } from '../../drawing/elements.ts';
import { breathe } from '../../drawing/motion.ts';
import { byOrientation, startSide, unitsFor } from '../geometry.ts';
import { applyExit, maskReveal, popIn, shineSweep, wrapInMask } from '../moves.ts';
import { drawStroke, handUnderline } from '../strokes.ts';
import { makeGhost, makeGlossy } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { fittedText, revealWordBlock, wordBlock } from '../text.ts';
import { barredPanel, PANEL_EDGES, PANEL_TEXTS_START } from './barred-panel.ts';
import { overlayPosition, overlayRoot, settleOverlay } from './placement.ts';

interface Texts {
  name: string;
  title: string;
  /** The most that a text may take. */
  width: number;
  nameFont: number;
  titleFont: number;
}

type PoseAt = (t: number) => void;

/** A text of one line whose box hugs it. */
function line(
  context: TemplateContext,
  parent: Element,
  { text, cls, slot, max, min }: { text: string; cls: string; slot: string; max: number; min: number },
  width: number,
): HTMLElement {
  const el = fittedText(context, parent, text, { cls, slot, width, max, min: min * context.g.u, lines: 1 });
  setStyles(el, { width: 'max-content', maxWidth: width, whiteSpace: 'nowrap' });
  return el;
}

function barAndPanel(context: TemplateContext, root: HTMLElement, texts: Texts): PoseAt {
  const { g } = context;
  const { name, title, width, nameFont, titleFont } = texts;
  const { panel, pose } = barredPanel(context, root);
  const room = Math.min(width, g.w - PANEL_EDGES * g.u);
  const nameLine = line(
    context,
    panel,
    { text: name, cls: 't-caps', slot: 'name', max: nameFont, min: 28 },
    room,
  );
  const rising = [wrapInMask(nameLine)];
  if (title) {
    // In the accent's colour it could hardly be read on a dark panel.
    const given = { text: title, cls: 't-body', slot: 'title', max: 1.1 * titleFont, min: 26 };
    rising.push(wrapInMask(line(context, panel, given, room)));
  }
  return (t) => {
    pose(t);
    rising.forEach((inner, index) => maskReveal(inner, t, PANEL_TEXTS_START + 0.13 * index));
  };
}

function pills(context: TemplateContext, root: HTMLElement, texts: Texts): PoseAt {
  const { g, ds } = context;
  const { name, title, width, nameFont, titleFont } = texts;
  root.style.gap = `${12 * g.u}px`;
  const room = Math.min(width, g.w - 1.3 * nameFont);
  const namePill = makeGlossy(root, 'pill', '', { flex: 'none' });
  namePill.content.style.padding = `${0.32 * nameFont}px ${0.62 * nameFont}px ${0.3 * nameFont}px`;
  const given = { text: name, cls: 't-caps', slot: 'name', max: 0.82 * nameFont, min: 28 };
  line(context, namePill.content, given, room).style.color = 'var(--acc-ink, white)';
  const titlePill = title ? makeGhost(root, 'pill', '', { flex: 'none', marginInlineStart: 30 * g.u }) : null;
  if (titlePill) {
    titlePill.content.style.padding = `${0.4 * titleFont}px ${0.8 * titleFont}px`;
    const role = { text: title, cls: 't-lbl', slot: 'title', max: 0.8 * titleFont, min: 20 };
    line(context, titlePill.content, role, Math.min(width, g.w - 1.7 * titleFont - 30 * g.u));
  }
  return (t) => {
    popIn(namePill.el, t, introStart, 0.5, 0.6, { x: -40 * g.u * ds, hold: 0.012 });
    shineSweep(namePill.shine, t, 0.57, 2.6);
    if (titlePill) popIn(titlePill.el, t, 0.32, 0.45, 0.6, { x: -30 * g.u * ds });
  };
}

function underlined(context: TemplateContext, root: HTMLElement, texts: Texts): PoseAt {
  const { g, fitter, seed } = context;
  const { name, title, width, nameFont, titleFont } = texts;
  root.style.gap = `${14 * g.u}px`;
  const block = wordBlock(root, fitter, {
    text: name,
    cls: 't-caps ov-ink',
    slot: 'name',
    width,
    max: 1.1 * nameFont,
    min: 30 * g.u,
    lines: 1,
    align: 'start',
  });
  block.el.style.width = 'max-content';
  const holder = makeBox(root, '', {
    position: 'relative',
    height: 16 * g.u,
    width: Math.min(width, block.el.offsetWidth || width),
  });
  const underline = handUnderline(holder, 9 * g.u, seed);
  const svg = underline.ownerSVGElement;
  if (svg) setStyles(svg, { inset: '0', width: '100%', height: '100%' });
  const given = { text: title, cls: 't-acc ov-ink', slot: 'title', max: 1.15 * titleFont, min: 22 };
  const rising = title ? wrapInMask(line(context, root, given, width)) : null;
  return (t) => {
    revealWordBlock(block, t, introStart);
    applyPose(block.el, { s: breathe(Math.max(0, t - 1.12), 0.008, 3) });
    drawStroke(underline, t, 0.42);
    if (rising) maskReveal(rising, t, 0.52);
  };
}

/** A name at somebody's side stands under their head, and not beside it. */
const BELOW_HEAD: Partial<Record<OverlayPosition, OverlayPosition>> = {
  left: 'bottom_left',
  right: 'bottom_right',
};

const DRAWN: Partial<Record<string, typeof pills>> = { glossy_pill: pills, underline_slide: underlined };

export const lowerThird = defineTemplate('lower_third', (context) => {
  const { g, slots, variant } = context;
  const root = overlayRoot(context, {
    display: 'flex',
    flexDirection: 'column',
    alignItems: 'flex-start',
    transformOrigin: `${startSide(context)} center`,
  });
  const pose = (DRAWN[variant] ?? barAndPanel)(context, root, {
    name: textOf(slots.name) || ' ',
    title: textOf(slots.title),
    width: g.w * byOrientation(context, 1, 0.5, 0.8),
    nameFont: unitsFor(context, 72, 64, 60),
    titleFont: unitsFor(context, 46, 40, 38),
  });
  const position = overlayPosition(context, 'bottom_left');
  settleOverlay(context, root, BELOW_HEAD[position] ?? position);
  return {
    at(t) {
      pose(t);
      applyExit(root, context, t);
    },
    events: () => [{ t: introStart, type: 'whoosh', gain: 0.5 }],
  };
});
