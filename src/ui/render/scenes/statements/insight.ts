// The payoff: one statement with one accented word.
import { applyPose, makeBox, textOf } from '../../drawing/elements.ts';
import { breathe, drift } from '../../drawing/motion.ts';
import { byOrientation, startSide, unitsFor } from '../geometry.ts';
import { growX } from '../moves.ts';
import { subjectIcon } from '../subject-icon.ts';
import { layoutBox } from '../surfaces.ts';
import { defineTemplate, introStart } from '../template.ts';
import { headlineBlock, kickerBlock, revealWordBlock } from '../text.ts';

export const insight = defineTemplate('insight', (context) => {
  const { g, slots, variant } = context;
  const isUnderlined = variant === 'underline';
  const align = isUnderlined && g.o === 'landscape' && !slots.icon ? 'start' : 'center';
  const box = layoutBox(context, { align, gap: unitsFor(context, 34, 26) });
  const poseIcon = subjectIcon(context, box);
  const accent = textOf(slots.accent);
  const statement = headlineBlock(context, box, textOf(slots.statement), {
    slot: 'statement',
    width: g.w * byOrientation(context, 1, isUnderlined ? 0.8 : 0.86),
    max: unitsFor(context, 120, 112, 100),
    min: 46 * g.u,
    align,
    accent,
    ...(isUnderlined && { ulinePx: 13 * g.u }),
  });
  const kickerText = textOf(slots.kicker);
  const kicker = kickerText
    ? kickerBlock(context, kickerText, statement, { width: 0.86 * g.w, align, isLabel: isUnderlined })
    : null;
  const rule =
    kicker && isUnderlined
      ? makeBox(box, 'rule', {
          width: 70 * g.u,
          height: 8 * g.u,
          transformOrigin: `${startSide(context)} center`,
        })
      : null;
  if (rule) kicker?.el.before(rule);
  const { acc } = statement;

  const start = kicker ? 0.32 : introStart;
  const settled = start + statement.doneAt + 0.1;
  return {
    at(t) {
      poseIcon?.(t);
      if (rule) growX(rule, t, introStart, 0.45);
      if (kicker) revealWordBlock(kicker, t, introStart);
      revealWordBlock(statement, t, start);
      const rest = Math.max(0, t - settled);
      applyPose(box, { s: breathe(rest, 0.01, 3.4), y: drift(rest, 5 * g.u) });
    },
    events: () => [
      { t: start, type: 'sweep', gain: 0.45, dur: 0.6 },
      ...(acc ? [{ t: start + statement.accentAt + 0.05, type: 'impact' as const, gain: 0.5 }] : []),
    ],
  };
});
