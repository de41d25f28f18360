// Spoken words, each at its time.
import { asList, asRecord } from '../../../../shared/basics/records.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { applyPose, makeBox, makeEl, numberOf, setStyles, textOf } from '../../drawing/elements.ts';
import { easeOutBack, easeOutCubic, lerp, progressAt } from '../../drawing/motion.ts';
import { appendWords } from '../../drawing/word-row.ts';
import { byOrientation, unitsFor } from '../geometry.ts';
import { applyExit } from '../moves.ts';
import { makeGlossy } from '../surfaces.ts';
import { defineTemplate, type TemplateContext } from '../template.ts';
import { overlayPosition, overlayRoot, settleOverlay } from './placement.ts';

const MOST_WORDS = 16;
const SHORTEST_WORD = 0.3;
const WORD_ENTRANCE = 0.22;
const WAITING = 'rgb(255 255 255 / 62%)';

interface Word {
  text: string;
  start: number;
  end: number;
}

interface Box {
  left: number;
  top: number;
  width: number;
  height: number;
}

interface Drawn {
  words: readonly Word[];
  spans: readonly HTMLElement[];
  /** The word that is spoken, or -1. */
  currentAt(t: number): number;
}

type PoseAt = (t: number) => void;

function readWords(words: unknown): Word[] {
  return asList(words)
    .slice(0, MOST_WORDS)
    .map(asRecord)
    .map(({ w, s, e }) => {
      const start = numberOf(s);
      const end = numberOf(e);
      return { text: textOf(w), start, end: end > start ? end : start + SHORTEST_WORD };
    })
    .filter(({ text }) => text !== '');
}

function popWords({ g }: TemplateContext, { words, spans, currentAt }: Drawn): PoseAt {
  return (t) => {
    const current = currentAt(t);
    spans.forEach((span, index) => {
      const progress = progressAt(t, words[index]?.start ?? 0, WORD_ENTRANCE);
      const grown = easeOutBack(progress, 2.2);
      const shown = index === current ? easeOutCubic(Math.min(1, 3 * progress)) : 0;
      applyPose(span, { s: lerp(0.6, 1, grown), y: (1 - grown) * 20 * g.u, o: shown });
    });
  };
}

function singWords(_context: TemplateContext, { words, spans, currentAt }: Drawn): PoseAt {
  return (t) => {
    const current = currentAt(t);
    spans.forEach((span, index) => {
      const { start = 0, end = 0 } = words[index] ?? {};
      const sung = clamp((t - start) / Math.max(0.05, end - start), 0, 1);
      span.style.color = sung > 0 ? 'var(--acc-hi)' : WAITING;
      applyPose(span, { s: index === current ? 1 + 0.06 * Math.sin(Math.PI * sung) : 1, o: 1 });
    });
  };
}

function boxWords({ g }: TemplateContext, { words, spans }: Drawn, panel: HTMLElement): PoseAt {
  const opensAt = Math.max(0, (words[0]?.start ?? 0) - 0.15);
  return (t) => {
    const open = easeOutCubic(progressAt(t, opensAt, 0.3));
    applyPose(panel, { s: lerp(0.94, 1, open), o: open });
    spans.forEach((span, index) => {
      const shown = easeOutCubic(progressAt(t, words[index]?.start ?? 0, WORD_ENTRANCE));
      applyPose(span, { y: (1 - shown) * 14 * g.u, o: shown });
    });
  };
}

/** A highlight that moves from word to word. */
function highlightWords({ words, spans, currentAt }: Drawn, text: HTMLElement, pad: number): PoseAt {
  const highlight = makeGlossy(text, 'pill', 'cap-hl');
  text.prepend(highlight.el);
  const boxes = spans.map(
    ({ offsetLeft: left, offsetTop: top, offsetWidth: width, offsetHeight: height }): Box => ({
      left,
      top,
      width,
      height,
    }),
  );
  return (t) => {
    const current = currentAt(t);
    const to = boxes[current];
    highlight.el.style.opacity = to ? '1' : '0';
    spans.forEach((span, index) => {
      span.style.color = index === current ? 'var(--acc-ink, white)' : '';
    });
    if (!to) return;
    const from = boxes[current - 1] ?? to;
    const moved = current === 0 ? 1 : easeOutCubic(progressAt(t, words[current]?.start ?? 0, 0.16));
    setStyles(highlight.el, {
      left: lerp(from.left, to.left, moved) - pad,
      top: lerp(from.top, to.top, moved) - 0.3 * pad,
      width: lerp(from.width, to.width, moved) + 2 * pad,
      height: lerp(from.height, to.height, moved) + 0.6 * pad,
    });
  };
}

export const caption = defineTemplate('caption', (context) => {
  const { g, slots, variant, fitter } = context;
  const isSingle = variant === 'pop_word';
  const isBoxed = variant === 'boxed';
  const words = readWords(slots.words);
  const width = g.w * byOrientation(context, 0.92, 0.72, 0.86);
  const font = isSingle ? unitsFor(context, 120, 104, 96) : unitsFor(context, 64, 56, 54);
  const root = overlayRoot(context, { width, textAlign: 'center' });
  const panel = isBoxed
    ? makeBox(root, 'ov-panel', {
        display: 'inline-block',
        maxWidth: width,
        padding: `${18 * g.u}px ${28 * g.u}px`,
      })
    : null;
  const text = makeBox(panel ?? root, isBoxed ? 't-caps' : 't-caps ov-ink', {
    position: 'relative',
    lineHeight: context.rtl ? '1.35' : '1.18',
    ...(isSingle && { display: 'grid', justifyItems: 'center' }),
  });
  text.dataset.slot = 'words';
  const spans = words.map((word) => {
    const span = makeEl('span', 'cap-word', null, word.text);
    setStyles(span, { zIndex: '1', ...(isSingle && { gridArea: '1 / 1' }) });
    return span;
  });
  if (isSingle) text.append(...spans);
  else appendWords(text, spans);
  fitter.fit({
    el: text,
    slot: 'words',
    max: font,
    min: 22 * g.u,
    lines: isSingle ? 1 : 2,
    words: () => spans,
  });
  settleOverlay(context, root, overlayPosition(context, isSingle ? 'center' : 'bottom'));

  const currentAt = (t: number) => words.findLastIndex(({ start }) => start <= t);
  const drawn: Drawn = { words, spans, currentAt };
  const pose = panel
    ? boxWords(context, drawn, panel)
    : variant === 'highlight_line'
      ? highlightWords(drawn, text, 0.12 * font)
      : (isSingle ? popWords : singWords)(context, drawn);
  return {
    at(t) {
      pose(t);
      applyExit(root, context, t, 0.25);
    },
    events: () => [],
  };
});
