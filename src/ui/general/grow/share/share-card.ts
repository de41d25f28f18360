// Draws the picture that is shared: the mascot beside the streak or the level.
import { mascotSvg } from '../../../../shared/mascot/drawing.ts';
import type { MascotMood } from '../../../../shared/mascot/moods.ts';
import { svgToImage } from '../../../kit/pictures/svg-to-image.ts';

export const CARD_SIZE = { width: 1200, height: 630 };
const MASCOT_SIZE = 360;
/** A longer line is narrowed to this, and never runs off the card. */
const TEXT_WIDTH = 640;

export interface ShareCard {
  level: number;
  mood: MascotMood;
  headline: string;
  sub: string;
  look: string;
  link: string;
  isRightToLeft: boolean;
}

function linesOf({ look, headline, sub, link, isRightToLeft }: ShareCard) {
  const family = (name: string) =>
    getComputedStyle(document.documentElement).getPropertyValue(name).trim() || 'system-ui, sans-serif';
  // Arabic letters reach further below their line.
  const subBaseline = isRightToLeft ? 436 : 400;
  const [display, ui] = [family('--font-display'), family('--font-ui')];
  return [
    { text: look.toUpperCase(), font: `700 26px ${ui}`, colour: '#45D7A2', baseline: 190 },
    { text: headline, font: `800 150px ${display}`, colour: '#EEF0EA', baseline: 340 },
    { text: sub, font: `600 38px ${display}`, colour: 'rgba(238,240,234,0.82)', baseline: subBaseline },
    { text: 'dorvane', font: `800 40px ${display}`, colour: '#EEF0EA', baseline: 520 },
    { text: link.replace(/^\w+:\/\//, ''), font: `600 26px ${ui}`, colour: '#FF4F8B', baseline: 562 },
  ];
}

/** Once `signal` has aborted nothing is drawn, so an older card never lands on a newer one. */
export async function drawShareCard(
  canvas: HTMLCanvasElement,
  card: ShareCard,
  signal: AbortSignal,
): Promise<void> {
  const context = canvas.getContext('2d');
  if (!context) return;
  const lines = linesOf(card);
  // A canvas does not wait for a face that the page has not used yet.
  await Promise.allSettled(lines.map(({ font, text }) => document.fonts.load(font, text)));
  const mascot = await svgToImage(
    mascotSvg(card.mood, card.level, { size: MASCOT_SIZE, surface: 'dark' }),
  ).catch(() => null);
  if (signal.aborted) return;

  context.fillStyle = '#1D2023';
  context.fillRect(0, 0, CARD_SIZE.width, CARD_SIZE.height);
  if (mascot) context.drawImage(mascot, card.isRightToLeft ? 760 : 80, 150, MASCOT_SIZE, MASCOT_SIZE);
  context.direction = card.isRightToLeft ? 'rtl' : 'ltr';
  context.textAlign = 'start';
  for (const { text, font, colour, baseline } of lines) {
    context.font = font;
    context.fillStyle = colour;
    context.fillText(text, card.isRightToLeft ? 700 : 500, baseline, TEXT_WIDTH);
  }
}
