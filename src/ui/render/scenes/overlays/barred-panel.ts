// A panel with a bar in the accent's colour at the side where reading starts.
import { applyPose, makeBox, setStyles } from '../../drawing/elements.ts';
import { easeOutBack, easeOutCubic, progressAt } from '../../drawing/motion.ts';
import { shineSweep, wipeOpen } from '../moves.ts';
import { makeGlossy } from '../surfaces.ts';
import { introStart, type TemplateContext } from '../template.ts';

/** When the texts of the panel begin to rise, in seconds. */
export const PANEL_TEXTS_START = 0.44;

/** What the bar, its gap and the panel's padding take of the width, in units. */
export const PANEL_EDGES = 96;

export interface BarredPanel {
  /** For the texts, one below the other. */
  panel: HTMLElement;
  pose: (t: number) => void;
}

export function barredPanel(context: TemplateContext, root: HTMLElement): BarredPanel {
  const { g } = context;
  setStyles(root, { display: 'flex', flexDirection: 'row', alignItems: 'stretch', gap: 12 * g.u });
  const bar = makeGlossy(root, 'pill', '', { flex: 'none', width: 16 * g.u, borderRadius: 10 * g.u });
  const panel = makeBox(root, 'ov-panel', {
    display: 'flex',
    flexDirection: 'column',
    gap: 6 * g.u,
    padding: `${22 * g.u}px ${34 * g.u}px ${24 * g.u}px`,
  });
  return {
    panel,
    pose(t) {
      const progress = progressAt(t, introStart, 0.45);
      applyPose(bar.el, { sy: easeOutBack(progress), o: easeOutCubic(Math.min(1, 2 * progress)) });
      shineSweep(bar.shine, t, 0.72, 3);
      wipeOpen(panel, context, easeOutCubic(progressAt(t, 0.27, 0.55)));
    },
  };
}
