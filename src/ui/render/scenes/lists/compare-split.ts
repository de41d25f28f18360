// One thing against another.
import { asList, asRecord } from '../../../../shared/basics/records.ts';
import { applyPose, makeBox, setStyles, textOf } from '../../drawing/elements.ts';
import { breathe, easeOutBack, easeOutCubic, progressAt } from '../../drawing/motion.ts';
import { unitsFor } from '../geometry.ts';
import { popIn, shineSweep, slideIn } from '../moves.ts';
import { matchChips } from '../parts.ts';
import {
  flexBox,
  type Ghost,
  type Glossy,
  layoutBox,
  makeGhost,
  makeGlossy,
  makeRound,
} from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { fittedText, matchTexts } from '../text.ts';

const MOST_POINTS = 3;
const DOT = '0.3em';

interface Side {
  card: Ghost;
  label: HTMLElement;
  header: Ghost & Partial<Glossy>;
  rows: HTMLElement[];
  points: HTMLElement[];
}

function headerPill(context: TemplateContext, card: Element, side: 'a' | 'b', text: string, width: number) {
  const { g, slots } = context;
  const isWinner = slots.winner === side;
  const header: Side['header'] = isWinner ? makeGlossy(card) : makeGhost(card, 'pill');
  setStyles(header.el, { alignSelf: 'flex-start', flex: 'none' });
  setStyles(header.content, { padding: `${14 * g.u}px ${30 * g.u}px` });
  const room = width - 120 * g.u;
  const max = unitsFor(context, 58, 52, 46);
  const label = fittedText(context, header.content, text, {
    cls: 't-caps',
    slot: `${side}.label`,
    width: room,
    max,
    min: 26 * g.u,
    lines: 1,
  });
  setStyles(label, { width: 'auto', maxWidth: room, whiteSpace: 'nowrap' });
  if (isWinner) label.style.color = 'var(--acc-ink, white)';
  return { header, label };
}

function makeSide(
  context: TemplateContext,
  pair: Element,
  side: 'a' | 'b',
  width: number,
  font: number,
): Side {
  const { g, slots } = context;
  const { label, points } = asRecord(slots[side]);
  const card = makeGhost(pair, 'card', '', { width, flex: 'none', '--r': `${34 * g.u}px` });
  setStyles(card.content, {
    display: 'flex',
    flexDirection: 'column',
    gap: 18 * g.u,
    padding: `${28 * g.u}px ${30 * g.u}px ${34 * g.u}px`,
  });
  const pill = headerPill(context, card.content, side, textOf(label), width);
  const texts: HTMLElement[] = [];
  const rows = asList(points)
    .slice(0, MOST_POINTS)
    .map((point, index) => {
      const row = flexBox(card.content, { gap: 16 * g.u });
      // A tick or a cross would judge a point that only the words can.
      const dot = { flex: 'none', width: DOT, height: DOT, marginTop: '0.5em', borderRadius: '50%' };
      makeBox(row, '', { ...dot, background: 'var(--acc-flat)' });
      const room = width - 60 * g.u - font - 16 * g.u;
      const slot = `${side}.points.${index}`;
      texts.push(
        fittedText(context, row, textOf(point), {
          cls: 't-caps t-point',
          slot,
          width: room,
          max: font,
          min: 22 * g.u,
          lines: 2,
        }),
      );
      return row;
    });
  return { card, ...pill, rows, points: texts };
}

/** Between the two cards, at the middle of their gap or half-way down. */
function versusBadge(
  context: TemplateContext,
  pair: Element,
  first: Ghost,
  isStacked: boolean,
  gap: number,
): Glossy {
  const size = unitsFor(context, 130, 120, 110);
  const badge = makeRound(pair, size, 'el');
  const middle = isStacked ? first.el.offsetHeight + gap / 2 : first.el.offsetHeight / 2;
  setStyles(badge.el, { left: `calc(50% - ${size / 2}px)`, top: middle - size / 2, zIndex: '3' });
  const isArabic = context.rtl && /^ar\b/i.test(context.theme.lang);
  const text = makeBox(badge.content, 't-acc', {
    fontSize: (isArabic ? 0.28 : 0.46) * size,
    lineHeight: '1',
  });
  text.textContent = isArabic ? 'مقابل' : 'vs';
  text.lang = isArabic ? 'ar' : 'en';
  return badge;
}

