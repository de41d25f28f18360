// One person, company or thing, and what it does best.
import { applyPose, makeBox, makeEl, numberOf, setStyles, textOf } from '../../drawing/elements.ts';
import { breathe, drift, easeOutBack, easeOutCubic, lerp, progressAt } from '../../drawing/motion.ts';
import { endSide, type Rect, readable, unitsFor } from '../geometry.ts';
import { iconBox } from '../icons.ts';
import { popIn, shineSweep, slideIn } from '../moves.ts';
import { CountUp } from '../numbers.ts';
import { type Chip, makeChip } from '../parts.ts';
import { applyAccentColor, flexBox, type Glossy, layoutBox, makeGhost, makeRound } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { fittedText, lineType, revealWordBlock, shrinkToWidth, type WordBlock, wordBlock } from '../text.ts';

/** Smaller ranks are simply there. */
const COUNTED_FROM = 10;

interface Ranked {
  el: HTMLElement;
  count: CountUp;
}

interface Texts {
  tag: Chip | null;
  name: WordBlock;
  strength: WordBlock | null;
  proof: HTMLElement | null;
}

/** The giant rank beside or above the texts, and the room that is left for them. */
function giantRank(context: TemplateContext, layer: Element, rank: number): { ranked: Ranked; room: Rect } {
  const { g, theme, rtl } = context;
  const size = unitsFor(context, 520, 620, 400);
  const isBeside = g.o === 'landscape';
  const column = 0.36 * g.w;
  const el = makeBox(layer, 'el t-num hl', {
    left: isBeside && rtl ? g.x + 0.64 * g.w : g.x,
    top: isBeside ? g.y + g.h / 2 - 0.4 * size : g.y + (g.o === 'portrait' ? 0.02 * g.h : 0),
    width: isBeside ? column : g.w,
    textAlign: isBeside ? 'center' : 'start',
    fontSize: size,
    lineHeight: '0.8',
    transformOrigin: '50% 80%',
  });
  const run = makeBox(el, 'num-ltr', { display: 'inline-block' });
  const hash = makeEl('span', null, run, '#');
  setStyles(hash, { fontSize: '0.42em', position: 'relative', top: '-0.9em', opacity: '0.7' });
  const count = new CountUp(makeEl('span', null, run), rank, theme);
  // Three digits are wider than the column.
  shrinkToWidth([{ el, run, width: isBeside ? column : g.w }]);
  count.lock();
  const above = 0.82 * size;
  const room = isBeside
    ? { x: rtl ? g.x : g.x + 0.4 * g.w, y: g.y, w: 0.6 * g.w, h: g.h }
    : { x: g.x, y: g.y + above, w: g.w, h: g.h - above };
  return { ranked: { el, count }, room };
}

function rankBadge(context: TemplateContext, parent: Element, rank: number, size: number, share: number) {
  const badge = makeRound(parent, size);
  const digits = makeBox(badge.content, 't-num', { fontSize: share * size });
  const count = new CountUp(digits, rank, context.theme);
  count.lock();
  return { ...badge, count };
}

function proofRow(context: TemplateContext, box: Element, text: string, width: number): HTMLElement {
  const { g } = context;
  const row = flexBox(box, { alignItems: 'center', gap: 16 * g.u, marginTop: 8 * g.u });
  const proof = fittedText(context, row, text, {
    ...lineType(context, text, { cls: 't-body t-muted', max: unitsFor(context, 38, 34, 32) }),
    slot: 'proof',
    width: width - 96 * g.u,
    min: 24 * g.u,
    lines: 2,
  });
  const tick = iconBox(row, 'check', 0.9 * Number.parseFloat(proof.style.fontSize), 3);
  tick.style.color = 'var(--acc-text-sm, var(--acc-flat))';
  row.prepend(tick);
  setStyles(proof, { width: 'auto', maxWidth: width - 96 * g.u });
  return row;
}

function makeTexts(context: TemplateContext, box: Element, width: number): Texts {
  const { g, slots, variant, fitter } = context;
  const align = variant === 'badge_center' ? 'center' : 'start';
  const [tag, strength, proof] = [textOf(slots.tag), textOf(slots.strength), textOf(slots.proof)];
  const tagChip = tag
    ? makeChip(context, box, tag, 'tag', readable(context, unitsFor(context, 34, 30, 28)), {
        maxW: 0.8 * width,
      })
    : null;
  const name = wordBlock(box, fitter, {
    text: textOf(slots.name) || ' ',
    cls: 't-caps',
    slot: 'name',
    width,
    max: unitsFor(context, 150, 140, 120),
    min: 56 * g.u,
    lines: 2,
    align,
  });
  const strengthBlock = strength
    ? wordBlock(box, fitter, {
        text: strength,
        cls: 't-acc',
        slot: 'strength',
        width,
        max: unitsFor(context, 88, 92, 76),
        min: 34 * g.u,
        lines: 3,
        align,
      })
    : null;
  if (strengthBlock && !context.rtl) strengthBlock.el.style.lineHeight = '1.02';
  const row = proof ? proofRow(context, box, proof, width) : null;
  return { tag: tagChip, name, strength: strengthBlock, proof: row };
}

