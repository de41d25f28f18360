// Texts that are fitted to their boxes, and headlines that rise line by line.
import { clamp } from '../../../shared/basics/numbers.ts';
import { runsRtl } from '../../../shared/language/mixed-text.ts';
import { namesTime } from '../../../shared/times/periods.ts';
import { makeBox, makeEl, setStyles, toPx } from '../drawing/elements.ts';
import { fitFontSize, type FitSpec, groupLines, type TextFitter } from '../drawing/fitting.ts';
import { easeOutBack, easeOutCubic, lerp, progressAt } from '../drawing/motion.ts';
import { appendWords } from '../drawing/word-row.ts';
import { accentIndex, withWholeAccent } from './accent.ts';
import { byOrientation, unitsFor } from './geometry.ts';
import { maskReveal } from './moves.ts';
import { drawStroke, handUnderline } from './strokes.ts';
import type { Align } from './surfaces.ts';
import type { TemplateContext } from './template.ts';

const LINE_STEP = 0.075;
const LINE_RISE = 0.5;
const ACCENT_SCALE = '1.24em';
/** As many letters as the longest headline that a plan writes. A user's own text may have more. */
const LONG_TEXT = 70;
/** What beyond that gives a text one more line, before its type becomes small. */
const LETTERS_OF_A_LINE = 14;
/** In units. What would be smaller on one line takes more of them. */
const SMALLEST_ROW = 56;
/** Likewise, as a share of the content's height: few rows are to fill it. */
const ALL_ROWS = 0.3;
/** In letters. One row of several that is as short is never torn. */
const SHORT_ROW = 16;
/** Between rows that take several lines, in sizes of the type. */
const ROW_GAP = '0.45em';
/** Of the size of the text that is named first, at most, and what a line may have that is as large in every scene. */
const [BESIDE_SHARE, KEPT_SHARE] = [0.85, 0.95];
/** How large the room of a short line above a headline is, which takes as much of it as another text beside one. */
const KICKER_SHARE = 0.8;
/** The same for spaced capitals. */
const LABEL_SHARE = 0.5;
/** What a part of a sentence ends with. "Dr." is none. */
const PART_END = /(?:[,;:!?…،؛؟–—]|\p{L}{4}\.)$/u;
/**
 * How much smaller a text may become for lines that end with its parts, how much shorter one of these may be, and how much
 * smaller it may become for no line to begin with the last word of one.
 */
const WHOLE_PARTS = { size: 0.8, length: 0.6, lastWord: 0.75 };
/** How much smaller a text may become to stand on fewer lines. */
const FEWER_LINES_SHARE = 0.8;
/** The same for what is read in one go, such as an address or a dish with its price. */
export const ONE_GO_SHARE = 0.65;

interface FittedTextOptions {
  cls: string;
  slot: string;
  width: number;
  /** The font is as large as fits, between these two. */
  max: number;
  min: number;
  /** Any number when absent. A long text has more. */
  lines?: number;
  /** Any height when absent. */
  maxH?: number;
  align?: Align;
  /** In pixels: that of the text which is named first, and stays larger. */
  below?: number;
  /** A line of its kind is as large in every scene of a video, on as many lines as that takes. */
  keepsSize?: boolean;
}

export interface WordBlockOptions extends FittedTextOptions {
  text: string;
  /** A word of the text. */
  accent?: string;
  /** The accent only colours and underlines its word, which has to be read at once. */
  keepsLetters?: boolean;
  /** It stands over what the scene shows, which needs the room more. */
  isTitle?: boolean;
  /** How strong the line under the accent is. */
  ulinePx?: number;
  seed?: number;
}

export interface WordBlock {
  el: HTMLElement;
  lines: HTMLElement[];
  acc: HTMLElement | null;
  uline: SVGPathElement | null;
  size: number;
  /** Seconds after the block's start. */
  accentAt: number;
  doneAt: number;
}

/** A text runs in its own direction, and stands at the side where the scene around it has it. */
function placeText(el: HTMLElement, text: string, align: Align): void {
  const isRtl = getComputedStyle(el).direction === 'rtl';
  el.dir = runsRtl(text, isRtl) ? 'rtl' : 'ltr';
  el.style.textAlign = align === 'center' ? align : (align === 'start') === isRtl ? 'right' : 'left';
}

