import { expect, it } from 'vitest';
import { emptyAgentView, type AgentRun } from '../agent/run.ts';
import { joined } from '../language/said.ts';
import { overlayForDesk } from './from-desk.ts';
import { edgePath, signalDashArray, trailPath } from './paths.ts';
import { labelSide, overlayVisuals } from './state.ts';

const pen = { x: 1, y: 2 };

it.each<[Partial<AgentRun>[], unknown]>([
  [[{ phase: 'verifying', status: 'Checking' }], { phase: 'hidden', label: '', pen: null }],
  [[{ phase: 'done', status: '' }], { phase: 'done', label: '', pen: null }],
  [[{ phase: 'confirm', status: 'Waiting for you' }], { phase: 'needsYou', label: 'Waiting for you', pen }],
  [
    [{ phase: 'thinking' }, { phase: 'ask', question: 'Which of the two files do you mean?' }],
    { phase: 'needsYou', label: joined(['Which of the two files do you mean?']), pen },
  ],
  [[{ phase: 'waiting', status: 'first' }, { phase: 'acting' }], { phase: 'waiting', label: 'first', pen }],
])('follows the most urgent of %j', (runs, state) => {
  expect(overlayForDesk({ runs: runs.map((run) => ({ ...emptyAgentView(), ...run })) }, { pen })).toEqual(
    state,
  );
});

it('keeps still for those who want less motion, and keeps its label on the screen', () => {
  expect(overlayVisuals('working', true)).toEqual(overlayVisuals('needsYou'));
  expect([labelSide(1730, 1920), labelSide(1730.5, 1920)]).toEqual(['right', 'left']);
});

it('draws a closed line just inside the window, however small', () => {
  const path = edgePath(400, 300);
  expect(path).toMatch(/^M29\.0 3\.0 L37\.0 2\.5 .* Z$/);
  const numbers = path.match(/[\d.]+/g)!.map(Number);
  expect([Math.min(...numbers), Math.max(...numbers)]).toEqual([1.7, 398.3]);
  expect(new Set(edgePath(4, 4).match(/[\d.]+/g))).toEqual(new Set(['3.0']));
  expect([signalDashArray(0.13), signalDashArray(0), trailPath([pen])]).toEqual(['130 870', '1 999', '']);
});
