// A quoted line and who said it.
import { applyPose, makeBox, setStyles, textOf } from '../../drawing/elements.ts';
import { breathe, drift, easeOutBack, easeOutCubic, lerp, progressAt } from '../../drawing/motion.ts';
import { byOrientation, unitsFor } from '../geometry.ts';
import { growX, growY, popIn, slideIn } from '../moves.ts';
import { type Align, flexBox, layoutBox, makeGhost } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { fittedText, revealWordBlock, wordBlock } from '../text.ts';

const TEXT_START = 0.32;
const BIG_MARK_OPACITY = 0.16;
const RULE = { width: 12, gap: 44 };

/** A huge mark behind everything. */
function bigMark({ root, g, rtl }: TemplateContext, glyph: string, fontSize: number): HTMLElement {
  const mark = makeBox(root, 'el t-num hl', {
    [rtl ? 'right' : 'left']: g.x - 30 * g.u,
    top: g.o === 'portrait' ? g.y + 0.12 * g.h : g.o === 'landscape' ? g.y - 40 * g.u : g.y,
    fontSize,
  });
  mark.textContent = glyph;
  return mark;
}

function inlineMark(context: TemplateContext, parent: Element, glyph: string): HTMLElement {
  const mark = makeBox(parent, 't-num hl', {
    flex: 'none',
    height: unitsFor(context, 90, 80, 74),
    marginBottom: -10 * context.g.u,
    fontSize: unitsFor(context, 220, 200, 180),
    lineHeight: '0.5',
  });
  // The glyph hangs from the top of its line, far above the middle.
  const ink = makeBox(mark, '', { transform: 'translateY(0.24em)' });
  ink.textContent = glyph;
  return mark;
}

/** Null for a quote without one, such as a proverb. */
function authorRow(
  context: TemplateContext,
  parent: Element,
  text: string,
  { width, below }: { width: number; below: number },
) {
  if (!text) return null;
  const { g } = context;
  const row = flexBox(parent, { alignItems: 'center', gap: 18 * g.u });
  const rule = makeBox(row, 'rule', { width: 56 * g.u, height: 6 * g.u });
  // The rule and the gap belong to the row's width.
  const room = Math.min(0.8 * width, width - 74 * g.u);
  const author = fittedText(context, row, text, {
    cls: 't-lbl',
    slot: 'author',
    width: room,
    max: unitsFor(context, 60, 60, 50),
    keepsSize: true,
    min: 20 * g.u,
    lines: 1,
    below,
  });
  setStyles(author, { width: 'auto', maxWidth: room, whiteSpace: 'nowrap' });
  return { row, rule };
}

function quoteCard(context: TemplateContext, box: Element) {
  const { g } = context;
  const width = g.w * byOrientation(context, 1, 0.78);
  const pad = unitsFor(context, 70, 72, 60);
  const card = makeGhost(box, 'card', '', { width, flex: 'none', '--r': `${40 * g.u}px` });
  setStyles(card.content, {
    display: 'flex',
    flexDirection: 'column',
    alignItems: 'center',
    gap: 34 * g.u,
    padding: `${1.2 * pad}px ${pad}px ${pad}px`,
  });
  return { ...card, width: width - 2 * pad };
}

export const quote = defineTemplate('quote', (context) => {
  const { root, g, slots, variant, fitter, rtl } = context;
  const hasRule = variant === 'left_rule';
  const align: Align = hasRule ? 'start' : 'center';
  const glyph = rtl ? '\u201D' : '\u201C';
  const big = variant === 'big_marks' ? bigMark(context, glyph, unitsFor(context, 640, 620, 560)) : null;

  const room = (RULE.width + RULE.gap) * g.u;
  const beside = { x: rtl ? g.x : g.x + room, y: g.y, w: g.w - room, h: g.h };
  const box = layoutBox(context, { align, gap: unitsFor(context, 40, 30), ...(hasRule && { rect: beside }) });
  const card = variant === 'card' ? quoteCard(context, box) : null;
  const parent = card?.content ?? box;
  const width = card?.width ?? (hasRule ? beside.w : g.w * byOrientation(context, 1, 0.8));

  const mark = big ? null : inlineMark(context, parent, glyph);
  const text = wordBlock(parent, fitter, {
    text: textOf(slots.text) || ' ',
    cls: 't-acc',
    slot: 'text',
    width,
    max: unitsFor(context, 92, 80, 76),
    min: 34 * g.u,
    lines: byOrientation(context, 6, 4, 5),
    align,
  });
  setStyles(text.el, { color: 'var(--ink)', ...(!rtl && { lineHeight: '1.06' }) });
  const author = authorRow(context, parent, textOf(slots.author), { width, below: text.size });
  const height = 0.7 * g.h;
  const rule = hasRule
    ? makeBox(root, 'el rule', {
        left: rtl ? g.x + g.w - RULE.width * g.u : g.x,
        top: g.y + (g.h - height) / 2,
        width: RULE.width * g.u,
        height,
        transformOrigin: 'center top',
      })
    : null;

  const authorStart = TEXT_START + text.doneAt;
  return {
    at(t) {
      if (card) popIn(card.el, t, introStart, 0.55, 0.88, { y: 60 * g.u });
      else applyPose(box, { s: breathe(Math.max(0, t - authorStart - 0.5), 0.008, 3.6) });
      if (big) {
        const progress = progressAt(t, introStart, 0.7);
        applyPose(big, {
          y: drift(Math.max(0, t - 1), 8 * g.u, 7),
          s: lerp(0.6, 1, easeOutBack(progress)),
          o: BIG_MARK_OPACITY * easeOutCubic(progress),
        });
      }
      if (mark) popIn(mark, t, introStart, 0.5, 0.4);
      if (rule) growY(rule, t, introStart, 0.8);
      revealWordBlock(text, t, TEXT_START);
      if (!author) return;
      slideIn(author.row, t, authorStart, 0.5, 20 * g.u);
      growX(author.rule, t, authorStart + 0.1, 0.4);
    },
    events: () => [{ t: TEXT_START, type: 'sweep', gain: 0.4, dur: 0.8 }],
  };
});
