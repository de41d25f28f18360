// The break before a section or a chapter.
import { applyPose, makeBox, setStyles, textOf } from '../../drawing/elements.ts';
import { breathe, drift, easeOutBack, easeOutCubic, progressAt } from '../../drawing/motion.ts';
import { byOrientation, type Rect, unitsFor } from '../geometry.ts';
import { makeLogo } from '../logo.ts';
import { growX, popIn, shineSweep } from '../moves.ts';
import { subjectIcon } from '../subject-icon.ts';
import { type Align, type Glossy, layoutBox, makeGlossy } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { headlineBlock, revealWordBlock, secondLine, type WordBlock, wordBlock } from '../text.ts';

const BAR_WIDTH = 22;
const BAR_ROOM = 66;

/** The tall bar beside a title, at least as high as its texts. */
function sideBar({ root, g, rtl }: TemplateContext, texts: number): Glossy {
  const height = Math.max(0.5 * g.h, texts);
  const width = BAR_WIDTH * g.plain;
  const bar = makeGlossy(root, 'pill', 'el', {
    left: rtl ? g.x + g.w - width : g.x,
    top: g.y + (g.h - height) / 2,
    width,
    height,
    borderRadius: width,
    transformOrigin: 'center top',
  });
  return bar;
}

/** Where something is has to be read as easily as when it is. */
function subtitle(
  context: TemplateContext,
  box: Element,
  text: string,
  { width, align, below }: { width: number; align: Align; below: number },
): WordBlock {
  const { g, fitter } = context;
  const block = wordBlock(box, fitter, {
    text,
    ...secondLine(context),
    slot: 'sub',
    below,
    width: width * byOrientation(context, 0.96, 0.7, 0.9),
    min: 28 * g.u,
    align,
  });
  block.el.style.lineHeight = context.rtl ? '' : '1.08';
  return block;
}

export const titleCard = defineTemplate('title_card', (context) => {
  const { g, slots, theme, variant, rtl } = context;
  // None beside a picture, nor in colours that the user chose for something else.
  const ornament = slots.icon || theme.isPlain ? '' : variant;
  const hasBar = ornament === 'left_bar';
  const room = BAR_ROOM * g.plain;
  const beside: Rect = { x: rtl ? g.x : g.x + room, y: g.y, w: g.w - room, h: g.h };
  const align = hasBar ? 'start' : 'center';
  const box = layoutBox(context, { align, gap: unitsFor(context, 30, 24), ...(hasBar && { rect: beside }) });
  const width = hasBar ? beside.w : g.w;

  const height = unitsFor(context, 100, 90, 84);
  const logo = theme.logo?.at === 'cards' ? makeLogo(box, theme.logo.url, { height }) : null;
  const poseIcon = subjectIcon(context, box);
  const [titleText, subText] = [textOf(slots.title), textOf(slots.sub)];
  const title = headlineBlock(context, box, titleText, {
    width: width * byOrientation(context, 1, 0.86),
    max: unitsFor(context, 132, 128, 112),
    min: 48 * g.u,
    align,
  });
  const sub = subText ? subtitle(context, box, subText, { width, align, below: title.size }) : null;
  const rule =
    ornament && !hasBar ? makeBox(box, 'rule', { width: 120 * g.plain, height: 10 * g.plain }) : null;
  const bar = hasBar ? sideBar(context, title.el.offsetHeight + (sub?.el.offsetHeight ?? 0)) : null;
  if (rule) setStyles(rule, { marginTop: 6 * g.u });

  const titleStart = logo ? 0.34 : 0.17;
  const after = titleStart + title.doneAt - 0.25;
  return {
    at(t) {
      if (logo) popIn(logo, t, introStart);
      poseIcon?.(t);
      if (bar) {
        const grown = progressAt(t, introStart, 0.6);
        applyPose(bar.el, { sy: easeOutBack(grown, 1.2), o: easeOutCubic(Math.min(1, 3 * grown)) });
        shineSweep(bar.shine, t, 0.82, 2.8);
      }
      revealWordBlock(title, t, titleStart);
      if (sub) revealWordBlock(sub, t, after);
      if (rule) growX(rule, t, after);
      const rest = Math.max(0, t - after - 0.6);
      applyPose(box, { s: breathe(rest, 0.01, 3.4), y: drift(rest, 4 * g.u) });
    },
    events: () => [{ t: introStart, type: 'whoosh', gain: 0.6 }],
  };
});
