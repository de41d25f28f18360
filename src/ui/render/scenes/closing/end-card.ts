// The closing card over the last seconds of the user's footage.
import { setStyles, textOf } from '../../drawing/elements.ts';
import { easeOutCubic, progressAt } from '../../drawing/motion.ts';
import { byOrientation, unitsFor } from '../geometry.ts';
import { applyExit, slideIn } from '../moves.ts';
import { overlayPosition, overlayRoot, settleOverlay } from '../overlays/placement.ts';
import { flexBox } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { fittedText, headlineBlock, hugWords, revealWordBlock } from '../text.ts';
import { callToAction, leftToRight } from './call-to-action.ts';

/** The words rise while the panel opens: an empty one would be seen otherwise. */
const LINE_START = 0.06;

function makeHandle(context: TemplateContext, column: Element, text: string): HTMLElement {
  const { g, variant } = context;
  const cls = `t-lbl ${variant === 'pill_center' ? 't-muted' : 'ov-ink'}`;
  const align = variant === 'split' ? 'start' : 'center';
  const max = unitsFor(context, 36, 32, 30);
  const handle = fittedText(context, column, text, {
    cls,
    slot: 'handle',
    width: 0.7 * g.w,
    max,
    min: 20 * g.u,
    lines: 1,
    align,
  });
  setStyles(handle, { width: 'max-content' });
  leftToRight(handle, text);
  return handle;
}

/** The button, what bounces under it, and the handle. */
function makeColumn(context: TemplateContext, root: Element) {
  const { g, slots, variant } = context;
  const isSplit = variant === 'split';
  const [button, handle] = [textOf(slots.button), textOf(slots.handle)];
  const column = flexBox(root, {
    flexDirection: 'column',
    alignItems: isSplit ? 'flex-start' : 'center',
    gap: 18 * g.u,
  });
  const font = unitsFor(context, 50, 44, 42);
  const action = button
    ? callToAction(context, column, {
        text: button,
        font,
        width: 0.9 * g.w,
        chevron: isSplit ? null : 48 * g.u,
      })
    : null;
  return { action, handle: handle ? makeHandle(context, column, handle) : null };
}

export const endCard = defineTemplate('end_card', (context) => {
  const { g, slots, variant } = context;
  const isPanel = variant === 'pill_center';
  const isSplit = variant === 'split';
  const isRow = isSplit && g.o === 'landscape';
  const root = overlayRoot(context, {
    display: 'flex',
    flexDirection: isRow ? 'row' : 'column',
    alignItems: isSplit && !isRow ? 'flex-start' : 'center',
    gap: (isRow ? 60 : 30) * g.u,
  });
  if (isPanel) {
    root.classList.add('ov-panel');
    root.style.padding = `${50 * g.u}px ${56 * g.u}px`;
  }
  const share = isPanel ? byOrientation(context, 0.84, 0.6, 0.86) : byOrientation(context, 1, 0.8, 0.86);
  const room = isPanel ? g.w - 112 * g.u : g.w;
  const width = Math.min(room, (isRow ? 0.5 : share) * g.w);
  const line = headlineBlock(context, root, textOf(slots.line), {
    cls: isPanel ? 't-caps' : 't-caps ov-ink',
    slot: 'line',
    width,
    max: unitsFor(context, 104, 92, 88),
    min: 40 * g.u,
    lines: 3,
    align: isSplit ? 'start' : 'center',
  });
  hugWords(line, width);
  const { action, handle } = makeColumn(context, root);
  settleOverlay(context, root, overlayPosition(context, isPanel ? 'center' : 'bottom'));

  const lineStart = isPanel ? LINE_START : introStart;
  const buttonStart = introStart + line.doneAt - 0.1;
  return {
    at(t) {
      if (isPanel) {
        const closed = (1 - easeOutCubic(progressAt(t, 0, 0.45))) * 50;
        root.style.clipPath = closed === 0 ? 'none' : `inset(${closed.toFixed(2)}% 0% round ${22 * g.u}px)`;
      }
      revealWordBlock(line, t, lineStart);
      action?.(t, buttonStart);
      if (handle) slideIn(handle, t, buttonStart + 0.3, 0.45, 16 * g.u);
      applyExit(root, context, t, 0.3);
    },
    events: () =>
      action
        ? [
            { t: buttonStart + 0.3, type: 'pop', gain: 0.7 },
            { t: buttonStart + 0.35, type: 'sweep', gain: 0.3, dur: 0.6 },
          ]
        : [{ t: introStart, type: 'sweep', gain: 0.35, dur: 0.6 }],
  };
});
