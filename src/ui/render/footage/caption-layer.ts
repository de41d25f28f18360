// Shows spoken words over a video, one line at a time, and marks the word that is being spoken. What it shows depends
// on the time alone, so frames may be drawn in any order.
import { clamp } from '../../../shared/basics/numbers.ts';
import { runsRtl } from '../../../shared/language/mixed-text.ts';
import { splitWords } from '../../../shared/text/strings.ts';
import { captionVars, type CaptionTheme } from '../../../shared/video/captions/theme.ts';
import type { CaptionCue } from '../../../shared/video/footage/caption-lines.ts';
import { makeEl } from '../drawing/elements.ts';
import { easeOutBack, easeOutCubic } from '../drawing/motion.ts';
import { appendWords } from '../drawing/word-row.ts';
import type { Rect } from '../scenes/geometry.ts';
import { CAPTION_CSS, CAPTION_STYLES_ID } from './caption-styles.ts';

const captionLineInMs = 160;
const captionWordPopMs = 110;
const RISE_SHARE = 0.35;
const WAITING_OPACITY = '0.55';
const LEAST_CHIP = 0.6;
const WORD_SWELL = 0.04;

interface BuiltWord {
  el: HTMLElement;
  /** What lies behind the letters while the word is spoken. */
  chip: HTMLElement;
  letters: HTMLElement;
}

/** The line on screen. */
interface BuiltLine {
  lineEl: HTMLElement;
  textEl: HTMLElement;
  words: BuiltWord[];
}

function buildWord(text: string): BuiltWord {
  const el = makeEl('span', 'fx-cap-w');
  const chip = makeEl('span', 'fx-cap-chip', el);
  chip.style.opacity = '0';
  const letters = makeEl('i', '', el);
  letters.textContent = text;
  return { el, chip, letters };
}

function addStyles(): void {
  if (document.getElementById(CAPTION_STYLES_ID)) return;
  const style = document.createElement('style');
  style.id = CAPTION_STYLES_ID;
  style.textContent = CAPTION_CSS;
  document.head.append(style);
}

export class CaptionLayer {
  readonly el: HTMLElement;
  #theme: CaptionTheme;
  #lines: readonly CaptionCue[] = [];
  #shown = -1;
  #built: BuiltLine | undefined;

  constructor(host: HTMLElement, theme: CaptionTheme) {
    addStyles();
    this.el = makeEl('div', 'fx-cap', host);
    this.#theme = theme;
    this.applyTheme(theme);
  }

  applyTheme(theme: CaptionTheme): void {
    this.#theme = theme;
    for (const [name, value] of Object.entries(captionVars(theme))) this.el.style.setProperty(name, value);
    this.el.dataset.style = theme.style;
    this.el.dir = theme.dir;
    this.el.lang = theme.lang;
    this.#shown = -1;
  }

  setLines(lines: readonly CaptionCue[]): void {
    this.#lines = lines;
    this.#shown = -1;
  }

  /** The line on screen at a time, or -1. */
  lineAt(ms: number): number {
    let [low, high] = [0, this.#lines.length - 1];
    while (low <= high) {
      const middle = (low + high) >> 1;
      const { startMs = 0, endMs = 0 } = this.#lines[middle] ?? {};
      if (ms < startMs) high = middle - 1;
      else if (ms >= endMs) low = middle + 1;
      else return middle;
    }
    return -1;
  }

  setTime(ms: number): void {
    const index = this.lineAt(ms);
    const cue = this.#lines[index];
    if (index !== this.#shown || !cue) {
      this.#built?.lineEl.remove();
      this.#built = cue && this.#build(cue);
      this.#shown = index;
    }
    if (!cue || !this.#built) return;
    this.#poseLine(this.#built.lineEl, ms - cue.startMs);
    this.#poseWords(this.#built, cue, ms);
  }

  /** What the lines take that are on screen in between. Undefined without any. */
  boxWithin(startMs: number, endMs: number): Rect | undefined {
    const cues = this.#lines.filter((cue) => cue.startMs < endMs && cue.endMs > startMs);
    const boxes = cues.map((cue) => {
      const { lineEl, textEl } = this.#build(cue);
      const raised = this.#theme.position === 'center' ? lineEl.offsetHeight / 2 : 0;
      const [x, y] = [lineEl.offsetLeft + textEl.offsetLeft, lineEl.offsetTop + textEl.offsetTop - raised];
      const box = { x, y, w: textEl.offsetWidth, h: textEl.offsetHeight };
      lineEl.remove();
      return box;
    });
    if (boxes.length === 0) return undefined;
    const [x, y] = [Math.min(...boxes.map((box) => box.x)), Math.min(...boxes.map((box) => box.y))];
    const right = Math.max(...boxes.map((box) => box.x + box.w));
    const bottom = Math.max(...boxes.map((box) => box.y + box.h));
    return { x, y, w: right - x, h: bottom - y };
  }

  destroy(): void {
    this.el.remove();
  }

  /** A line may be written in another language than the recording's, and each of its rows in one of its own. */
  #build({ text, words, isReworded }: CaptionCue): BuiltLine {
    const lineEl = makeEl('div', 'fx-cap-line', this.el);
    lineEl.dataset.pos = this.#theme.position;
    const textEl = makeEl('div', 'fx-cap-text', lineEl);
    const rows = isReworded ? text.split('\n').map(splitWords) : [words.map((word) => word.text)];
    const built = rows.map((row) => {
      const rowEl = makeEl('div', '', textEl);
      rowEl.dir = runsRtl(row.join(' '), this.#theme.dir === 'rtl') ? 'rtl' : 'ltr';
      const rowWords = row.map(buildWord);
      appendWords(
        rowEl,
        rowWords.map(({ el }) => el),
      );
      return rowWords;
    });
    return { lineEl, textEl, words: built.flat() };
  }

  #poseLine({ style }: HTMLElement, sinceStart: number): void {
    const share = easeOutCubic(clamp(sinceStart / captionLineInMs, 0, 1));
    const drop = ((1 - share) * RISE_SHARE * this.#theme.font.sizePx).toFixed(2);
    const middle = this.#theme.position === 'center' ? ' translateY(-50%)' : '';
    style.transform = `translateY(${drop}px)${middle}`;
    style.opacity = share.toFixed(3);
  }

  #poseWords({ words }: BuiltLine, cue: CaptionCue, ms: number): void {
    const active = cue.isReworded ? -1 : cue.words.findLastIndex(({ s }) => s <= ms);
    const isKaraoke = this.#theme.style === 'karaoke';
    for (const [index, word] of words.entries()) {
      const isActive = index === active;
      const share = clamp((ms - (cue.words[index]?.s ?? 0)) / captionWordPopMs, 0, 1);
      word.el.classList.toggle('on', isActive);
      if (isKaraoke) poseKaraoke(word, isActive, share);
      else {
        word.el.style.opacity = cue.isReworded || index <= active ? '1' : WAITING_OPACITY;
        word.el.style.transform = isActive ? `scale(${(1 + WORD_SWELL * (1 - share)).toFixed(3)})` : '';
      }
    }
  }
}

/** The chip behind the spoken word pops up. */
function poseKaraoke({ chip, letters }: BuiltWord, isActive: boolean, share: number): void {
  const scale = isActive ? LEAST_CHIP + (1 - LEAST_CHIP) * easeOutBack(share) : LEAST_CHIP;
  chip.style.opacity = isActive ? '1' : '0';
  chip.style.transform = `scale(${scale.toFixed(3)})`;
  letters.style.opacity = '1';
}
