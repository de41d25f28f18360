// One of the user's pictures.
import { applyPose, makeBox, setStyles, textOf } from '../../drawing/elements.ts';
import { breathe, easeInOutCubic, easeOutCubic, lerp, progressAt } from '../../drawing/motion.ts';
import { byOrientation, unitsFor } from '../geometry.ts';
import { popIn } from '../moves.ts';
import { layoutBox, makeGhost } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { revealWordBlock, type WordBlock, wordBlock } from '../text.ts';
import { cardSize, closePicture, darkBand, makeImage, showPicture } from './user-media.ts';

/** How much of a picture may lie outside the stage that it fills. */
const MAY_BE_CUT = 0.12;

/** Whether the picture fills the whole stage, which only one of about its shape can. */
function fillsStage({ g, slots, variant, assetRatio }: TemplateContext): boolean {
  const ratio = assetRatio(textOf(slots.image));
  const stage = g.W / g.H;
  return (
    variant === 'full_bleed' && ratio !== null && Math.min(ratio / stage, stage / ratio) >= 1 - MAY_BE_CUT
  );
}

interface Texts {
  kicker: WordBlock | null;
  caption: WordBlock | null;
}

function makeTexts(context: TemplateContext, box: Element): Texts {
  const { g, slots, fitter, seed } = context;
  const isFull = fillsStage(context);
  const width = isFull ? g.w : g.w * byOrientation(context, 1, 0.8);
  const align = isFull ? 'start' : 'center';
  const ink = isFull ? ' ov-ink' : '';
  const [kicker, caption] = [textOf(slots.kicker), textOf(slots.caption)];
  return {
    kicker: kicker
      ? wordBlock(box, fitter, {
          text: kicker,
          cls: `t-acc${ink}`,
          slot: 'kicker',
          width,
          max: unitsFor(context, 56, 48, 46),
          min: 26 * g.u,
          lines: 1,
          align,
          uline: false,
        })
      : null,
    caption: caption
      ? wordBlock(box, fitter, {
          text: caption,
          cls: `t-caps${ink}`,
          slot: 'caption',
          width,
          max: unitsFor(context, 88, 76, 72),
          min: 34 * g.u,
          lines: 2,
          align,
          autoAccent: true,
          ulinePx: 7 * g.u,
          seed,
        })
      : null,
  };
}

function makeFrame(context: TemplateContext, box: Element): { frame: HTMLElement; inner: HTMLElement } {
  const { g, slots, assetRatio } = context;
  const pad = 12 * g.u;
  const hasText = Boolean(textOf(slots.caption) || textOf(slots.kicker));
  const highest = g.h * (hasText ? byOrientation(context, 0.78, 0.72, 0.74) : 1);
  const picture = cardSize(assetRatio(textOf(slots.image)), g.w - 2 * pad, highest - 2 * pad);
  const frame = makeGhost(box, 'card', '', {
    flex: 'none',
    width: picture.width + 2 * pad,
    height: picture.height + 2 * pad,
    padding: pad,
    '--r': `${30 * g.u}px`,
  });
  setStyles(frame.content, { height: '100%', overflow: 'hidden', borderRadius: 20 * g.u });
  return { frame: frame.el, inner: frame.content };
}

/** The picture over the whole stage, dark where the texts stand. */
function fullStage(context: TemplateContext, image: HTMLElement): (t: number) => void {
  const stage = makeBox(context.root, 'el', { inset: '0', overflow: 'hidden' });
  stage.append(image);
  darkBand(stage, 0.42, 'rgb(0 0 0 / 0%), rgb(0 0 0 / 55%) 55%, rgb(0 0 0 / 72%)');
  context.root.prepend(stage);
  return (t) => {
    const shown = easeOutCubic(progressAt(t, 0, 0.6));
    applyPose(stage, { s: lerp(1.04, 1, shown), o: shown });
  };
}

function framed(
  context: TemplateContext,
  box: HTMLElement,
  image: HTMLElement,
  texts: Texts,
): (t: number) => void {
  const { g, variant, ds } = context;
  const { frame, inner } = makeFrame(context, box);
  inner.append(image);
  // A lone kicker is the picture's caption.
  if (!texts.caption && texts.kicker) box.append(texts.kicker.el);
  if (variant !== 'tilted_card') return (t) => void popIn(frame, t, introStart, 0.6, 0.86, { y: 60 * g.u });
  box.style.perspective = '1800px';
  return (t) => {
    const progress = progressAt(t, introStart, 0.9);
    const turned = easeOutCubic(progress);
    const parts = [
      `translateY(${((1 - turned) * 80 * g.u).toFixed(2)}px)`,
      `rotateY(${(lerp(-24, -4, turned) * ds).toFixed(3)}deg)`,
      `rotateX(${lerp(10, 3, turned).toFixed(3)}deg)`,
      `scale(${breathe(Math.max(0, t - 1.2), 0.006, 3.6).toFixed(4)})`,
    ];
    frame.style.transform = parts.join(' ');
    frame.style.opacity = easeOutCubic(Math.min(1, 2 * progress)).toFixed(3);
  };
}

export const imageFocus = defineTemplate('image_focus', (context) => {
  const { slots, dur, assetUrl, ds: dir } = context;
  const isFull = fillsStage(context);
  const box = layoutBox(context, {
    align: isFull ? 'start' : 'center',
    justify: isFull ? 'end' : 'center',
    gap: isFull ? 14 * context.g.u : unitsFor(context, 46, 34, 30),
  });
  const texts = makeTexts(context, box);
  const image = makeImage(assetUrl(textOf(slots.image)));
  image.style.transformOrigin = '50% 45%';
  const poseFrame = isFull ? fullStage(context, image) : framed(context, box, image, texts);

  const textStart = isFull ? 0.47 : 0.32;
  // On a card it would grow out of its frame.
  const [from, to] = isFull ? [1, 1.06] : [1, 1];
  return {
    at(t) {
      poseFrame(t);
      applyPose(image, { s: lerp(from, to, easeInOutCubic(progressAt(t, 0, Math.max(1, dur)))) });
      if (texts.kicker) revealWordBlock(texts.kicker, t, textStart, { dir });
      if (texts.caption) revealWordBlock(texts.caption, t, textStart + (texts.kicker ? 0.15 : 0), { dir });
    },
    events: () => [{ t: introStart, type: 'whoosh', gain: 0.55 }],
    prepare: (t) => showPicture(image, t),
    destroy: () => void closePicture(image),
  };
});
