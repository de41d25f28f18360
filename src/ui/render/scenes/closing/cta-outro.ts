// The last scene, which asks the viewer to do something.
import { applyPose, textOf } from '../../drawing/elements.ts';
import { drift, easeOutCubic, lerp, progressAt } from '../../drawing/motion.ts';
import { byOrientation, unitsFor } from '../geometry.ts';
import { isAtEnd, makeLogo, showsLogo } from '../logo.ts';
import { besidePicture, type PictureColumn, pictureColumn } from '../media/picture-column.ts';
import { popIn, slideIn } from '../moves.ts';
import { subjectIcon } from '../subject-icon.ts';
import { type Align, flexBox, layoutBox, textCard } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateBody, type TemplateContext } from '../template.ts';
import { fittedText, headlineBlock, lineType, revealWordBlock, wordBlock } from '../text.ts';
import { callToAction, leftToRight } from './call-to-action.ts';

const SOURCES_OPACITY = 0.85;
/** A telephone number is nothing to press: it is what the viewer has to take along. */
const TELEPHONE = /^(?:[\s\p{Cf}().+/-]*\p{Nd}){7,}[\s\p{Cf}]*$/u;
/** How large a button is in a narrow column. */
const NARROW_BUTTON = 0.75;

interface Column {
  parent: HTMLElement;
  width: number;
  card: HTMLElement | null;
  picture?: PictureColumn;
}

/** The column that everything but the sources stands in, on a card or not. */
function makeColumn(context: TemplateContext, align: Align, height: number): Column {
  const { g, slots, variant, theme } = context;
  if (textOf(slots.image)) {
    const picture = pictureColumn(context, 'large');
    return { parent: picture.box, width: picture.width, card: null, picture };
  }
  const rect = { x: g.x, y: g.y, w: g.w, h: height };
  // Only a box of the full height is lifted by itself.
  const box = layoutBox(context, { align, gap: unitsFor(context, 56, 44), ...(height < g.h && { rect }) });
  // A large logo would be small on a card, and look boxed.
  if (variant !== 'card' || isAtEnd(theme.logo)) return { parent: box, width: g.w, card: null };
  const { el, content, width } = textCard(context, box);
  return { parent: content, width, card: el };
}

/** At the foot of the stage, but for those that stand in a column with a picture. */
function makeSources(
  context: TemplateContext,
  text: string,
  { align, height, picture }: { align: Align; height: number; picture?: PictureColumn },
): HTMLElement {
  const { g } = context;
  const rect = { x: g.x, y: g.y + g.h - height, w: g.w, h: height };
  const box = picture?.box ?? layoutBox(context, { rect, align, justify: 'end' });
  const max = unitsFor(context, 28, 24);
  return fittedText(context, box, text, {
    cls: 't-body t-muted',
    slot: 'sources',
    width: 0.9 * (picture?.width ?? g.w),
    max,
    min: 18 * g.u,
    lines: 2,
    align,
  });
}

/** A line alone on one side would leave the rest of the stage empty, and a large logo is no part of a column. */
function alignOf({ theme, slots, variant }: TemplateContext): Align {
  const isAlone = theme.logo?.at !== 'cards' && !textOf(slots.button) && !textOf(slots.handle);
  return variant === 'stacked_left' && !isAlone && !slots.icon && !isAtEnd(theme.logo) ? 'start' : 'center';
}

/** Whom the video is from, or where to reach them: what it is to be remembered by. */
function toldText(
  context: TemplateContext,
  parent: Element,
  {
    text,
    slot,
    width,
    align,
    below,
  }: { text: string; slot: string; width: number; align: Align; below: number },
): HTMLElement {
  const isTelephone = TELEPHONE.test(text);
  const place = { slot, width, min: 22 * context.g.u, align };
  if (!isTelephone) {
    const type = lineType(context, text, { cls: 't-lbl', max: unitsFor(context, 76, 64) });
    return wordBlock(parent, context.fitter, { text, ...type, ...place, lines: 2, below }).el;
  }
  const type = { cls: 't-lbl hl', max: unitsFor(context, 140, 120, 110) };
  const el = fittedText(context, parent, text, { ...type, ...place, lines: 1 });
  leftToRight(el, text);
  return el;
}

