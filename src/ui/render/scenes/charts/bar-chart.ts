// Values as bars, one of them highlighted.
import { asList, asRecord } from '../../../../shared/basics/records.ts';
import { applyPose, makeBox, makeEl, numberOf, setStyles, textOf } from '../../drawing/elements.ts';
import { breathe, easeOutBack, easeOutCubic, progressAt } from '../../drawing/motion.ts';
import { byOrientation, endSide, readable, startSide, unitsFor } from '../geometry.ts';
import { shineSweep, slideIn, staggerStep } from '../moves.ts';
import { CountUp, isArabicUnit, isWordUnit, splitCurrency } from '../numbers.ts';
import { flexBox, makeGlossy, makeRound } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { fittedText, matchTexts, revealWordBlock, shrinkToWidth } from '../text.ts';
import { titledArea, type TitledArea } from '../titled-area.ts';

const MOST_BARS = 12;
/** Of a capital letter, as a share of its height. */
const LETTER_WIDTH = 0.7;
const FIRST_BAR = 0.47;
const GROWTH = 0.7;
const LONGEST_STEP = 0.22;
/** As high as these are in the size of their letters, with some air. */
const TWO_LINES = 2.4;
/** Of all that the chart reaches over. A head would hide how short a shorter stem is. */
const SHORTEST_STEM = 1 / 3;
/** In units. Two or three bars fill a tall stage no better than this. */
const HIGHEST_ROW = 240;

interface Bar {
  index: number;
  label: string;
  value: number;
  /** Of all that the chart reaches over, from its lowest value or 0 to its highest or 0. */
  share: number;
  /** How much of that lies below 0, the same for all bars. */
  below: number;
  /** The share of the shortest, the same for all bars. */
  shortest: number;
  isHighlight: boolean;
}

interface Fonts {
  value: number;
  label: number;
  /** What the longest value takes in a row. */
  valueWidth: number;
  /** What the longest label takes in a row. The bars have the rest. */
  labelWidth: number;
}

interface ValueText {
  el: HTMLElement;
  run: HTMLElement;
  count: CountUp;
}

interface Shown {
  label: HTMLElement;
  value: ValueText;
  /** What the value may take. */
  valueWidth: number;
  shine: HTMLElement | null;
  pose(t: number, start: number, breath: number): void;
}

/** A tone of the letters' colour. */
export const quiet = (percent: number) => `color-mix(in srgb, var(--ink) ${percent}%, transparent)`;

function readBars(slots: TemplateContext['slots']): Bar[] {
  const bars = asList(slots.bars)
    .slice(0, MOST_BARS)
    .map(asRecord)
    .map(({ label, value }) => ({ label: textOf(label), value: numberOf(value) }));
  const chosen = textOf(slots.highlight) === '' ? NaN : Math.round(numberOf(slots.highlight, NaN));
  const values = bars.map(({ value }) => value);
  const highest = Math.max(...values);
  const lowest = Math.min(0, ...values);
  const reach = Math.max(1e-9, Math.max(0, highest) - lowest);
  const shares = values.map((value) => Math.abs(value) / reach);
  return bars.map((bar, index) => ({
    ...bar,
    index,
    share: shares[index] ?? 0,
    below: -lowest / reach,
    shortest: Math.min(...shares),
    isHighlight: Number.isNaN(chosen) ? bar.value === highest : index === chosen,
  }));
}

/** Whether the longest word under columns would be too small to be read. */
function areTooNarrow(context: TemplateContext, bars: readonly Bar[]): boolean {
  const longest = Math.max(0, ...bars.flatMap(({ label }) => label.split(/\s+/).map((word) => word.length)));
  return context.g.w / bars.length < LETTER_WIDTH * longest * readable(context, 0);
}

/** Of the longest label on one line, or of a part of the row in which it has two. */
function widthOfLabels(
  context: TemplateContext,
  { area, width }: TitledArea,
  bars: readonly Bar[],
  fontSize: number,
): number {
  const sample = makeBox(area, 't-lbl el', { fontSize, whiteSpace: 'nowrap' });
  const widths = bars.map(({ label }) => {
    sample.textContent = label;
    return sample.offsetWidth + 1;
  });
  sample.remove();
  return Math.min(byOrientation(context, 0.3, 0.22, 0.28) * width, Math.max(0, ...widths));
}

/** A counting value with its unit around it. */
export function valueText(
  context: TemplateContext,
  parent: Element,
  value: number,
  fontSize: number,
): ValueText {
  const { theme, slots } = context;
  const { pre, post } = splitCurrency(textOf(slots.unit));
  const el = makeBox(parent, 't-num', { fontSize, flex: 'none' });
  const isArabic = isArabicUnit(post);
  const run = makeBox(el, isArabic ? '' : 'num-ltr', {
    display: 'inline-block',
    whiteSpace: 'nowrap',
    ...(isArabic && { direction: 'rtl' }),
  });
  if (pre) setStyles(makeEl('span', 'hl', run, pre), { fontSize: '0.7em' });
  const count = new CountUp(makeEl('span', null, run), value, theme);
  if (post)
    setStyles(makeEl('span', 'hl', run, post), {
      fontSize: `${readable(context, 0.62 * fontSize) / fontSize}em`,
      marginInlineStart: isWordUnit(post) ? '0.25em' : '0.06em',
    });
  return { el, run, count };
}

