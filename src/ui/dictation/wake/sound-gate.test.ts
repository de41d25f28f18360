import { expect, it } from 'vitest';
import { WAKE_HOP_SAMPLES } from '../../../shared/wake/wake.ts';
import { SoundGate } from './sound-gate.ts';

it('sends nothing of a steady room, and a voice with what led up to it', () => {
  const gate = new SoundGate();
  let last = 0;
  const sent = (hops: number, level: number) =>
    Array.from({ length: hops }, () => {
      const hop = new Float32Array(WAKE_HOP_SAMPLES).fill(level);
      hop[0] = ++last;
      // Its number is left out of the loudness.
      return gate.pass(hop.subarray(1)).length;
    });
  const total = (counts: number[]) => counts.reduce((sum, count) => sum + count, 0);

  for (const fan of [0, 0.0002, 0.004]) {
    sent(500, fan);
    expect([fan, total(sent(100, fan))]).toEqual([fan, 0]);
    expect([fan, sent(3, fan + 0.008)]).toEqual([fan, [31, 1, 1]]);
    expect([fan, total(sent(100, fan))]).toEqual([fan, 38]);
  }
  // Talk has gaps, so that it never becomes the room.
  const talk = Array.from({ length: 40 }, () => total([...sent(8, 0.1), ...sent(1, 0.004)]));
  expect(talk.slice(1)).toEqual(Array(39).fill(9));
});