function verdictPill(context: TemplateContext, box: Element, text: string): Ghost & { text: HTMLElement } {
  const { g } = context;
  const pill = makeGhost(box, 'pill', '', { flex: 'none' });
  setStyles(pill.content, { padding: `${16 * g.u}px ${36 * g.u}px` });
  const room = 0.86 * g.w;
  const max = unitsFor(context, 54, 50, 46);
  const el = fittedText(context, pill.content, text, {
    cls: 't-acc',
    slot: 'verdict',
    width: room,
    max,
    min: 26 * g.u,
    lines: 2,
    align: 'center',
  });
  setStyles(el, { width: 'auto', maxWidth: room, color: 'var(--ink)' });
  return { ...pill, text: el };
}

export const compareSplit = defineTemplate('compare_split', (context) => {
  const { g, slots, variant, isPinned, ds: dir } = context;
  // Only a wide stage has room beside a card.
  const isStacked = g.o !== 'landscape';
  // Not all that is compared is a contest, so "vs" stands there only where it is asked for.
  const hasBadge = isPinned && variant !== 'side_by_side';
  // The badge may cover the cards' edges, but not what they say.
  const gap = !hasBadge ? 34 * g.u : isStacked ? 90 * g.u : unitsFor(context, 62, 84, 52);
  const width = isStacked ? g.w : (g.w - gap) / 2;
  const font = unitsFor(context, 50, 42, 36);

  const box = layoutBox(context, { gap: unitsFor(context, 40, 34, 30) });
  const pair = flexBox(box, {
    position: 'relative',
    width: g.w,
    flexDirection: isStacked ? 'column' : 'row',
    alignItems: 'stretch',
    gap,
  });
  const sides = (['a', 'b'] as const).map((side) => makeSide(context, pair, side, width, font));
  matchChips(context, sides, font);
  const verdictText = textOf(slots.verdict);
  const verdict = verdictText ? verdictPill(context, box, verdictText) : null;
  matchTexts(context, [...sides.flatMap(({ points }) => points), ...(verdict ? [verdict.text] : [])], font);
  const [first] = sides;
  const badge = hasBadge && first ? versusBadge(context, pair, first.card, isStacked, gap) : null;

  return {
    at(t) {
      sides.forEach(({ card, header, rows }, index) => {
        const away = index === 0 ? -1 : 1;
        const from = isStacked ? { y: 60 * g.u * away } : { x: 80 * g.u * away * dir };
        popIn(card.el, t, introStart + 0.18 * index, 0.55, 0.9, from);
        popIn(header.el, t, 0.32 + 0.18 * index, 0.45, 0.6);
        if (header.shine) shineSweep(header.shine, t, 1.27, 2.8);
        rows.forEach((row, point) =>
          slideIn(row, t, 0.72 + 0.1 * index + 0.2 * point, 0.45, 0, 30 * g.u * away * dir),
        );
      });
      if (badge) {
        const progress = progressAt(t, 0.67, 0.5);
        applyPose(badge.el, {
          r: -90 * (1 - easeOutCubic(progress)),
          s: easeOutBack(progress, 2) * breathe(Math.max(0, t - 2.22), 0.03, 2),
          o: easeOutCubic(Math.min(1, 3 * progress)),
        });
        shineSweep(badge.shine, t, 1.17);
      }
      if (verdict) popIn(verdict.el, t, 1.72, 0.5, 0.7, { y: 30 * g.u });
    },
    events: () => [
      { t: introStart, type: 'whoosh', gain: 0.55 },
      { t: 0.92, type: 'thunk', gain: 0.6 },
    ],
  };
});
