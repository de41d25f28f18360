// A table of two values for each row, as two bars that can be compared by eye.
import { asList, asRecord } from '../../../../shared/basics/records.ts';
import { applyPose, makeBox, numberOf, textOf } from '../../drawing/elements.ts';
import { easeOutBack, easeOutCubic, progressAt } from '../../drawing/motion.ts';
import { byOrientation, endSide, readable, startSide, unitsFor } from '../geometry.ts';
import { slideIn, staggerStep } from '../moves.ts';
import { isWordUnit } from '../numbers.ts';
import { flexBox } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { fittedText, matchTexts, revealWordBlock, shrinkToWidth } from '../text.ts';
import { titledArea } from '../titled-area.ts';
import { quiet, valueText } from './bar-chart.ts';

const MOST_ROWS = 7;
const FIRST_ROW = 0.47;
const GROWTH = 0.7;
/** The earlier or lesser value is quiet, so that the two are told apart without their colours too. */
const FILLS = [quiet(26), 'var(--acc-mid)'] as const;
/** In units. Few rows fill the scene as well as many. */
const HIGHEST_ROW = 320;
/** How much of a row its two bars take. */
const BARS_SHARE = 0.78;
const VALUE_SHARE = 0.28;

interface Row {
  label: string;
  values: readonly [first: number, second: number];
}

function readRows(rows: unknown): Row[] {
  return asList(rows)
    .slice(0, MOST_ROWS)
    .map(asRecord)
    .map(({ label, first, second }) => ({
      label: textOf(label),
      values: [numberOf(first), numberOf(second)],
    }));
}

/** Which bar is which. */
function makeLegend(
  context: TemplateContext,
  area: Element,
  names: readonly string[],
  unit: string,
  size: number,
): HTMLElement {
  const { g } = context;
  const legend = flexBox(area, { gap: 44 * g.u, height: 1.9 * size, alignItems: 'flex-start' });
  names.forEach((name, index) => {
    const entry = flexBox(legend, { gap: 14 * g.u, alignItems: 'center' });
    makeBox(entry, '', {
      width: 0.9 * size,
      height: 0.9 * size,
      borderRadius: 0.2 * size,
      background: FILLS[index] ?? '',
    });
    makeBox(entry, 't-lbl', { fontSize: size }).textContent = name;
  });
  if (unit) makeBox(legend, 't-lbl', { fontSize: size }).textContent = `(${unit})`;
  return legend;
}

export const pairedBars = defineTemplate('paired_bars', (context) => {
  const { g, slots, ds: dir } = context;
  const rows = readRows(slots.rows);
  const frame = titledArea(context);
  const { area, width, height } = frame;
  const font = readable(context, unitsFor(context, 46, 34, 34));
  // A word beside each value would leave the figures no room.
  const unit = textOf(slots.unit);
  const isWord = isWordUnit(unit);
  const legendFont = readable(context, unitsFor(context, 34, 32, 28));
  const legend = makeLegend(context, area, asList(slots.names).map(textOf), isWord ? unit : '', legendFont);
  const valued = isWord ? { ...context, slots: { ...slots, unit: '' } } : context;
  const rowHeight = Math.min((height - 1.9 * legendFont) / Math.max(1, rows.length), HIGHEST_ROW * g.u);
  const labelFont = Math.max(1.1 * font, Math.min(0.24 * rowHeight, unitsFor(context, 60, 56, 52)));
  const thickness = (BARS_SHARE * rowHeight) / 2;
  const valueFont = Math.min(0.8 * thickness, unitsFor(context, 72, 64, 60));
  const labelWidth = byOrientation(context, 0.3, 0.22, 0.28) * width;
  const gap = 18 * g.u;
  const room = (1 - VALUE_SHARE) * (width - labelWidth - gap);

  const all = rows.flatMap(({ values }) => values);
  const lowest = Math.min(0, ...all);
  const reach = Math.max(1e-9, Math.max(0, ...all) - lowest);
  const drawn = rows.map((row, index) => {
    const line = flexBox(area, { height: rowHeight, alignItems: 'center', gap });
    const label = fittedText(context, line, row.label, {
      cls: 't-lbl',
      slot: `rows.${index}.label`,
      width: labelWidth,
      max: labelFont,
      min: 18 * g.u,
      lines: 2,
      align: 'end',
    });
    const pair = flexBox(line, { flexDirection: 'column', gap: 0.06 * thickness });
    const bars = row.values.map((value, which) => {
      const bar = flexBox(pair, { height: thickness, alignItems: 'center', gap: 12 * g.u });
      const length = (room * Math.abs(value)) / reach;
      const el = makeBox(bar, '', {
        width: length,
        height: 0.86 * thickness,
        flex: 'none',
        borderRadius: 8 * g.u,
        background: FILLS[which] ?? '',
        marginInlineStart: (room * -lowest) / reach - (value < 0 ? length : 0),
        transformOrigin: `${(value < 0 ? endSide : startSide)(context)} center`,
      });
      const text = valueText(valued, bar, value, valueFont);
      return { el, text };
    });
    return { label, bars };
  });
  matchTexts(
    context,
    drawn.map(({ label }) => label),
    labelFont,
  );
  const values = drawn.flatMap(({ bars }) => bars.map(({ text }) => text));
  shrinkToWidth(
    values.map((text) => ({ ...text, width: VALUE_SHARE * (width - labelWidth - gap) - 12 * g.u })),
  );

  for (const { count } of values) count.lock();

  const step = staggerStep(context, rows.length);
  const settled = FIRST_ROW + step * Math.max(0, rows.length - 1) + GROWTH;
  return {
    at(t) {
      revealWordBlock(frame.title, t, introStart);
      slideIn(legend, t, 0.3, 0.4, 14 * g.u);
      drawn.forEach(({ label, bars }, index) => {
        const start = FIRST_ROW + index * step;
        slideIn(label, t, start - 0.1, 0.4, 14 * g.u);
        bars.forEach(({ el, text }, which) => {
          const progress = progressAt(t, start + 0.15 * which, GROWTH);
          applyPose(el, { sx: easeOutBack(progress, 1.05), o: easeOutCubic(Math.min(1, 3 * progress)) });
          slideIn(text.el, t, start + 0.15 * which + 0.25, 0.4, 0, -20 * g.u * dir);
        });
      });
    },
    events: () => [
      { t: FIRST_ROW, type: 'tick', gain: 0.45 },
      { t: settled, type: 'thunk', gain: 0.6 },
    ],
  };
});
