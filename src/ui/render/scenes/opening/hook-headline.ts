// A claim or a question that stops the viewer.
import { applyPose, makeBox, textOf } from '../../drawing/elements.ts';
import { breathe, drift } from '../../drawing/motion.ts';
import { byOrientation, startSide, unitsFor } from '../geometry.ts';
import { growX } from '../moves.ts';
import { besidePicture, pictureColumn } from '../media/picture-column.ts';
import { subjectIcon } from '../subject-icon.ts';
import { layoutBox } from '../surfaces.ts';
import { defineTemplate, introStart } from '../template.ts';
import { headlineBlock, kickerBlock, revealWordBlock } from '../text.ts';

export const hookHeadline = defineTemplate('hook_headline', (context) => {
  const { g, slots, variant } = context;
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
  const headline = headlineBlock(context, box, textOf(slots.headline), {
    slot: 'headline',
    accent: textOf(slots.accent),
    align: pictured?.align ?? align,
    ...(pictured
      ? { ...besidePicture(context, pictured), lines: pictured.isHigh ? 5 : 3 }
      : {
          width: g.w * byOrientation(context, 1, 0.84),
          max: unitsFor(context, 158, 150, 128),
          min: 56 * g.u,
          lines: 4,
        }),
  });
  const kickerText = textOf(slots.kicker);
  const kicker = kickerText
    ? kickerBlock(context, kickerText, headline, {
        width: pictured?.width ?? 0.9 * g.w,
        align: pictured?.align ?? align,
        isLabel: isStart,
      })
    : null;
  const start = kicker ? 0.28 : introStart;
  const picture = pictured?.place();
  const settled = start + headline.doneAt + 0.1;

  return {
    ...picture,
    at(t) {
      picture?.at(t);
      poseIcon?.(t);
      if (bar) growX(bar, t, introStart);
      if (kicker) revealWordBlock(kicker, t, introStart);
      revealWordBlock(headline, t, start);
      // The picture moves already.
      if (picture) return;
      const rest = Math.max(0, t - settled);
      applyPose(box, { s: breathe(rest, 0.012, 3.2), y: drift(rest, 4 * g.u, 5.5) });
    },
    events: () => [
      { t: introStart, type: 'whoosh', gain: 0.7 },
      ...(headline.acc
        ? [
            {
              t: start + headline.accentAt + 0.1,
              type: 'sweep' as const,
              gain: 0.5,
              dur: 0.55,
            },
          ]
        : []),
    ],
  };
});
