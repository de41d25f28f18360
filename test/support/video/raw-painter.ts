// A paint window that reports raw paints, as Electron's do: a test card's bar of cells over the frame's marker.
import type { StudioWindowOptions } from '../../../src/platform/studio.ts';
import { MARKER_ROWS, markerColour } from '../../../src/shared/video-render/frame-marker.ts';
import { codeBarLayout } from '../../../src/ui/render/sources/test-card.ts';
import { FakePainter } from '../fake-host/fake-studio.ts';

const CELLS = 12;

/** Blue, green, red and alpha of a grey picture that shows the frame's number. */
export function rawFrame(frame: number, width: number, height: number): Buffer {
  const whole = height + MARKER_ROWS;
  const pixels = Buffer.alloc(width * whole * 4, 128);
  const fill = (left: number, top: number, right: number, bottom: number, colour: readonly number[]) => {
    for (let y = top; y < bottom; y++) {
      for (let x = left; x < right; x++) pixels.set([...colour, 255], (y * width + x) * 4);
    }
  };
  const { cell, x, y, h } = codeBarLayout(width, height);
  for (let index = 0; index < CELLS; index++) {
    const shade = (frame >> (CELLS - 1 - index)) & 1 ? 255 : 0;
    fill(x + index * cell, y, x + (index + 1) * cell, y + h, [shade, shade, shade]);
  }
  fill(0, height, width, whole, markerColour(frame).toReversed());
  return pixels;
}

export class RawPainter extends FakePainter {
  readonly #size: { width: number; height: number };

  constructor({ name, size = { width: 0, height: 0 } }: StudioWindowOptions) {
    super({ name, kind: 'hidden', bounds: size });
    this.#size = size;
  }

  override async evaluate(script: string): Promise<unknown> {
    const [, call, given = ''] = /^__dvRender\.(load|frame)\((.*)\)$/s.exec(script) ?? [];
    if (call === 'load') return { totalFrames: JSON.parse(given).payload.totalFrames };
    const frame = Number(given);
    // The paint of the frame before comes once more, as it may in a real window.
    if (frame > 0) this.#paint(frame - 1);
    this.#paint(frame);
    return frame;
  }

  #paint(frame: number): void {
    const { width, height } = this.#size;
    const pixels = rawFrame(frame, width, height - MARKER_ROWS);
    this.painted.emit({
      size: this.#size,
      pixelAt: ({ x, y }) => pixels.subarray((y * width + x) * 4, (y * width + x) * 4 + 4),
      toBitmap: () => pixels,
    });
  }
}
