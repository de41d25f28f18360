// A claim or a question that stops the viewer.
import { applyPose, makeBox, textOf } from '../../drawing/elements.ts';
import { breathe, drift } from '../../drawing/motion.ts';
import { byOrientation, startSide, readable, unitsFor } from '../geometry.ts';
import { growX } from '../moves.ts';
import { type PictureColumn, pictureColumn } from '../media/picture-column.ts';
import { subjectIcon } from '../subject-icon.ts';
import { layoutBox } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { lineType, revealWordBlock, type WordBlock, wordBlock } from '../text.ts';

const SECOND_PART_DELAY = 0.22;

type Column = Pick<PictureColumn, 'box' | 'width' | 'align' | 'scale'>;

interface Part {
  block: WordBlock;
  start: number;
}

/** `isLabel`: small and spaced, as a label is. */
function kickerBlock(
  context: TemplateContext,
  text: string,
  { box, width, align, scale }: Column,
  isLabel: boolean,
): WordBlock {
  const { g, fitter } = context;
  const usual = isLabel
    ? { cls: 't-small', max: readable(context, unitsFor(context, 34, 30)) }
    : { cls: 't-acc', max: unitsFor(context, 76, 66, 64) * scale };
  return wordBlock(box, fitter, {
    text,
    ...lineType(context, text, usual, scale),
    slot: 'kicker',
    width: (isLabel ? 0.9 : 0.86) * width,
    min: 26 * g.u,
    lines: 2,
    align,
    uline: false,
  });
}

/** One block below or beside a picture, which needs most of the room. */
function headlineBelow(context: TemplateContext, column: PictureColumn, start: number): Part[] {
  const { g, slots, fitter, seed } = context;
  const accent = textOf(slots.accent);
  const block = wordBlock(column.box, fitter, {
    text: textOf(slots.headline) || ' ',
    cls: 't-caps',
    slot: 'headline',
    width: column.width,
    align: column.align,
    max: unitsFor(context, 158, 150, 128) * column.scale,
    min: 48 * g.u,
    lines: column.isNarrow ? 5 : 3,
    ulinePx: 8 * g.u,
    accent,
    seed,
  });
  return [{ block, start }];
}

/** One block, or two halves that come one after the other. They are one sentence, so they have one size. */
function headlineParts(context: TemplateContext, box: Element, start: number): Part[] {
  const { g, slots, fitter, variant, seed } = context;
  const headline = textOf(slots.headline) || ' ';
  const accent = textOf(slots.accent);
  const full = unitsFor(context, 158, 150, 128) * (g.short ? 0.9 : 1);
  const isStart = variant === 'underline_left';
  const common = {
    cls: 't-caps',
    slot: 'headline',
    width: g.w * byOrientation(context, 1, isStart ? 0.86 : 0.84),
    align: isStart ? ('start' as const) : ('center' as const),
  };
  if (variant !== 'split_weight' || headline.includes('\n')) {
    const size = { max: full, min: 56 * g.u, lines: 4, ulinePx: 10 * g.u };
    const block = wordBlock(box, fitter, {
      ...common,
      ...size,
      text: headline,
      accent,
      seed,
    });
    return [{ block, start }];
  }

  const words = headline.split(/[^\S\u00A0]+/).filter(Boolean);
  const half = Math.max(1, Math.ceil(words.length / 2));
  const [first, second] = [words.slice(0, half).join(' '), words.slice(half).join(' ')];
  const isInFirst = accent !== '' && first.toLowerCase().includes(accent.toLowerCase());
  const heavy = wordBlock(box, fitter, {
    ...common,
    text: first || ' ',
    accent: isInFirst ? accent : '',
    max: full,
    min: 56 * g.u,
    lines: 2,
    ulinePx: 9 * g.u,
    seed,
  });
  if (!second) return [{ block: heavy, start }];
  const light = wordBlock(box, fitter, {
    ...common,
    text: second,
    accent: isInFirst ? '' : accent,
    max: heavy.size,
    min: 40 * g.u,
    lines: 2,
    ulinePx: 9 * g.u,
    seed: seed + 1,
  });
  light.el.style.opacity = '0.92';
  return [
    { block: heavy, start },
    { block: light, start: start + SECOND_PART_DELAY },
  ];
}

export const hookHeadline = defineTemplate('hook_headline', (context) => {
  const { g, slots, variant, ds: dir } = context;
  const pictured = textOf(slots.image) ? pictureColumn(context, 'large') : null;
  const isStart = variant === 'underline_left' && !pictured && !slots.icon;
  const align = isStart ? 'start' : 'center';
  const box = pictured?.box ?? layoutBox(context, { align, gap: unitsFor(context, 34, 28) });
  const poseIcon = pictured ? null : subjectIcon(context, box);
  const bar = isStart
    ? makeBox(box, 'rule', {
        width: 150 * g.u,
        height: 12 * g.u,
        transformOrigin: `${startSide(context)} center`,
      })
    : null;
  const kickerText = textOf(slots.kicker);
  const kicker = kickerText
    ? kickerBlock(context, kickerText, pictured ?? { box, width: g.w, align, scale: 1 }, isStart)
    : null;
  const start = kicker ? 0.28 : introStart;
  const parts = pictured ? headlineBelow(context, pictured, start) : headlineParts(context, box, start);
  const picture = pictured?.place();
  const last = parts.at(-1);
  const settled = last ? last.start + last.block.doneAt + 0.1 : 0;
  const accented = parts.findLast(({ block }) => block.acc);

  return {
    ...picture,
    at(t) {
      picture?.at(t);
      poseIcon?.(t);
      if (bar) growX(bar, t, introStart);
      if (kicker) revealWordBlock(kicker, t, introStart);
      for (const { block, start } of parts) revealWordBlock(block, t, start, { dir });
      // The picture moves already.
      if (picture) return;
      const rest = Math.max(0, t - settled);
      applyPose(box, { s: breathe(rest, 0.012, 3.2), y: drift(rest, 4 * g.u, 5.5) });
    },
    events: () => [
      { t: introStart, type: 'whoosh', gain: 0.7 },
      ...(accented
        ? [
            {
              t: accented.start + accented.block.accentAt + 0.1,
              type: 'sweep' as const,
              gain: 0.5,
              dur: 0.55,
            },
          ]
        : []),
    ],
  };
});