/** Opening hours, a menu or names: lines that were given as such, each of which is read by itself. */
const rowsOf = (text: string) => text.split('\n').filter(Boolean);

/** Each row stands on one line where it can be read there. Else all have the room that they need. */
function fitRows(fitter: TextFitter, spec: FitSpec, text: string): number {
  const rows = rowsOf(text).length;
  const least = Math.max(SMALLEST_ROW * fitter.scale.unit, (ALL_ROWS * fitter.scale.height) / rows);
  const min = Math.min(spec.max, Math.max(spec.min, least));
  if (rows > 1 && fitFontSize({ ...spec, min, lines: rows }).ok) spec.lines = rows;
  else if (spec.lines !== undefined) {
    const more = Math.ceil(Math.max(0, text.length - LONG_TEXT) / LETTERS_OF_A_LINE);
    spec.lines = Math.max(spec.lines, rows > 1 ? 2 * rows : 1) + more;
  }
  return fitter.fit(spec);
}

/** Takes fewer lines where the type need not become much smaller for it. */
function tryFewerLines({ scale }: TextFitter, spec: FitSpec, fitted: number, share: number): number {
  const { words = () => [] } = spec;
  let size = fitted;
  for (let lines = groupLines(words()).length - 1; lines >= 1; lines--) {
    const min = Math.max(spec.min, share * fitted, Math.min(size, SMALLEST_ROW * scale.unit));
    const tried = fitFontSize({ ...spec, lines, max: size, min });
    if (!tried.ok) {
      spec.el.style.fontSize = toPx(size);
      break;
    }
    size = tried.size;
  }
  return size;
}

/** Puts the words into their block. No line ends before one that is joined to the word before it. */
function layWords(
  block: HTMLElement,
  rows: readonly (readonly HTMLElement[])[],
  isJoined: (word: HTMLElement) => boolean = () => false,
): void {
  block.replaceChildren();
  rows.forEach((row, index) => {
    if (index > 0) makeEl('br', '', block);
    let together = block;
    for (const word of row) {
      const isNext = together !== block && isJoined(word);
      (isNext ? together : block).append(' ');
      if (!isNext) together = makeEl('span', '', block);
      together.style.whiteSpace = 'nowrap';
      together.append(word);
    }
  });
}

/**
 * "Fall seven times, | stand up eight": lines end with the parts of the sentence where that leaves them about alike, and
 * at least not before the last word of one.
 */
function endLinesWithParts(spec: FitSpec, fitted: number, rows: readonly (readonly HTMLElement[])[]): number {
  const words = rows.flat();
  const endsPart = (word: HTMLElement) =>
    rows.some((row) => row.at(-1) === word) || PART_END.test(word.textContent);
  const opening = new Set(words.filter((_, at) => endsPart(words[at - 1] ?? spec.el) || at === 0));
  const starts = groupLines(words).flatMap(([first]) => first ?? []);
  if (starts.every((word) => opening.has(word))) return fitted;

  const tryJoining = (isJoined: (word: HTMLElement) => boolean, least: number, lines = spec.lines) => {
    layWords(spec.el, rows, isJoined);
    return fitFontSize({ ...spec, lines, max: fitted, min: Math.max(spec.min, least * fitted) });
  };
  if (opening.size > rows.length) {
    const { size, ok } = tryJoining((word) => !opening.has(word), WHOLE_PARTS.size);
    const lengths = groupLines(words).map(
      (line) => line.map(({ textContent }) => textContent).join(' ').length,
    );
    if (ok && Math.min(...lengths) >= WHOLE_PARTS.length * Math.max(...lengths)) return size;
  }
  const isLast = (word: HTMLElement) => endsPart(word) && !opening.has(word);
  // Nor is another word to stand alone for it.
  const isAlone = ([word, next]: readonly HTMLElement[]) =>
    !next && word && !(opening.has(word) && endsPart(word));
  for (const lines of [starts.length, starts.length - 1]) {
    const { size, ok } = tryJoining(isLast, WHOLE_PARTS.lastWord, lines);
    if (ok && !groupLines(words).some(isAlone)) return size;
  }
  return tryJoining(() => false, 1).size;
}

