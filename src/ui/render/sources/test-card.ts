// A card whose every frame shows its own number, as text and as a bar of black and white cells.
import { asList, asNumber, asRecord, asString, isFiniteNumber } from '../../../shared/basics/records.ts';
import type { FrameSource, Placement } from './registry.ts';

const CELLS = 12;
const BORDER = 6;
const BAND_WIDTH = 80;
const BAND_STEP = 9;

/** Where the bar of cells lies in a picture of this size. */
export function codeBarLayout(width: number, height: number) {
  const cell = Math.round(width / 54);
  return {
    cell,
    x: Math.round(width / 2 - (cell * CELLS) / 2),
    y: Math.round(0.06 * height),
    h: Math.round(0.085 * height),
  };
}

interface Card {
  totalFrames: number;
  /** Frames with a white square in the middle. */
  flash: number[];
  label: string;
}

function readCard(payload: unknown): Card {
  const { totalFrames, flash, label } = asRecord(payload);
  return {
    totalFrames: asNumber(totalFrames),
    flash: asList(flash).filter(isFiniteNumber),
    label: asString(label),
  };
}

function drawCard(
  brush: CanvasRenderingContext2D,
  frame: number,
  { flash, label }: Card,
  { width, height, fps }: Placement,
): void {
  brush.fillStyle = `hsl(${(3 * frame) % 360} 45% 22%)`;
  brush.fillRect(0, 0, width, height);
  brush.fillStyle = 'rgb(255 255 255 / 18%)';
  brush.fillRect(((BAND_STEP * frame) % (width + BAND_WIDTH)) - BAND_WIDTH, 0, BAND_WIDTH, height);
  brush.fillStyle = 'white';
  if (flash.includes(frame)) {
    const side = Math.round(0.3 * height);
    brush.fillRect((width - side) / 2, (height - side) / 2, side, side);
  }
  drawCodeBar(brush, frame, width, height);

  brush.fillStyle = 'white';
  brush.textAlign = 'center';
  brush.textBaseline = 'middle';
  brush.font = `700 ${Math.round(0.12 * height)}px sans-serif`;
  brush.fillText(String(frame), width / 2, 0.78 * height);
  brush.font = `400 ${Math.round(0.045 * height)}px sans-serif`;
  const time = `${(frame / fps).toFixed(2)} s`;
  brush.fillText(label ? `${time}  ${label}` : time, width / 2, 0.9 * height);
}

/** The most significant bit comes first, and numbers wrap after 4095. */
function drawCodeBar(brush: CanvasRenderingContext2D, frame: number, width: number, height: number): void {
  const { cell, x, y, h } = codeBarLayout(width, height);
  brush.fillStyle = '#808080';
  brush.fillRect(x - BORDER, y - BORDER, cell * CELLS + 2 * BORDER, h + 2 * BORDER);
  for (let index = 0; index < CELLS; index++) {
    brush.fillStyle = (frame >> (CELLS - 1 - index)) & 1 ? 'white' : 'black';
    brush.fillRect(x + index * cell, y, cell, h);
  }
}

export function testCard(payload: unknown, place: Placement): FrameSource {
  const card = readCard(payload);
  const canvas = document.createElement('canvas');
  let brush: CanvasRenderingContext2D | null = null;
  return {
    async load() {
      canvas.width = place.width;
      canvas.height = place.height;
      canvas.style.cssText = 'position: absolute; inset: 0 auto auto 0';
      place.box.append(canvas);
      brush = canvas.getContext('2d');
      return { totalFrames: card.totalFrames, events: [], errors: [], fontsMs: 0, missingFonts: [] };
    },
    async frame(frame) {
      if (!brush) throw new Error('not loaded');
      drawCard(brush, frame, card, place);
    },
    destroy() {
      brush = null;
      canvas.remove();
    },
  };
}
