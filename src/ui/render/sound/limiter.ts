// Turns down only the moments that are too loud, and leaves the rest as loud as it is.
import { SOUND_RATE } from './filters.ts';

const BLOCK = SOUND_RATE / 200;
/** How far the level may move from one block to the next: slowly enough not to be heard. */
const STEP = 0.05;

export function limitPeaks(channels: readonly Float32Array[], ceiling: number): void {
  const length = channels[0]?.length ?? 0;
  const wanted = Array.from({ length: Math.ceil(length / BLOCK) }, (_, block) => {
    let peak = 0;
    for (const samples of channels)
      for (const sample of samples.subarray(block * BLOCK, (block + 1) * BLOCK))
        peak = Math.max(peak, Math.abs(sample));
    return Math.min(1, ceiling / peak);
  });
  // The level at the edge between two blocks suits both, so it suits all that lies between two edges.
  const edges = [1, ...wanted].map((gain, edge) => Math.min(gain, wanted[edge] ?? 1));
  for (let edge = 1; edge < edges.length; edge++)
    edges[edge] = Math.min(edges[edge] ?? 1, (edges[edge - 1] ?? 1) + STEP);
  for (let edge = edges.length - 2; edge >= 0; edge--)
    edges[edge] = Math.min(edges[edge] ?? 1, (edges[edge + 1] ?? 1) + STEP);

  for (const samples of channels)
    for (let at = 0; at < length; at++) {
      const block = Math.floor(at / BLOCK);
      const [from = 1, to = 1] = [edges[block], edges[block + 1]];
      samples[at] = (samples[at] ?? 0) * (from + (to - from) * ((at % BLOCK) / BLOCK));
    }
}