/** Rows that take several lines stand apart, or nobody could tell where one ends. */
function partRows(lines: readonly HTMLElement[], firstWords: readonly HTMLElement[]): void {
  if (firstWords.length < 2 || lines.length === firstWords.length) return;
  for (const line of lines.slice(1))
    if (firstWords.some((word) => word === line.firstElementChild) && line.parentElement)
      line.parentElement.style.marginTop = ROW_GAP;
}

/** Gives each line a mask to rise from, and one that is underlined room for that above the next. */
function maskLines(block: HTMLElement, words: readonly HTMLElement[]): HTMLElement[] {
  const lines = groupLines(words);
  block.replaceChildren();
  return lines.map((line, index) => {
    const isLined = index < lines.length - 1 && line.some((word) => word.querySelector('.uline'));
    const box = makeEl('div', 'ln', makeEl('div', isLined ? 'mask lined' : 'mask', block));
    appendWords(box, line);
    return box;
  });
}

export function wordBlock(parent: Element, fitter: TextFitter, options: WordBlockOptions): WordBlock {
  const { text, cls, slot, width, max, min, lines: maxLines, align = 'center' } = options;
  const el = makeBox(parent, `k ${cls}`, { position: 'relative', width, flex: 'none' });
  placeText(el, text, align);
  el.dataset.slot = slot;
  // A telephone number is one word.
  const rows = rowsOf(withWholeAccent(text, options.accent)).map((row) =>
    row.split(/[^\S\u00A0]+/).filter(Boolean),
  );
  const accented = accentIndex(rows.flat(), options.accent);
  const words = rows.flat().map((word, at) => makeEl('span', at === accented ? 'w accw hl' : 'w', el, word));
  let taken = 0;
  const wordRows = rows.map((row) => words.slice(taken, (taken += row.length)));
  const firstWords = wordRows.map(([first = el]) => first);
  const isWhole = rows.map((row) => rows.length > 1 && row.join(' ').length <= SHORT_ROW);
  layWords(el, wordRows, (word) => wordRows.some((row, at) => isWhole[at] && row.includes(word)));
  const acc = words[accented] ?? null;
  let uline: SVGPathElement | null = null;
  if (acc) {
    // Its letters are thinner than those of the line, in which a figure or a day could hardly be read.
    if (!options.keepsLetters && !namesTime(acc.textContent)) {
      acc.classList.add('t-acc');
      if (/\bt-caps\b/.test(cls)) acc.style.fontSize = ACCENT_SCALE;
    }
    if (options.ulinePx)
      uline = handUnderline(acc, (options.ulinePx * fitter.grown(max)) / max, options.seed ?? 0);
  }

  const largest = Math.min(
    options.isTitle || options.keepsSize ? fitter.usual(max) : fitter.grown(max),
    (options.keepsSize ? KEPT_SHARE : BESIDE_SHARE) * (options.below ?? Infinity),
  );
  // What has too little room even so is drawn smaller as a whole.
  const smallest = options.keepsSize && fitter.scale.type >= 1 ? largest : fitter.usual(min);
  const spec: FitSpec = {
    el,
    slot,
    max: largest,
    min: Math.min(largest, smallest),
    words: () => words,
    ...(maxLines !== undefined && { lines: maxLines }),
  };
  const fitted = fitRows(fitter, spec, text);
  const share = options.below ? ONE_GO_SHARE : FEWER_LINES_SHARE;
  // One that fills the stage is to be as large as it can be.
  const size =
    text.length > LONG_TEXT
      ? fitted
      : endLinesWithParts(spec, tryFewerLines(fitter, spec, fitted, share), wordRows);
  const lines = maskLines(el, words);
  partRows(lines, firstWords);
  el.classList.toggle('ends-underlined', uline !== null && lines.at(-1)?.contains(acc) === true);
  if (spec.lines !== undefined) spec.lines = Math.max(spec.lines, lines.length);

  const accentLine = acc ? lines.findIndex((line) => line.contains(acc)) : 0;
  return {
    el,
    lines,
    acc,
    uline,
    size,
    accentAt: acc ? LINE_STEP * accentLine + 0.275 : 0.5,
    doneAt: LINE_STEP * Math.max(0, lines.length - 1) + LINE_RISE + (uline ? 0.55 : 0),
  };
}

