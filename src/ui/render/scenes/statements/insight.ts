// The payoff: one statement with one accented word.
import { applyPose, makeBox, makeEl, setStyles, textOf } from '../../drawing/elements.ts';
import {
  breathe,
  drift,
  easeInCubic,
  easeOutBack,
  easeOutCubic,
  lerp,
  progressAt,
} from '../../drawing/motion.ts';
import { byOrientation, startSide, unitsFor } from '../geometry.ts';
import { growX } from '../moves.ts';
import { drawStroke, handStrike } from '../strokes.ts';
import { flexBox, layoutBox } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { headlineBlock, revealWordBlock, type WordBlock, wordBlock } from '../text.ts';

/** How much larger an accent is than the capitals around it. */
const ACCENT_SCALE = 1.24;

interface Kicker {
  block: WordBlock;
  rule: HTMLElement | null;
}

function makeKicker(context: TemplateContext, box: Element, text: string): Kicker {
  const { g, variant, fitter } = context;
  if (variant !== 'underline') {
    const block = wordBlock(box, fitter, {
      text,
      cls: 't-acc',
      slot: 'kicker',
      width: 0.86 * g.w,
      max: unitsFor(context, 68, 60, 58),
      min: 30 * g.u,
      lines: 2,
      uline: false,
    });
    return { block, rule: null };
  }
  const row = flexBox(box, { alignItems: 'center', gap: 18 * g.u });
  const rule = makeBox(row, 'rule', {
    width: 70 * g.u,
    height: 8 * g.u,
    transformOrigin: `${startSide(context)} center`,
  });
  const block = wordBlock(row, fitter, {
    text,
    cls: 't-small',
    slot: 'kicker',
    width: 0.7 * g.w,
    max: unitsFor(context, 32, 28),
    min: 22 * g.u,
    lines: 1,
    align: 'start',
    uline: false,
  });
  block.el.style.width = 'auto';
  return { block, rule };
}

interface Replacement {
  real: HTMLElement;
  plain: HTMLElement;
  strike: SVGPathElement;
}

/** Lays a plain copy over the accent word, to be struck out and replaced by it. */
function makeReplacement({ g }: TemplateContext, word: HTMLElement): Replacement {
  const text = word.textContent;
  word.textContent = '';
  const real = makeEl('span', null, word, text);
  const plain = makeEl('span', 't-caps', word, text);
  setStyles(real, { display: 'inline-block' });
  setStyles(plain, {
    position: 'absolute',
    left: '50%',
    top: '50%',
    fontSize: `${1 / ACCENT_SCALE}em`,
    whiteSpace: 'nowrap',
    color: 'var(--ink)',
  });
  const widest = 1.05 * real.offsetWidth;
  const share = Math.min(1, widest / Math.max(1, plain.offsetWidth));
  setStyles(plain, { fontSize: `${share / ACCENT_SCALE}em` });
  const strike = handStrike(plain, 11 * g.u);
  const svg = strike.ownerSVGElement;
  if (svg) setStyles(svg, { left: '-6%', top: '38%', width: '112%', height: '0.24em', overflow: 'visible' });
  return { real, plain, strike };
}

function poseReplacement(
  { real, plain, strike }: Replacement,
  word: HTMLElement,
  t: number,
  at: number,
): void {
  drawStroke(strike, t, at - 0.45, 0.35);
  const gone = easeInCubic(progressAt(t, at, 0.3));
  plain.style.transform = `translate(-50%, calc(-50% - ${(0.5 * gone).toFixed(4)}em)) scale(${lerp(1, 0.85, gone).toFixed(4)})`;
  plain.style.opacity = (1 - gone).toFixed(3);
  const progress = progressAt(t, at + 0.12, 0.45);
  real.style.transform = `translateY(${(0.5 * (1 - easeOutBack(progress))).toFixed(4)}em)`;
  real.style.opacity = easeOutCubic(progress).toFixed(3);
  applyPose(word, { s: 1 + 0.08 * Math.sin(Math.PI * progress) });
}

export const insight = defineTemplate('insight', (context) => {
  const { g, slots, variant, ds: dir } = context;
  const isUnderlined = variant === 'underline';
  const isReplaced = variant === 'strike_replace';
  const align = isUnderlined && g.o === 'landscape' ? 'start' : 'center';
  const box = layoutBox(context, { align, gap: unitsFor(context, 34, 26) });
  const kickerText = textOf(slots.kicker);
  const kicker = kickerText ? makeKicker(context, box, kickerText) : null;
  const accent = textOf(slots.accent);
  const statement = headlineBlock(context, box, textOf(slots.statement), {
    slot: 'statement',
    width: g.w * byOrientation(context, 1, isUnderlined ? 0.8 : 0.86),
    max: unitsFor(context, 120, 112, 100) * (g.short ? 0.92 : 1),
    min: 46 * g.u,
    lines: byOrientation(context, 5, 3, 4),
    align,
    accent,
    autoAccent: !accent,
    uline: !isReplaced,
    ulinePx: (isUnderlined ? 13 : 9) * g.u,
  });
  const { acc } = statement;
  const replacement = isReplaced && acc ? makeReplacement(context, acc) : null;

  const start = kicker ? 0.32 : introStart;
  const replaceAt = start + statement.accentAt + 0.55;
  const settled = isReplaced ? replaceAt + 0.6 : start + statement.doneAt + 0.1;
  return {
    at(t) {
      if (kicker?.rule) growX(kicker.rule, t, introStart, 0.45);
      if (kicker) revealWordBlock(kicker.block, t, introStart);
      revealWordBlock(statement, t, start, { dir });
      if (replacement && acc) poseReplacement(replacement, acc, t, replaceAt);
      const rest = Math.max(0, t - settled);
      applyPose(box, { s: breathe(rest, 0.01, 3.4), y: drift(rest, 5 * g.u) });
    },
    events: () => [
      { t: start, type: 'sweep', gain: 0.45, dur: 0.6 },
      ...(isReplaced ? [{ t: replaceAt + 0.32, type: 'impact' as const, gain: 0.6 }] : []),
      ...(!isReplaced && acc
        ? [{ t: start + statement.accentAt + 0.05, type: 'impact' as const, gain: 0.5 }]
        : []),
    ],
  };
});