/** A quiet card for the texts, with the rank on its far corner. */
function textCard(context: TemplateContext, box: Element, width: number, rank: number | null) {
  const { g } = context;
  const padding = unitsFor(context, 64, 64, 56);
  const el = makeBox(box, '', { position: 'relative', width, flex: 'none' });
  const card = makeGhost(el, 'card', '', { '--r': `${40 * g.u}px` });
  setStyles(card.content, {
    display: 'flex',
    flexDirection: 'column',
    alignItems: 'flex-start',
    gap: unitsFor(context, 26, 22, 20),
    padding,
  });
  let badge: (Glossy & { count: CountUp }) | null = null;
  if (rank !== null) {
    const size = unitsFor(context, 150, 150, 130);
    badge = rankBadge(context, el, rank, size, 0.5);
    setStyles(badge.el, {
      position: 'absolute',
      top: -0.32 * size,
      [endSide(context)]: -0.18 * size,
      zIndex: '3',
    });
  }
  return { card: { ...card, el }, badge, width: width - 2 * padding };
}

export const spotlight = defineTemplate('spotlight', (context) => {
  const { g, root, slots, theme, variant, entrance, ds: dir } = context;
  const layer = makeBox(root, 'el', { inset: '0' });
  applyAccentColor(layer, slots.accent, theme);
  const rank = textOf(slots.rank) === '' ? null : Math.round(numberOf(slots.rank));

  const giant = variant === 'split_rank' && rank !== null ? giantRank(context, layer, rank) : null;
  const isPacked = variant === 'split_rank' && g.o !== 'landscape';
  const isCentred = variant === 'badge_center';
  const gap = unitsFor(context, 26, 20);
  const box = layoutBox(context, {
    align: isCentred ? 'center' : 'start',
    justify: isPacked ? 'start' : 'center',
    gap,
    ...(giant && { rect: giant.room }),
  });
  layer.append(box);
  if (isPacked) box.style.paddingTop = `${24 * g.u}px`;
  const width = giant?.room.w ?? g.w;

  const framed = variant === 'card_left' ? textCard(context, box, width, rank) : null;
  const centred =
    isCentred && rank !== null ? rankBadge(context, box, rank, unitsFor(context, 170, 150, 140), 0.52) : null;
  const badge = framed?.badge ?? centred;
  const texts = makeTexts(context, framed?.card.content ?? box, framed?.width ?? width);
  const count = giant?.ranked.count ?? badge?.count;

  const fromSide = { left: -90, right: 90, bottom: 0 }[entrance] * g.u * dir;
  const fromBelow = entrance === 'bottom' ? 90 * g.u : 0;
  return {
    at(t) {
      if (framed) {
        if (t < 0.67) popIn(framed.card.el, t, introStart, 0.55, 0.86, { x: fromSide, y: fromBelow });
        else applyPose(framed.card.el, { s: breathe(Math.max(0, t - 1.45), 0.008, 3.4), o: 1 });
      }
      if (giant) {
        const progress = progressAt(t, introStart, 0.6);
        const risen = easeOutCubic(progress);
        applyPose(giant.ranked.el, {
          y: 80 * g.u * (1 - risen) + drift(Math.max(0, t - 1), 6 * g.u),
          s: lerp(0.8, 1, easeOutBack(progress)),
          o: risen,
        });
      }
      if (badge) {
        popIn(badge.el, t, 0.44, 0.5, 0.3, { r: -25 * dir, hold: 0.025 });
        shineSweep(badge.shine, t, 0.94);
      }
      if (count && rank !== null && rank >= COUNTED_FROM) count.at(t, 0.44, 0.6);
      poseTexts(texts, t, g.u);
    },
    events: () => [
      { t: framed ? 0.42 : 0.6, type: 'pop', gain: 0.7 },
      ...(rank === null ? [] : [{ t: 1.04, type: 'tick' as const, gain: 0.5 }]),
    ],
  };
});

function poseTexts({ tag, name, strength, proof }: Texts, t: number, unit: number): void {
  revealWordBlock(name, t, 0.3);
  if (tag) {
    popIn(tag.el, t, 0.34, 0.45, 0.5, { hold: 0.018 });
    shineSweep(tag.shine, t, 0.74, 2.6);
  }
  if (strength) revealWordBlock(strength, t, 0.6);
  if (proof) slideIn(proof, t, 0.95, 0.5, 24 * unit);
}
