// Ranked rows with bars, or a podium with the rest below it.
import { asList, asRecord } from '../../../../shared/basics/records.ts';
import { applyPose, makeBox, numberOf, textOf } from '../../drawing/elements.ts';
import { breathe, easeOutBack, easeOutCubic, progressAt } from '../../drawing/motion.ts';
import { startSide, unitsFor } from '../geometry.ts';
import { popIn, shineSweep, slideIn, staggerStep } from '../moves.ts';
import { CountUp } from '../numbers.ts';
import { position } from '../parts.ts';
import { flexBox, type Glossy, makeGhost, makeGlossy } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { fittedText, matchTexts, revealWordBlock, shrinkToWidth } from '../text.ts';
import { titledArea, type TitledArea } from '../titled-area.ts';

const MOST_ROWS = 6;
const ON_PODIUM = 3;
const FIRST_ROW = 0.47;
const LONGEST_STEP = 0.28;
/** A lower pillar has no room for its place. */
const LOWEST_PILLAR = 0.3;
/** Second place stands first, as seen by the reader. */
const PODIUM_ORDER = [1, 0, 2] as const;
const QUIET_BAR = 'color-mix(in srgb, var(--ink) 15%, transparent)';

interface Row {
  index: number;
  name: string;
  value: number;
  display: string;
  /** Of the largest. */
  share: number;
}

/** In letters. A longer name would be too small to read beside its bar, and above a pillar. */
const SHORT_NAME = 16;

const hasRoomBeside = ({ name }: Pick<Row, 'name'>) => name.length <= SHORT_NAME;

/** Whether each name stands above its bar, with the width of the stage. */
const isAboveBars = ({ g, variant, slots }: TemplateContext) =>
  variant === 'bars_under' || g.o === 'portrait' || !readRows(slots.rows).every(hasRoomBeside);

/** Whether pillars as high as their values would look like a podium. Of times, the best are the lowest. */
function makesPodium(rows: readonly Row[]): boolean {
  const onIt = rows.slice(0, ON_PODIUM);
  const isFalling = onIt.every(({ value }, index) => value <= (onIt[index - 1]?.value ?? Infinity));
  return (
    onIt.length === ON_PODIUM &&
    isFalling &&
    onIt.every(({ name, value, share }) => hasRoomBeside({ name }) && value > 0 && share >= LOWEST_PILLAR)
  );
}

interface Shown {
  pose(t: number, start: number, settled: number): void;
}

interface ValueText {
  el: HTMLElement;
  run: HTMLElement;
  count: CountUp | null;
}

function readRows(rows: unknown): Row[] {
  const read = asList(rows)
    .slice(0, MOST_ROWS)
    .map(asRecord)
    .map(({ name, value, display }, index) => ({
      index,
      name: textOf(name),
      value: numberOf(value),
      display: textOf(display),
    }));
  const largest = Math.max(1e-9, ...read.map(({ value }) => Math.abs(value)));
  return read.map((row) => ({ ...row, share: Math.abs(row.value) / largest }));
}

function valueText({ theme }: TemplateContext, parent: Element, row: Row, fontSize: number): ValueText {
  const el = makeBox(parent, 't-num', { fontSize, flex: 'none' });
  const run = makeBox(el, 'num-ltr', { display: 'inline-block' });
  run.dataset.slot = `rows.${row.index}.${row.display ? 'display' : 'value'}`;
  if (row.display) {
    run.textContent = row.display;
    return { el, run, count: null };
  }
  return { el, run, count: new CountUp(run, row.value, theme) };
}

