// A part of the user's own footage, in step with the scene.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { applyPose, makeBox, makeEl, numberOf, setStyles, textOf } from '../../drawing/elements.ts';
import { easeOutCubic, lerp, progressAt } from '../../drawing/motion.ts';
import { byOrientation, unitsFor } from '../geometry.ts';
import { popIn } from '../moves.ts';
import { layoutBox, makeGhost } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { revealWordBlock, type WordBlock, wordBlock } from '../text.ts';
import { darkBand } from './user-media.ts';
import { UserClip } from './user-clip.ts';

const DEFAULT_SECONDS = 4;
const SHORTEST = 0.1;
/** The last moment of a clip may have no frame. */
const END_MARGIN = 0.04;

function captionBlock(context: TemplateContext, box: Element, text: string): WordBlock {
  const { g, variant, fitter, seed } = context;
  const isFull = variant === 'full_bleed';
  return wordBlock(box, fitter, {
    text,
    cls: isFull ? 't-caps ov-ink' : 't-caps',
    slot: 'caption',
    width: g.w * byOrientation(context, 1, 0.8),
    max: unitsFor(context, 80, 70, 66),
    min: 32 * g.u,
    lines: 2,
    align: isFull ? 'start' : 'center',
    autoAccent: true,
    ulinePx: 7 * g.u,
    seed,
  });
}

/** A card, or something like a phone or a screen. */
function makeFrame(context: TemplateContext, box: Element, video: HTMLElement): HTMLElement {
  const { g, variant } = context;
  const isDevice = variant === 'device';
  const isPhone = isDevice && g.o === 'portrait';
  const aspect = isPhone ? 9 / 16 : 16 / 9;
  const pad = (isDevice ? 22 : 12) * g.u;
  // The frame around the picture belongs to the content too.
  const widest = Math.min(isPhone ? 0.7 * g.w : g.w * byOrientation(context, 1, 0.8, 0.92), g.w - 2 * pad);
  const width = Math.min(widest, g.h * byOrientation(context, 0.62, 0.66, 0.6) * aspect);
  const size = { flex: 'none', width: width + 2 * pad, height: width / aspect + 2 * pad, padding: pad };
  const inside = { height: '100%', overflow: 'hidden', background: 'black' };
  if (isDevice) {
    const frame = makeBox(box, '', {
      ...size,
      border: `${3 * g.u}px solid rgb(255 255 255 / 18%)`,
      borderRadius: 56 * g.u,
      background: 'linear-gradient(to bottom, #2b2e35, #14161a)',
    });
    makeBox(frame, '', { ...inside, borderRadius: 36 * g.u }).append(video);
    return frame;
  }
  const frame = makeGhost(box, 'card', '', { ...size, '--r': `${30 * g.u}px` });
  setStyles(frame.content, { ...inside, borderRadius: 20 * g.u });
  frame.content.append(video);
  return frame.el;
}

export const clip = defineTemplate('clip', (context) => {
  const { g, root, slots, variant, assetUrl, ds: dir } = context;
  const from = Math.max(0, numberOf(slots.from));
  const to = Math.max(from + SHORTEST, numberOf(slots.to, from + DEFAULT_SECONDS));
  const momentAt = (t: number) => clamp(from + Math.max(0, t), from, to - END_MARGIN);

  const isFull = variant === 'full_bleed';
  const film = new UserClip(assetUrl(textOf(slots.video)), Math.max(g.W, g.H));
  const stage = isFull ? makeBox(root, 'el', { inset: '0', overflow: 'hidden', background: 'black' }) : null;
  if (stage) {
    stage.append(film.el);
    darkBand(stage, 0.36, 'rgb(0 0 0 / 0%), rgb(0 0 0 / 70%)');
  }
  const box = layoutBox(context, {
    align: isFull ? 'start' : 'center',
    justify: isFull ? 'end' : 'center',
    gap: 36 * g.u,
  });
  const text = textOf(slots.caption);
  const caption = text ? captionBlock(context, box, text) : null;
  const frame = stage ? null : makeFrame(context, box, film.el);

  return {
    at(t) {
      if (stage) {
        applyPose(stage, {
          s: lerp(1.03, 1, easeOutCubic(progressAt(t, 0, 0.8))),
          o: easeOutCubic(progressAt(t, 0, 0.4)),
        });
      }
      if (frame) popIn(frame, t, introStart, 0.55, 0.88, { y: 60 * g.u });
      if (caption) revealWordBlock(caption, t, 0.37, { dir });
    },
    events: () => [{ t: introStart, type: 'whoosh', gain: 0.5 }],
    prepare: (t) => film.show(momentAt(t)),
    destroy: () => void film.close(),
  };
});
