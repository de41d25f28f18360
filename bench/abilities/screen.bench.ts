// Every pointer and keyboard action waits for two looks at the screen to be compared.
import { randomBytes } from 'node:crypto';
import { compare, lumaOf, SAMPLE_WIDTH } from '../../src/main/abilities/desktop/screen/change.ts';
import { percentile, timeRuns, type Benchmark } from '../measure.ts';

const BOUNDS = { x: 0, y: 0, width: 1920, height: 1200 };

async function comparing(width: number): Promise<number> {
  const height = (width * BOUNDS.height) / BOUNDS.width;
  const [before, after] = [randomBytes(width * height * 4), randomBytes(width * height * 4)];
  const sampleOf = (rgba: Uint8Array) => ({ pixels: lumaOf(rgba), width, height, bounds: BOUNDS });
  return percentile(
    await timeRuns(100, () => compare(sampleOf(before), sampleOf(after), { x: 900, y: 500 })),
    95,
  );
}

const screen: Benchmark = async () => [
  {
    name: 'comparing two looks, from their pixels (p95)',
    value: await comparing(SAMPLE_WIDTH),
    unit: 'ms',
    goal: 15,
  },
  { name: 'the same at the full width of a frame (p95)', value: await comparing(1280), unit: 'ms' },
];

export default screen;