export function revealWordBlock(
  { el, lines, acc, uline, accentAt }: WordBlock,
  t: number,
  start: number,
): void {
  lines.forEach((line, index) => maskReveal(line, t, start + LINE_STEP * index, LINE_RISE));
  if (!acc) return;
  const accentStart = start + accentAt - 0.2;
  const progress = progressAt(t, accentStart, 0.45);
  const scale = lerp(0.82, 1, easeOutBack(progress, 2.2));
  const turn = lerp(el.dir === 'rtl' ? 4 : -4, 0, easeOutCubic(progress));
  acc.style.transform = progress >= 1 ? 'none' : `rotate(${turn.toFixed(3)}deg) scale(${scale.toFixed(4)})`;
  if (uline) drawStroke(uline, t, accentStart + 0.3, 0.55);
}

/** A block in the headline's type. */
export function headlineBlock(
  context: TemplateContext,
  parent: Element,
  text: string,
  options: Partial<WordBlockOptions> = {},
): WordBlock {
  const { g, fitter, seed } = context;
  return wordBlock(parent, fitter, {
    text: text || ' ',
    cls: 't-caps',
    slot: 'title',
    width: g.w,
    lines: options.isTitle ? 2 : byOrientation(context, 5, 3, 4),
    ulinePx: 9 * g.u,
    seed,
    max: unitsFor(context, 104, 88, 84),
    min: 40 * g.u,
    ...options,
  });
}

/**
 * The short line above a headline, which is made first: one is as large as the other allows. One to keep in mind has its
 * letters too.
 */
export function kickerBlock(
  { fitter }: Pick<TemplateContext, 'fitter'>,
  text: string,
  { el: headline, size }: WordBlock,
  { width, align, isLabel = false }: { width: number; align?: Align; isLabel?: boolean },
): WordBlock {
  const isKept = namesTime(text);
  const kicker = wordBlock(headline.parentElement ?? headline, fitter, {
    text,
    cls: isKept ? 't-caps' : isLabel ? 't-small' : 't-acc',
    slot: 'kicker',
    width,
    max: Infinity,
    below: isKept ? size : (isLabel ? LABEL_SHARE : KICKER_SHARE) * size,
    min: 0.3 * size,
    lines: 2,
    align,
  });
  headline.before(kicker.el);
  return kicker;
}

/** The second line of a page. It may have to be kept in mind, and the same line of another page is as large. */
export const secondLine = (context: TemplateContext) => ({
  cls: 't-caps',
  max: unitsFor(context, 92, 84, 76),
  keepsSize: true,
});

/**
 * The type of a line beside a headline. One to keep in mind, such as a day, a price or a number to call, is as easily read
 * as the headline: it has its letters, and is never among the small ones.
 */
export function lineType(
  context: TemplateContext,
  text: string,
  usual: { cls: string; max: number },
): { cls: string; max: number } {
  if (!namesTime(text)) return usual;
  return { cls: 't-caps', max: Math.max(usual.max, unitsFor(context, 92, 84, 76)) };
}

/** A text of a given width. */
export function fittedText(
  { fitter }: Pick<TemplateContext, 'fitter'>,
  parent: Element,
  text: string,
  {
    cls,
    slot,
    width,
    max,
    min,
    lines,
    maxH,
    align = 'start',
    below = Infinity,
    keepsSize,
  }: FittedTextOptions,
): HTMLDivElement {
  const el = makeEl('div', `k ${cls}`, parent, text);
  setStyles(el, { width, flex: 'none' });
  placeText(el, text, align);
  el.dataset.slot = slot;
  if (rowsOf(text).length > 1) el.style.whiteSpace = 'pre-line';
  const largest = Math.min(keepsSize ? fitter.usual(max) : fitter.grown(max), BESIDE_SHARE * below);
  const spec: FitSpec = {
    el,
    slot,
    max: largest,
    min: Math.min(largest, fitter.usual(min)),
    ...(lines !== undefined && { lines }),
    ...(maxH !== undefined && { maxH }),
  };
  fitRows(fitter, spec, text);
  return el;
}

