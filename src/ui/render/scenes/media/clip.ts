// A part of the user's own footage, in step with the scene.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { sleep } from '../../../../shared/basics/time.ts';
import { applyPose, makeBox, makeEl, numberOf, setStyles, textOf } from '../../drawing/elements.ts';
import { easeOutCubic, lerp, progressAt } from '../../drawing/motion.ts';
import { byOrientation, unitsFor } from '../geometry.ts';
import { popIn } from '../moves.ts';
import { layoutBox, makeGhost } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { revealWordBlock, type WordBlock, wordBlock } from '../text.ts';
import { darkBand, firstOf } from './user-media.ts';

const DEFAULT_SECONDS = 4;
const SHORTEST = 0.1;
/** The last moment of a clip may have no frame. */
const END_MARGIN = 0.04;
/** When the seek has ended by then and no picture was reported, there is none to come. */
const PICTURE_LIMIT_MS = 1000;
/** A little way into the wanted frame, whose start may be rounded either way. */
const NUDGE = 0.002;

function makeVideo(url: string | null): HTMLVideoElement {
  const video = makeEl('video', 'media');
  video.muted = true;
  video.playsInline = true;
  video.preload = 'auto';
  if (url) video.src = url;
  return video;
}

/** Whether the clip can show anything. A damaged one must not be waited for again and again. */
function isUsable(video: HTMLVideoElement): boolean {
  return video.src !== '' && !video.error;
}

function seek(video: HTMLVideoElement, seconds: number): void {
  try {
    video.currentTime = seconds;
  } catch {
    // It keeps the frame that it has.
  }
}

async function showMoment(video: HTMLVideoElement, seconds: number): Promise<void> {
  if (!isUsable(video)) return;
  if (video.readyState < HTMLMediaElement.HAVE_METADATA) await firstOf(video, ['loadedmetadata', 'error']);
  if (!isUsable(video)) return;
  const isThere = Math.abs(video.currentTime - seconds) <= 0.001 && !video.seeking;
  if (isThere && video.readyState >= HTMLMediaElement.HAVE_CURRENT_DATA) return;
  const done = firstOf(video, ['seeked', 'error']);
  const shown = pictureAt(video, seconds);
  seek(video, seconds);
  await done;
  // A seek is over before its picture is on the page.
  if (isUsable(video)) await Promise.race([shown, sleep(PICTURE_LIMIT_MS)]);
}

/** To be called before the seek. The picture of the place before can still arrive after it, and is passed over. */
function pictureAt(video: HTMLVideoElement, seconds: number): Promise<void> {
  const before = video.currentTime;
  return new Promise((resolve) => {
    const wait = () =>
      video.requestVideoFrameCallback((_, { mediaTime }) => {
        const isLate = Math.abs(mediaTime - before) < Math.abs(mediaTime - seconds);
        if (isLate) wait();
        else resolve();
      });
    wait();
  });
}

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
  const momentAt = (t: number) => clamp(from + Math.max(0, t), from, to - END_MARGIN) + NUDGE;

  const isFull = variant === 'full_bleed';
  const video = makeVideo(assetUrl(textOf(slots.video)));
  const stage = isFull ? makeBox(root, 'el', { inset: '0', overflow: 'hidden', background: 'black' }) : null;
  if (stage) {
    stage.append(video);
    darkBand(stage, 0.36, 'rgb(0 0 0 / 0%), rgb(0 0 0 / 70%)');
  }
  const box = layoutBox(context, {
    align: isFull ? 'start' : 'center',
    justify: isFull ? 'end' : 'center',
    gap: 36 * g.u,
  });
  const text = textOf(slots.caption);
  const caption = text ? captionBlock(context, box, text) : null;
  const frame = stage ? null : makeFrame(context, box, video);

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
      if (isUsable(video) && Math.abs(video.currentTime - momentAt(t)) > 0.02) seek(video, momentAt(t));
    },
    events: () => [{ t: introStart, type: 'whoosh', gain: 0.5 }],
    prepare: (t) => showMoment(video, momentAt(t)),
    destroy() {
      video.removeAttribute('src');
      video.load();
    },
  };
});
