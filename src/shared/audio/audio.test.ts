import { describe, expect, it } from 'vitest';
import { AutoGain, quietMsOf } from './auto-gain.ts';
import { CutPlanner, type CutReading } from './cut-planner.ts';
import { EARCONS, earconGain, scaledPeak, soundPrefsFrom } from './earcons.ts';
import { newEndpointState, step, windowFor } from './endpoint.ts';
import { rmsOf } from './levels.ts';
import { catchUpNow, releaseWaitMs } from './ring.ts';
import { resample } from './resample.ts';
import { RoomFloor } from './room-floor.ts';

/** Plays a tone of that level for that long, and answers what came out. */
function play(autoGain: AutoGain, rms: number, ms: number): Float32Array {
  const input = new Float32Array(48 * ms).map(
    (_, frame) => rms * Math.SQRT2 * Math.sin((frame * Math.PI) / 120),
  );
  return autoGain.process(input, new Float32Array(input.length));
}

describe('AutoGain', () => {
  it.each([
    ['lifts a quiet voice to the target', 0.0002, 0.01, 5],
    ['stops at the highest gain', 0.0001, 0.003, 10],
    ['leaves a loud voice alone', 0.0002, 0.3, 1],
    ['does not lift a loud room', 0.03, 0.03, 1],
    ['does nothing in silence', 0, 0, 1],
  ])('%s', (_what, room, voice, gain) => {
    const autoGain = new AutoGain();
    play(autoGain, room, 100);
    play(autoGain, voice, 600);
    expect(autoGain.report().gain).toBeCloseTo(gain, 1);
  });

  it('waits for twenty speech windows, unless it remembers a level', () => {
    const gains = [{}, { initialLevel: 0.01 }].map((options) => {
      const autoGain = new AutoGain(options);
      play(autoGain, 0.0002, 100);
      play(autoGain, 0.01, 150);
      return Math.round(autoGain.report().gain);
    });
    expect(gains).toEqual([1, 5]);
  });

  it('holds a sudden peak under the ceiling', () => {
    const autoGain = new AutoGain({ initialGain: 10 });
    const output = autoGain.process(Float32Array.of(0, -1, 0.01), new Float32Array(3));
    expect(output[1]).toBeCloseTo(-0.89);
    expect(autoGain.report()).toMatchObject({ limited: 1, peakIn: 1 });
  });

  it('tells how long it has been quiet, and whether sound came after a mark', () => {
    const autoGain = new AutoGain();
    play(autoGain, 0.05, 100);
    autoGain.mark();
    play(autoGain, 0, 300);
    expect(quietMsOf(autoGain.report())).toBeCloseTo(300, 0);
    expect(autoGain.report()).toMatchObject({ markFrame: 4800, firstSoundAfterMark: -1 });
    expect(rmsOf(play(autoGain, 0.05, 20))).toBeCloseTo(0.05);
    expect(autoGain.report().firstSoundAfterMark).toBe(48 * 410 - 1);
  });
});

it('the room floor falls at once and rises slowly, with its thresholds in bounds', () => {
  const room = new RoomFloor();
  expect(room.update(0.1)).toEqual({ floor: 0.1, speech: 0.012, resume: 0.0072 });
  expect(room.update(0.001).floor).toBe(0.001);
  expect(Math.log10(room.update(0.1).floor)).toBeCloseTo(-2.98, 2);
  expect(room.update(NaN)).toMatchObject({ speech: 0.0025, resume: 0.0016 });
});

