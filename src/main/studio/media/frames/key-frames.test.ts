import { expect, it } from 'vitest';
import { frameDifference } from '../../../../shared/media/frame-difference.ts';
import { frameStamp, pickKeyFrames, smooth } from './key-frames.ts';

const chosen = (...given: Parameters<typeof pickKeyFrames>) =>
  pickKeyFrames(...given).map(({ ms, why }) => `${ms} ${why}`);

/** A sample every half second, still but for the bursts. */
function series(seconds: number, bursts: Record<number, number>) {
  const times = Array.from({ length: seconds * 2 }, (_, at) => at * 500);
  return [times, times.map((ms) => bursts[ms] ?? 1)] as const;
}

it('shows the largest moves, each with the calm before it', () => {
  expect(chosen(...series(60, { 20_000: 80, 40_000: 40, 41_000: 39 }), 6, 60_000)).toEqual([
    '0 start',
    '19000 before',
    '20000 peak',
    '39000 before',
    '40000 peak',
    '59900 end',
  ]);
});

it('spreads the frames where nothing stands out, and takes fewer of a short clip', () => {
  expect(chosen(...series(60, {}), 4, 60_000)).toEqual(['0 start', '14975 even', '29950 even', '59900 end']);
  expect(chosen([], [], 8, 400)).toEqual(['0 start', '300 end']);
  expect(chosen([], [], 1, 0)).toEqual(['0 start']);
  expect(chosen([], [], 50, 600_000)).toHaveLength(32);
});

it('measures and writes', () => {
  expect(smooth([0, 4, 0])).toEqual([1, 2, 1]);
  expect([frameDifference([1, 5], [3]), frameDifference([], [3])]).toEqual([2, 0]);
  expect([12_500, 65_000, 59_960, -1].map(frameStamp)).toEqual(['0:12.5', '1:05.0', '1:00.0', '0:00.0']);
});