function widthOfValues(
  context: TemplateContext,
  { area, width }: TitledArea,
  bars: readonly Bar[],
  fontSize: number,
): number {
  const widths = bars.map(({ value }) => {
    const { el, run, count } = valueText(context, area, value, fontSize);
    count.lock();
    const taken = run.offsetWidth + 1;
    el.remove();
    return taken;
  });
  return Math.min(0.4 * width, Math.max(0, ...widths));
}

function drawRow(
  context: TemplateContext,
  { area, width, height }: TitledArea,
  bar: Bar,
  count: number,
  fonts: Fonts,
): Shown {
  const { g, ds } = context;
  const rowHeight = Math.min(height / count, HIGHEST_ROW * g.u);
  const gap = 20 * g.u;
  const line = flexBox(area, {
    position: 'absolute',
    left: 0,
    top: (height - count * rowHeight) / 2 + bar.index * rowHeight,
    width,
    height: rowHeight,
    alignItems: 'center',
    gap,
  });
  const { labelWidth, valueWidth } = fonts;
  const label = fittedText(context, line, bar.label, {
    cls: 't-lbl',
    slot: `bars.${bar.index}.label`,
    width: labelWidth,
    max: fonts.label,
    min: 18 * g.u,
    lines: rowHeight > TWO_LINES * fonts.label ? 2 : 1,
    align: 'end',
  });
  const thickness = 0.56 * rowHeight;
  const room = width - labelWidth - 2 * gap - valueWidth;
  const length = room * bar.share;
  const isBelow = bar.value < 0;
  const styles = {
    width: length,
    height: thickness,
    flex: 'none',
    borderRadius: thickness / 2,
    marginInlineStart: room * bar.below - (isBelow ? length : 0),
    transformOrigin: `${(isBelow ? endSide : startSide)(context)} center`,
  };
  const glossy = bar.isHighlight ? makeGlossy(line, 'pill', '', styles) : null;
  const el = glossy?.el ?? makeBox(line, '', { ...styles, background: quiet(24) });
  const value = valueText(context, line, bar.value, fonts.value);
  return {
    label,
    value,
    valueWidth,
    shine: glossy?.shine ?? null,
    pose(t, start, breath) {
      const progress = progressAt(t, start, GROWTH);
      applyPose(el, { sx: easeOutBack(progress, 1.1) * breath, o: easeOutCubic(Math.min(1, 3 * progress)) });
      slideIn(value.el, t, start + 0.1, 0.4, 0, -20 * g.u * ds);
    },
  };
}

const hasStem = ({ variant }: TemplateContext, { below, shortest }: Bar) =>
  variant === 'lollipop' && below === 0 && shortest >= SHORTEST_STEM;

/** A column's bar, or its stem with a round head. */
function makeColumnBar(
  context: TemplateContext,
  area: Element,
  bar: Bar,
  column: number,
  place: Record<string, number>,
) {
  const { g } = context;
  const { width = 0, top = 0 } = place;
  const isBelow = bar.value < 0;
  const styles = { ...place, transformOrigin: isBelow ? '50% 0' : '50% 100%' };
  if (!hasStem(context, bar)) {
    const round = Math.min(26 * g.u, width / 2);
    const [far, near] = [`${round}px ${round}px`, `${6 * g.u}px ${6 * g.u}px`];
    const corners = isBelow ? `${near} ${far}` : `${far} ${near}`;
    const glossy = bar.isHighlight ? makeGlossy(area, 'card', 'el', { ...styles, '--r': corners }) : null;
    const el = glossy?.el ?? makeBox(area, 'el', { ...styles, borderRadius: corners, background: quiet(15) });
    return { el, shine: glossy?.shine ?? null, head: null, headSize: 0 };
  }
  const background = bar.isHighlight ? 'var(--acc-flat)' : quiet(24);
  const el = makeBox(area, 'el', { ...styles, borderRadius: width, background });
  const headSize = Math.min(0.62 * column, 110 * g.u);
  const at = { left: (place.left ?? 0) + width / 2 - headSize / 2, top: top - headSize / 2, zIndex: '1' };
  const head = bar.isHighlight
    ? makeRound(area, headSize, 'el', at).el
    : makeBox(area, 'el', {
        ...at,
        width: headSize,
        height: headSize,
        borderRadius: '50%',
        border: `${4 * g.u}px solid ${quiet(30)}`,
        background: 'var(--surface)',
      });
  return { el, shine: null, head, headSize };
}