describe('CutPlanner', () => {
  const reading = { targetMs: 10_000, patience: 2, quietPoll: true, lagMs: 0 };

  it.each<[Partial<CutReading> & Pick<CutReading, 'ageMs' | 'quietMs'>, string, number]>([
    [{ ageMs: 9400, quietMs: 900 }, 'none', 0],
    [{ ageMs: 9600, quietMs: 160 }, 'gap', 0],
    [{ ageMs: 9800, quietMs: 100 }, 'none', 0],
    [{ ageMs: 10_400, quietMs: 60 }, 'gap', 0],
    [{ ageMs: 10_400, quietMs: 80, lagMs: 60 }, 'none', 0],
    [{ ageMs: 11_000, quietMs: -1, lagMs: 60 }, 'soft', 60],
    [{ ageMs: 19_999, quietMs: 0, quietPoll: false }, 'none', 0],
    [{ ageMs: 20_000, quietMs: 900 }, 'hard', 0],
  ])('%j is "%s"', (given, kind, delayMs) => {
    expect(new CutPlanner().decide({ ...reading, ...given })).toEqual({ kind, delayMs });
  });

  it('holds out for a pause as long as the best that it watched, until it is reset', () => {
    const planner = new CutPlanner();
    const decide = (ageMs: number, quietMs: number) => planner.decide({ ...reading, ageMs, quietMs }).kind;
    expect([decide(9800, 100), decide(10_400, 60), decide(10_500, 100)]).toEqual(['none', 'none', 'gap']);
    planner.reset();
    expect(decide(10_400, 60)).toBe('gap');
  });
});

it('the ring is waited for, and switched off, only as its sound requires', () => {
  const waits = [
    releaseWaitMs(60, 20),
    releaseWaitMs(150, 20),
    releaseWaitMs(0, 0),
    releaseWaitMs(150, Infinity),
  ];
  expect(waits).toEqual([0, 70, 0, 0]);
  expect([catchUpNow(60, 89, true), catchUpNow(60, 90, true), catchUpNow(60, 90, false)]).toEqual([
    false,
    true,
    false,
  ]);
});

describe('the end-pointer', () => {
  /** Feeds stretches of [level, ms] every 100 ms, and answers how and when it ended. */
  function ending(...stretches: [number, number][]): string {
    const levels = stretches.flatMap(([rms, ms]) => Array.from({ length: ms / 100 }, () => rms));
    let state = newEndpointState();
    for (const [index, rms] of levels.entries()) {
      const limits = { startedAt: 0, baseMs: 2100, noSpeechMs: 4000, maxRecordingMs: 9000 };
      const next = step(state, { rms, now: (index + 1) * 100, ...limits });
      if (next.action !== 'continue') return `${next.action} at ${(index + 1) * 100}`;
      state = next.state;
    }
    return 'goes on';
  }

  it('gives up on silence, ends after speech, and waits longer for a slow speaker', () => {
    expect(ending([0.001, 5000])).toBe('give-up at 4100');
    expect(ending([0.1, 1000], [0, 5000])).toBe('stop at 3200');
    expect(ending([0.1, 1000], [0, 2000], [0.1, 1000], [0, 5000])).toBe('stop at 6800');
    expect(ending([0.1, 10_000])).toBe('stop at 9100');
    expect([windowFor(1000), windowFor(NaN), windowFor(1800, 9000)]).toEqual([1200, 1800, 3200]);
  });
});

it('a cue is as loud as the settings say, up to a cap', () => {
  const gainFor = (settings: object) => earconGain('wake', soundPrefsFrom(settings));
  const settings = [{}, { soundVolume: 2 }, { soundVolume: 'loud' }, { dictationSounds: false }];
  expect(settings.map(gainFor)).toEqual([2.5, 5, 2.5, 0]);
  expect(earconGain('dismiss', { enabled: true, volume: 1 })).toBe(0);
  expect(EARCONS.wake.map((tone) => scaledPeak(tone, 6))).toEqual([0.3, 0.3]);
});

it('lowers the rate of a sound without folding its high notes into it', () => {
  const tone = (pitch: number) =>
    new Float32Array(44_100).map((_, at) => Math.sin((2 * Math.PI * pitch * at) / 44_100));
  const levelOf = (pitch: number) => rmsOf(resample(tone(pitch), 44_100, 16_000).subarray(1000, 15_000));
  expect(resample(tone(1), 44_100, 16_000)).toHaveLength(16_000);
  expect(levelOf(1000)).toBeCloseTo(Math.SQRT1_2, 2);
  expect(levelOf(11_000)).toBeLessThan(0.002);
});