/** One that was asked for at the end is what the scene is about. */
function lastLogo(
  context: TemplateContext,
  parent: Element,
  logo: NonNullable<TemplateContext['theme']['logo']>,
  width: number,
): HTMLImageElement {
  return isAtEnd(logo)
    ? makeLogo(parent, logo.url, { height: unitsFor(context, 360, 280, 300), width: 0.85 * width })
    : makeLogo(parent, logo.url, { height: unitsFor(context, 110, 96, 90) });
}

/** In the middle of the stage, and as large as a picture. */
function loneLogo(context: TemplateContext, url: string): TemplateBody {
  const { g } = context;
  const box = layoutBox(context, { rect: { x: 0, y: 0, w: g.W, h: g.H } });
  const el = makeLogo(box, url, { height: 0.5 * g.h, width: g.w });
  return {
    at: (t) => popIn(el, t, introStart),
    events: () => [{ t: introStart, type: 'sweep', gain: 0.3, dur: 0.6 }],
  };
}

const TOLD = ['line', 'button', 'handle', 'sources', 'image'];

export const ctaOutro = defineTemplate('cta_outro', (context) => {
  const { g, slots, theme } = context;
  const shown = showsLogo('cta_outro', theme.logo) ? theme.logo : undefined;
  if (shown && !TOLD.some((slot) => textOf(slots[slot]))) return loneLogo(context, shown.url);
  const wanted = alignOf(context);
  const sourcesText = textOf(slots.sources);
  const band = sourcesText ? unitsFor(context, 120, 90) : 0;
  const { parent, width, card, picture: pictured } = makeColumn(context, wanted, g.h - band);
  const align = pictured?.align ?? wanted;
  const isStart = align === 'start';
  const logo = shown ? lastLogo(context, parent, shown, width) : null;
  const poseIcon = pictured || logo ? null : subjectIcon(context, parent);
  const line = headlineBlock(context, parent, textOf(slots.line), {
    slot: 'line',
    align,
    ...(pictured
      ? besidePicture(context, pictured)
      : {
          width: width * byOrientation(context, 1, isStart ? 0.8 : 0.86),
          max: unitsFor(context, 124, 112, 100),
          min: 46 * g.u,
        }),
  });
  const asked = textOf(slots.button);
  const button = TELEPHONE.test(asked) ? '' : asked;
  const usual = unitsFor(context, 54, 46);
  const font = usual * (pictured?.isNarrow ? NARROW_BUTTON : (pictured?.scale ?? 1));
  // "Happy birthday" asks for nothing.
  const action = button
    ? callToAction(
        context,
        flexBox(parent, {
          flexDirection: 'column',
          alignItems: isStart ? 'flex-start' : 'center',
          alignSelf: isStart ? 'flex-start' : 'center',
          gap: 22 * g.u,
        }),
        {
          text: button,
          font,
          width,
          chevron: pictured ? null : unitsFor(context, 56, 46),
        },
      )
    : null;
  const told = (['button', 'handle'] as const).flatMap((slot) => {
    const text = textOf(slots[slot]);
    return text && !(slot === 'button' && button)
      ? [toldText(context, parent, { text, slot, width, align, below: line.size })]
      : [];
  });
  const sources = sourcesText
    ? makeSources(context, sourcesText, { align, height: band, picture: pictured })
    : null;
  const picture = pictured?.place();

  const lineStart = pictured?.textStart ?? (logo ? 0.32 : introStart);
  const buttonStart = lineStart + line.doneAt - 0.15;
  return {
    ...picture,
    at(t) {
      picture?.at(t);
      if (card) {
        if (t < 0.67) popIn(card, t, introStart, 0.55, 0.88, { y: 70 * g.u });
        else applyPose(card, { y: drift(Math.max(0, t - buttonStart), 4 * g.u), o: 1 });
      }
      poseIcon?.(t);
      if (logo) popIn(logo, t, card ? 0.27 : introStart);
      revealWordBlock(line, t, lineStart);
      action?.(t, buttonStart);
      for (const el of told) slideIn(el, t, buttonStart + (action ? 0.3 : 0), 0.5, 20 * g.u);
      if (sources) {
        const shown = easeOutCubic(progressAt(t, introStart, 0.6));
        applyPose(sources, { y: lerp(14 * g.u, 0, shown), o: SOURCES_OPACITY * shown });
      }
    },
    events: () =>
      action
        ? [
            { t: buttonStart + 0.3, type: 'pop', gain: 0.8 },
            { t: buttonStart + 0.35, type: 'sweep', gain: 0.3, dur: 0.6 },
          ]
        : [{ t: lineStart, type: 'sweep', gain: 0.3, dur: 0.6 }],
  };
});
