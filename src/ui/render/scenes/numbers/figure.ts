// A number that stands alone, as each of a countdown does: as large as the stage allows, in its middle.
import { numberOf } from '../../drawing/elements.ts';
import { byOrientation } from '../geometry.ts';
import { popIn } from '../moves.ts';
import { numberBlock } from '../parts.ts';
import { layoutBox } from '../surfaces.ts';
import { defineTemplate, introStart } from '../template.ts';

export const figure = defineTemplate('figure', (context) => {
  const { g, slots } = context;
  const box = layoutBox(context, { rect: { x: g.x, y: 0, w: g.w, h: g.H } });
  const { el } = numberBlock(context, box, {
    value: numberOf(slots.value),
    slot: 'value',
    max: byOrientation(context, 1000, 800, 860) * g.plain,
    min: 50 * g.u,
    width: g.w,
  });
  return {
    at(t) {
      popIn(el, t, introStart, 0.4, 0.75);
    },
    events: () => [{ t: introStart, type: 'thunk', gain: 0.7 }],
  };
});