function makePillar(
  context: TemplateContext,
  area: Element,
  row: Row,
  { left, column, zone }: { left: number; column: number; zone: number },
) {
  const { g } = context;
  const { index } = row;
  const isFirst = index === 0;
  const width = 0.88 * column;
  const height = zone * 0.56 * row.share;
  const top = zone - height;
  const styles = {
    left: left + 0.06 * column,
    top,
    width,
    height,
    '--r': `${28 * g.u}px ${28 * g.u}px ${8 * g.u}px ${8 * g.u}px`,
    transformOrigin: '50% 100%',
  };
  const pillar: { el: HTMLElement; content: HTMLElement; shine?: HTMLElement } = isFirst
    ? makeGlossy(area, 'card', 'el', styles)
    : makeGhost(area, 'card', 'el', styles);
  const place = makeBox(pillar.content, 't-num', {
    paddingTop: 18 * g.u,
    textAlign: 'center',
    fontSize: Math.min(0.42 * width, 0.55 * height),
    color: isFirst ? 'var(--acc-ink, white)' : 'var(--acc-flat)',
  });
  place.textContent = String(index + 1);

  const above = makeBox(area, 'el', {
    left: left + 0.06 * column,
    bottom: `calc(100% - ${top - 16 * g.u}px)`,
    width,
    display: 'flex',
    flexDirection: 'column',
    alignItems: 'center',
    gap: 6 * g.u,
  });
  const nameSlot = `rows.${index}.name`;
  // Who won is what people look for.
  const max = unitsFor(context, 76, 56, 54);
  const name = fittedText(context, above, row.name, {
    cls: 't-caps',
    slot: nameSlot,
    width,
    max,
    min: 16 * g.u,
    lines: 2,
    align: 'center',
  });
  const value = valueText(context, above, row, unitsFor(context, 62, 50, 46));
  return { pillar, above, name, value, width };
}

function drawPodium(
  context: TemplateContext,
  { area, width }: TitledArea,
  rows: readonly Row[],
  zone: number,
): Shown[] {
  const { g, rtl } = context;
  const column = width / ON_PODIUM;
  const made = rows.map((row) => {
    const at = PODIUM_ORDER.findIndex((place) => place === row.index);
    const left = (rtl ? ON_PODIUM - 1 - at : at) * column;
    return makePillar(context, area, row, { left, column, zone });
  });
  matchTexts(
    context,
    made.map(({ name }) => name),
    unitsFor(context, 76, 56, 54),
  );
  shrinkToWidth(made.map(({ value, width: room }) => ({ ...value, width: room })));
  for (const { value } of made) value.count?.lock();
  return made.map(({ pillar, above, value }) => ({
    pose(t, start, settled) {
      const progress = progressAt(t, start, 0.65);
      applyPose(pillar.el, {
        sy: easeOutBack(progress, 1.2),
        o: easeOutCubic(Math.min(1, 3 * progress)),
      });
      if (pillar.shine) shineSweep(pillar.shine, t, settled + 0.2, 2.6);
      popIn(above, t, start + 0.39, 0.45, 0.6, { y: 20 * g.u });
      value.count?.at(t, start + 0.12, 0.65);
    },
  }));
}

interface LadderRow {
  line: HTMLElement;
  bar: HTMLElement;
  shine: Glossy['shine'] | null;
  name: HTMLElement;
  value: ValueText;
  row: Row;
}

function makeBar(context: TemplateContext, parent: Element, { index }: Row, length: number, height: number) {
  const styles = {
    width: length,
    height,
    flex: 'none',
    borderRadius: height,
    transformOrigin: `${startSide(context)} center`,
  };
  if (index === 0) return makeGlossy(parent, 'pill', '', styles);
  return { el: makeBox(parent, '', { ...styles, background: QUIET_BAR }), shine: null };
}

/** The room that a row's value may take. */
const VALUE_ROOM = { under: 0.42, right: 0.2 };

