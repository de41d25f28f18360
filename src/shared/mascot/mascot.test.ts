import { expect, it } from 'vitest';
import { mascotSvg } from './drawing.ts';
import { agentLook, MASCOT_COLOURS, mascotTier, nextMascotTier } from './looks.ts';
import { agentMood, mascotMood, moodDays, type RunState, type StreakState } from './moods.ts';

it.each<[Partial<StreakState>, string, number]>([
  [{ current: 7, activeToday: true }, 'proud', 7],
  [{ current: 6, activeToday: true }, 'happy', 6],
  [{ current: 3, atRisk: true, hour: 17 }, 'waiting', 3],
  [{ current: 3, atRisk: true, hour: 18 }, 'worried', 3],
  [{ lost: { length: 5, day: '2025-03-09' } }, 'sad', 5],
  [{ lastActive: '2025-03-07' }, 'sleepy', 0],
  [{ lastActive: '2025-03-08' }, 'calm', 0],
])('the streak %j is %s', (change, expected, days) => {
  const state = { current: 0, activeToday: false, atRisk: false, hour: 12, today: '2025-03-10', ...change };
  const mood = mascotMood(state);
  expect([mood, moodDays(mood, state)]).toEqual([expected, days]);
});

it.each<[RunState, string]>([
  [{ phase: 'done', ok: false }, 'worried'],
  [{ phase: 'done', made: 2 }, 'party'],
  [{ phase: 'error', outcome: 'done' }, 'sad'],
  [{ phase: 'acting', outcome: 'asked' }, 'asking'],
  [{ phase: 'idle' }, 'calm'],
])('the run %j is %s', (run, mood) => {
  expect(agentMood(run)).toBe(mood);
});

it('takes looks from levels and descriptions', () => {
  expect([Number.NaN, 4, 5, 99].map((level) => mascotTier(level).tier)).toEqual([0, 0, 1, 4]);
  expect([nextMascotTier(4)?.name, nextMascotTier(35)]).toEqual(['Listener', null]);
  expect(agentLook('A calm captain who loves music')).toEqual({ body: MASCOT_COLOURS.body, wear: 4 });
  expect(agentLook('warm winter music').wear).toBe(3);
});

it('draws by level and character, and keeps a title from becoming markup', () => {
  expect(mascotSvg('calm', 4)).toContain('m-bars');
  expect(mascotSvg('calm', 35)).not.toContain('m-bars');
  expect(mascotSvg('calm', 1, { look: agentLook('x') })).toContain('m-antenna');
  expect(mascotSvg('calm', 1, { title: '"><b>&' })).toContain('aria-label="b"><title>b</title>');
});
