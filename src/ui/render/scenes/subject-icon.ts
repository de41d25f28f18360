// One large icon as the picture of a scene, above its texts: a cup for coffee.
import { popIn, shineSweep } from './moves.ts';
import { iconBox } from './icons.ts';
import { byOrientation } from './geometry.ts';
import { makeRound } from './surfaces.ts';
import { introStart, type TemplateContext } from './template.ts';

/** Of the disc that it stands on. */
const ICON_SHARE = 0.58;

/** Null where the plan names none. */
export function subjectIcon(context: TemplateContext, box: Element): ((t: number) => void) | null {
  const { g, slots, ds } = context;
  if (!slots.icon) return null;
  // Where the scene is drawn larger, its words are. Where they need the room, it leaves them some.
  const size = byOrientation(context, 280, 200, 220) * Math.min(g.plain, g.u);
  const disc = makeRound(box, size, 'subject');
  iconBox(disc.content, slots.icon, ICON_SHARE * size, 1.6);
  return (t) => {
    popIn(disc.el, t, introStart, 0.5, 0.6, { r: -8 * ds });
    shineSweep(disc.shine, t, 0.62);
  };
}