function drawColumn(
  context: TemplateContext,
  { area, width, height }: TitledArea,
  bar: Bar,
  count: number,
  fonts: Fonts,
): Shown {
  const { g, rtl } = context;
  const column = width / count;
  const left = (rtl ? count - 1 - bar.index : bar.index) * column;
  const isStem = hasStem(context, bar);
  const headRoom = isStem ? Math.min(0.62 * column, 110 * g.u) / 2 : 0;
  const floor = height - 2.6 * fonts.label - 20 * g.u;
  // A head must not push its value out of the band above the plot, or below it.
  const band = 1.3 * fonts.value + headRoom;
  const plot = floor - band * (bar.below > 0 ? 2 : 1);
  const isBelow = bar.value < 0;
  const baseline = band + plot * (1 - bar.below);
  const barWidth = Math.min(column * (isStem ? 0.14 : 0.62), 180 * g.u);
  const barHeight = plot * bar.share;
  const top = isBelow ? baseline : baseline - barHeight;
  if (bar.index === 0) makeBox(area, 'el hair', { left: 0, top: baseline, width, height: 3 * g.u });
  const { el, shine, head, headSize } = makeColumnBar(context, area, bar, column, {
    left: left + (column - barWidth) / 2,
    top,
    width: barWidth,
    height: barHeight,
  });

  const valueBox = makeBox(area, 'el', {
    left,
    top: isBelow ? top + barHeight + 6 * g.u : top - 1.1 * fonts.value - 6 * g.u - headSize / 2,
    width: column,
    display: 'flex',
    justifyContent: 'center',
    ...(bar.isHighlight && { color: 'var(--acc-flat)' }),
  });
  const value = valueText(context, valueBox, bar.value, fonts.value);
  const labelBox = makeBox(area, 'el', {
    left: left + 4 * g.u,
    top: floor + 18 * g.u,
    width: column - 8 * g.u,
  });
  const slot = `bars.${bar.index}.label`;
  const room = column - 8 * g.u;
  const label = fittedText(context, labelBox, bar.label, {
    cls: 't-lbl',
    slot,
    width: room,
    max: fonts.label,
    min: 16 * g.u,
    lines: 2,
    align: 'center',
  });
  return {
    label,
    value,
    valueWidth: column - 12 * g.u,
    shine,
    pose(t, start, breath) {
      const progress = progressAt(t, start, GROWTH);
      const grown = easeOutBack(progress, 1.1);
      applyPose(el, { sy: grown * breath, o: easeOutCubic(Math.min(1, 3 * progress)) });
      const y = (isBelow ? -1 : 1) * barHeight * (1 - grown);
      const o = easeOutCubic(Math.min(1, 2.5 * progress));
      applyPose(valueBox, { y, o });
      if (head) applyPose(head, { y, s: 0.5 + 0.5 * easeOutBack(progress), o });
    },
  };
}

export const barChart = defineTemplate('bar_chart', (context) => {
  const { g, slots, variant } = context;
  const bars = readBars(slots);
  const isRows = variant === 'horizontal' || areTooNarrow(context, bars);
  const valueFont = unitsFor(context, 50, 46, 40);
  const label = readable(context, unitsFor(context, 30, 32, 26) * (isRows ? 1.2 : 1));
  const frame = titledArea(context);
  const fonts: Fonts = {
    value: valueFont,
    valueWidth: widthOfValues(context, frame, bars, valueFont),
    label,
    labelWidth: widthOfLabels(context, frame, bars, label),
  };
  const count = Math.max(1, bars.length);
  const shown = bars.map((bar) => (isRows ? drawRow : drawColumn)(context, frame, bar, count, fonts));
  matchTexts(
    context,
    shown.map(({ label }) => label),
    fonts.label,
  );
  shrinkToWidth(shown.map(({ value, valueWidth }) => ({ ...value, width: valueWidth })));
  for (const { value } of shown) value.count.lock();

  const step = Math.min(LONGEST_STEP, staggerStep(context, count));
  const settled = FIRST_BAR + step * (count - 1) + GROWTH;
  return {
    at(t) {
      revealWordBlock(frame.title, t, introStart);
      shown.forEach(({ label, value, shine, pose }, index) => {
        const start = FIRST_BAR + index * step;
        slideIn(label, t, 0.37 + 0.05 * index, 0.4, 14 * g.u);
        pose(t, start, breathe(Math.max(0, t - settled - 0.2), 0.012, 2.8, 0.7 * index));
        value.count.at(t, start, GROWTH);
        if (shine) shineSweep(shine, t, settled + 0.2, 2.6);
      });
    },
    events: () => [
      { t: FIRST_BAR, type: 'tick', gain: 0.45 },
      { t: settled, type: 'thunk', gain: 0.6 },
    ],
  };
});