function makeLadderRow(
  context: TemplateContext,
  { area, width }: TitledArea,
  row: Row,
  top: number,
  height: number,
): LadderRow {
  const { g } = context;
  const isUnder = isAboveBars(context);
  const valueFont = unitsFor(context, 48, 44, 40);
  const gap = 22 * g.u;
  const line = flexBox(area, {
    position: 'absolute',
    top,
    left: 0,
    width,
    height,
    alignItems: 'center',
    gap,
  });
  const number = makeBox(line, 't-num hl num-ltr', {
    width: 1.5 * valueFont,
    flex: 'none',
    fontSize: 1.2 * valueFont,
  });
  number.textContent = position(row.index);

  const nameWidth = (isUnder ? 0.55 : 0.26) * width;
  const max = unitsFor(context, 46, 42, 38);
  const makeName = (parent: Element) =>
    fittedText(context, parent, row.name, {
      cls: 't-caps',
      slot: `rows.${row.index}.name`,
      width: nameWidth,
      max,
      min: 16 * g.u,
      lines: 2,
    });
  if (!isUnder) {
    const name = makeName(line);
    const room = width - nameWidth - 1.5 * valueFont - 3.2 * valueFont - 66 * g.u;
    const bar = makeBar(context, line, row, room * row.share, 0.42 * height);
    return {
      line,
      bar: bar.el,
      shine: bar.shine,
      name,
      value: valueText(context, line, row, valueFont),
      row,
    };
  }
  const column = flexBox(line, { flexDirection: 'column', flex: '1', gap: 10 * g.u });
  const heading = flexBox(column, { alignItems: 'baseline', justifyContent: 'space-between', gap: 16 * g.u });
  const name = makeName(heading);
  const value = valueText(context, heading, row, valueFont);
  const thickness = Math.max(14 * g.u, 0.2 * height);
  const room = width - 1.5 * valueFont - gap;
  const bar = makeBar(context, column, row, room * row.share, thickness);
  return { line, bar: bar.el, shine: bar.shine, name, value, row };
}

function drawLadder(context: TemplateContext, frame: TitledArea, rows: readonly Row[], top: number): Shown[] {
  const { g, ds } = context;
  const isUnder = isAboveBars(context);
  const height = Math.min((frame.height - top) / Math.max(1, rows.length), unitsFor(context, 190, 150, 140));
  const made = rows.map((row, index) => makeLadderRow(context, frame, row, top + index * height, height));
  matchTexts(
    context,
    made.map(({ name }) => name),
    unitsFor(context, 46, 42, 38),
  );
  const valueWidth = isUnder
    ? (frame.width - 1.5 * unitsFor(context, 48, 44, 40)) * VALUE_ROOM.under - 38 * g.u
    : 3.2 * unitsFor(context, 48, 44, 40);
  shrinkToWidth(made.map(({ value }) => ({ ...value, width: valueWidth })));
  for (const { value } of made) value.count?.lock();
  return made.map(({ line, bar, shine, value, row }) => ({
    pose(t, start, settled) {
      slideIn(line, t, start, 0.45, 0, -40 * g.u * ds);
      const progress = progressAt(t, start + 0.12, 0.65);
      const breath = breathe(Math.max(0, t - settled - 0.3), 0.01, 3, row.index);
      applyPose(bar, { sx: easeOutBack(progress, 1.1) * breath, o: easeOutCubic(Math.min(1, 3 * progress)) });
      if (shine) shineSweep(shine, t, settled + 0.2, 2.6);
      value.count?.at(t, start + 0.12, 0.65);
    },
  }));
}

export const rankingLadder = defineTemplate(
  'ranking_ladder',
  (context) => {
    const { slots, variant } = context;
    const rows = readRows(slots.rows);
    const frame = titledArea(context);
    const hasPodium = variant === 'podium' && makesPodium(rows);
    const zone = (rows.length > ON_PODIUM ? 0.62 : 0.9) * frame.height;
    const podium = hasPodium ? drawPodium(context, frame, rows.slice(0, ON_PODIUM), zone) : [];
    const ladder = drawLadder(
      context,
      frame,
      hasPodium ? rows.slice(ON_PODIUM) : rows,
      hasPodium ? 0.66 * frame.height : 0,
    );
    // The winner comes last.
    const entering = [...podium.toReversed(), ...ladder];

    const step = Math.min(LONGEST_STEP, staggerStep(context, rows.length));
    const settled = FIRST_ROW + step * (rows.length - 1) + 0.65;
    return {
      at(t) {
        revealWordBlock(frame.title, t, introStart);
        entering.forEach((shown, index) => shown.pose(t, FIRST_ROW + index * step, settled));
      },
      events: () => [
        { t: FIRST_ROW, type: 'tick', gain: 0.45 },
        { t: settled, type: 'thunk', gain: 0.6 },
      ],
    };
  },
  { isPlaced: (variant) => variant === 'podium' },
);
