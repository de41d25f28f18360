// A big number that stops the viewer.
import { applyPose, numberOf, setStyles, textOf } from '../../drawing/elements.ts';
import { breathe, easeOutCubic, lerp, progressAt } from '../../drawing/motion.ts';
import { byOrientation, startSide, unitsFor } from '../geometry.ts';
import { popIn } from '../moves.ts';
import { numberBlock, valueWatermark } from '../parts.ts';
import { drawStroke, stretchedPath } from '../strokes.ts';
import { layoutBox } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { headlineBlock, lineType, revealWordBlock } from '../text.ts';

const COUNT_START = 0.2;
const LANDED = 1.15;
const SETTLED = 1.5;

/** A line under the number, drawn from the start side. */
function strokeUnder(context: TemplateContext, box: Element, width: number): SVGPathElement {
  const { g } = context;
  const path = stretchedPath(box, 'rtl-flip', 'M1 5 L 99 5', {
    stroke: 'var(--acc-flat)',
    strokeWidth: 10 * g.u,
  });
  const svg = path.ownerSVGElement;
  if (svg) setStyles(svg, { width: 0.42 * width, height: 24 * g.u, flex: 'none', overflow: 'visible' });
  return path;
}

export const hookNumber = defineTemplate('hook_number', (context) => {
  const { g, slots, variant } = context;
  const isPinned = variant === 'watermark_right';
  const isStart = variant === 'left_rule' || (isPinned && g.o === 'landscape');
  const align = isStart ? 'start' : 'center';
  const value = numberOf(slots.value);
  const watermark = valueWatermark(context, value, isPinned);

  const rect = isPinned && g.o === 'landscape' ? { x: g.x, y: g.y, w: 0.62 * g.w, h: g.h } : undefined;
  const width = rect?.w ?? g.w;
  const box = layoutBox(context, { align, gap: unitsFor(context, 26, 18), ...(rect && { rect }) });
  const number = numberBlock(context, box, {
    value,
    prefix: textOf(slots.prefix),
    suffix: textOf(slots.suffix),
    slot: 'value',
    max: unitsFor(context, 420, 400, 340),
    // The longest number with a prefix and a suffix needs less than half of the usual smallest size.
    min: 50 * g.u,
    width,
    align,
  });
  number.el.style.transformOrigin = isStart ? `${startSide(context)} bottom` : '50% 70%';
  const stroke = variant === 'left_rule' ? strokeUnder(context, box, width) : null;
  const label = headlineBlock(context, box, textOf(slots.label), {
    ...lineType(context, textOf(slots.label), { cls: 't-caps', max: unitsFor(context, 76, 64, 60) }),
    slot: 'label',
    width: width * byOrientation(context, 1, 0.9),
    min: 34 * g.u,
    align,
  });

  return {
    at(t) {
      watermark.at(t);
      number.count.at(t, COUNT_START, LANDED - COUNT_START);
      if (t < LANDED) popIn(number.el, t, introStart, 0.5, 0.72);
      else {
        const landing = lerp(1.045, 1, easeOutCubic(progressAt(t, LANDED, SETTLED - LANDED)));
        applyPose(number.el, { s: landing * breathe(Math.max(0, t - SETTLED), 0.014, 2.6), o: 1 });
      }
      if (stroke) drawStroke(stroke, t, 0.42, 0.55);
      revealWordBlock(label, t, 0.54);
    },
    events: () => [
      { t: introStart, type: 'riser', gain: 0.45, dur: 0.95 },
      { t: LANDED, type: 'impact', gain: 0.8 },
    ],
  };
});