/**
 * Gives fitted texts that belong together one size, at most `max`. The rows that they stand in have it too, for the dots
 * before them. They stand on one line where that leaves them this share of their size, or at least so many pixels.
 */
export function matchTexts(
  { fitter }: Pick<TemplateContext, 'fitter'>,
  texts: readonly HTMLElement[],
  max: number,
  { share = FEWER_LINES_SHARE, least }: { share?: number; least?: number } = {},
): void {
  const specs = fitter.specs
    .filter(({ el }) => texts.includes(el))
    .map((spec) => ({ ...spec, max: fitter.grown(max) }));
  if (specs.length === 0) return;
  const sizeOf = (tried: readonly FitSpec[]) => Math.min(...tried.map((spec) => fitFontSize(spec).size));
  const onOneLine = specs.map((spec) => ({ ...spec, lines: 1, min: least ?? share * sizeOf(specs) }));
  const isShort = onOneLine.every((spec) => fitFontSize(spec).ok);
  const size = fitter.fitGroup(isShort ? onOneLine : specs);
  for (const { parentElement } of texts) if (parentElement) parentElement.style.fontSize = toPx(size);
}

/** Shrinks texts that no slot limits, all alike, until the widest `run` of them stays inside its width. */
export function shrinkToWidth(texts: readonly { el: HTMLElement; run: HTMLElement; width: number }[]): void {
  const shares = texts.map(({ run, width }) => width / Math.max(1, run.offsetWidth));
  const share = Math.min(1, ...shares);
  if (share === 1) return;
  for (const { el } of texts) el.style.fontSize = toPx(Number.parseFloat(el.style.fontSize) * share);
}

/** Narrows a block to its widest line, so that what stands around it hugs the words. */
export function hugWords({ el, lines }: Pick<WordBlock, 'el' | 'lines'>, most: number): void {
  const widths = lines.map((line) => {
    const { width, display } = line.style;
    Object.assign(line.style, { width: 'max-content', display: 'block' });
    const widest = line.offsetWidth;
    Object.assign(line.style, { width, display });
    return widest;
  });
  const masks = lines.map(({ parentElement }) => (parentElement ? getComputedStyle(parentElement) : null));
  const padding = Math.max(
    0,
    ...masks.map(
      (mask) => Number.parseFloat(mask?.paddingLeft ?? '0') + Number.parseFloat(mask?.paddingRight ?? '0'),
    ),
  );
  setStyles(el, { width: Math.min(most, Math.max(1, ...widths) + padding + 2) });
}

/** Where each line of a plain text stands inside its element. */
export function linesOf(
  element: HTMLElement,
): { left: number; top: number; width: number; height: number }[] {
  const range = document.createRange();
  range.selectNodeContents(element);
  const around = element.getBoundingClientRect();
  // The whole stage may be shown at another size.
  const scale = around.width / Math.max(1, element.offsetWidth) || 1;
  return Array.from(range.getClientRects(), (line) => ({
    left: (line.left - around.left) / scale,
    top: (line.top - around.top) / scale,
    width: line.width / scale,
    height: line.height / scale,
  }));
}

/**
 * Moves a centred text box back by as much of its text as would leave the stage. `left` is the box's own place in an
 * area of the content's width.
 */
export function keepTextOnStage({ g }: Pick<TemplateContext, 'g'>, box: HTMLElement, left: number): void {
  const texts = [...box.children].filter((child) => child instanceof HTMLElement);
  const widest = Math.max(0, ...texts.flatMap((text) => linesOf(text).map(({ width }) => width)));
  const middle = left + box.offsetWidth / 2;
  const reach = widest / 2 - 0.7 * g.x;
  setStyles(box, { left: left + clamp(middle, reach, Math.max(reach, g.w - reach)) - middle });
}
