// Pieces that many templates show: a chip with a label, and a large number that counts.
import { makeBox, makeEl, setStyles } from '../drawing/elements.ts';
import type { FitSpec } from '../drawing/fitting.ts';
import { byOrientation } from './geometry.ts';
import {
  areAmounts,
  CountUp,
  countsUp,
  decimalsOf,
  formatNumber,
  isArabicUnit,
  isWordUnit,
  watermarkNumber,
} from './numbers.ts';
import { type Align, type Glossy, makeGlossy } from './surfaces.ts';
import type { TemplateContext } from './template.ts';

/** "01", always in western digits. */
export function position(index: number): string {
  return String(index + 1).padStart(2, '0');
}

export interface Chip extends Glossy {
  label: HTMLElement;
}

const SMALLEST_LABEL = 0.6;
/** Signs that belong to the number; other suffixes are words, and smaller. */
const SIGNS = ['%', '٪', '+', 'x', '×'];

export function makeChip(
  { fitter }: Pick<TemplateContext, 'fitter'>,
  parent: Element,
  text: string,
  slot: string,
  size: number,
  { padX = 1.05, maxW }: { padX?: number; maxW?: number } = {},
): Chip {
  const fontSize = fitter.grown(size);
  const chip = makeGlossy(parent, 'pill', 'chip', {
    display: 'inline-flex',
    flex: 'none',
    alignItems: 'center',
    justifyContent: 'center',
  });
  setStyles(chip.content, {
    padding: `${0.52 * fontSize}px ${padX * fontSize}px ${0.5 * fontSize}px`,
    whiteSpace: 'nowrap',
  });
  const label = makeEl('div', 't-lbl', chip.content, text);
  setStyles(label, { fontSize, whiteSpace: 'nowrap' });
  label.dataset.slot = slot;
  if (maxW !== undefined) {
    setStyles(label, { maxWidth: maxW, overflow: 'visible' });
    fitter.fit({ el: label, slot, max: fontSize, min: SMALLEST_LABEL * fontSize });
  }
  return { ...chip, label };
}

/** Gives the labels of a row of chips one size. */
export function matchChips(
  { fitter }: Pick<TemplateContext, 'fitter'>,
  chips: readonly Pick<Chip, 'label'>[],
  fontSize: number,
): void {
  const specs = chips.map(({ label }): FitSpec => ({
    el: label,
    slot: label.dataset.slot ?? '',
    max: Number.parseFloat(label.style.fontSize),
    min: SMALLEST_LABEL * fontSize,
  }));
  if (specs.length > 0) fitter.fitGroup(specs);
}

export interface NumberBlock {
  el: HTMLElement;
  count: CountUp;
}

export interface NumberBlockOptions {
  value: number;
  prefix?: string;
  suffix?: string;
  slot: string;
  max: number;
  min: number;
  width: number;
  align?: Align;
}

export function numberBlock(
  { fitter, theme }: Pick<TemplateContext, 'fitter' | 'theme'>,
  parent: Element,
  { value, prefix = '', suffix: given = '', slot, max, min, width, align = 'center' }: NumberBlockOptions,
): NumberBlock {
  // The Arabic sign belongs to Arabic digits: beside others it is a speck.
  const suffix = given.trim() === '٪' && theme.digits !== 'eastern' ? '%' : given;
  const el = makeBox(parent, 't-num numblk', {
    width,
    textAlign: align,
    whiteSpace: 'nowrap',
    flex: 'none',
  });
  el.dataset.slot = slot;
  // The box follows the stage's direction, and the number inside it reads from left to right. An Arabic unit follows
  // the number on its left.
  const isArabic = isArabicUnit(suffix);
  const whole = makeBox(el, '', { display: 'inline-block', direction: isArabic ? 'rtl' : 'ltr' });
  const run = makeEl('span', 'num-ltr', whole);
  if (prefix) {
    const before = makeEl('span', 'hl', run, prefix);
    setStyles(before, { display: 'inline-block', fontSize: '0.62em', marginInlineEnd: '0.04em' });
    setStyles(before, { position: 'relative', top: '-0.42em' });
    before.dataset.slot = 'prefix';
  }
  const commas = theme.commas || areAmounts({ prefix, suffix });
  const isStill = !countsUp(value, { prefix, suffix });
  // The tail of a comma hangs below the line, into what stands there.
  if (/[,٬]/.test(formatNumber(value, decimalsOf(value), { ...theme, commas })))
    el.style.paddingBottom = '0.12em';
  const count = new CountUp(makeEl('span', null, run), value, { ...theme, commas }, { isStill });
  if (suffix) {
    // While it counts, a short number stays beside what follows it.
    count.el.style.textAlign = isArabic ? 'left' : 'right';
    const after = makeEl('span', 'hl', whole, suffix);
    const isSign = SIGNS.includes(suffix.toLowerCase());
    setStyles(after, {
      fontSize: isSign ? '0.7em' : '0.42em',
      marginInlineStart: isWordUnit(suffix) ? '0.25em' : '0.04em',
    });
    after.dataset.slot = 'suffix';
  }
  fitter.fit({ el, slot, max, min });
  count.lock();
  return { el, count };
}

/** Gives numbers that stand together the size of the smallest. */
export function matchNumbers(numbers: readonly NumberBlock[]): void {
  const sizes = numbers.map(({ el }) => Number.parseFloat(el.style.fontSize));
  const size = Math.min(...sizes);
  for (const { el, count } of numbers) {
    setStyles(el, { fontSize: size });
    count.lock();
  }
}

/** A number's own faint shadow, in the corner that the scene varies or at the end of the reading direction. */
export function valueWatermark(
  context: TemplateContext,
  value: number,
  atEnd: boolean,
): ReturnType<typeof watermarkNumber> {
  const { root, g, theme, rtl, seed, watermark } = context;
  const corner = atEnd ? (rtl ? 'bl' : 'br') : watermark;
  const size = byOrientation(context, 1100, 1250, 1000) * g.plain;
  const text = formatNumber(value, decimalsOf(value), theme);
  return watermarkNumber(root, text, g.W, g.H, size, corner, seed);
}
