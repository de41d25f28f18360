import { beforeEach, expect, it } from 'vitest';
import { done, step, toldToModel } from '../../../../test/support/agent/replies.ts';
import { withTools } from '../../../../test/support/agent/tools.ts';
import { runTyped, useAgent } from '../../../../test/support/agent/use-agent.ts';
import { lineAt, participant, taskOf, wrapOf } from '../../../../test/support/meetings/wraps.ts';
import { saveWrap } from '../meetings/store/meetings.ts';
import { addNoteReturning } from '../notes/store/notes.ts';
import { findTool } from './find-tool.ts';

const api = useAgent();

beforeEach(() => withTools(findTool));

/** What the model is told. */
async function find(query?: string): Promise<string> {
  api().provider.chat.next(step('notes.find', { query }), done('12 minutes.'));
  await runTyped('How long do the chickpeas need? I have a note about it somewhere');
  return toldToModel(api().provider);
}

it('finds what the user has written down', async () => {
  addNoteReturning('Chickpeas, soaked overnight: 12 minutes in the pressure cooker', 'page', 1);
  addNoteReturning('The plumber comes on Friday', 'page', 2);
  expect(await find('chickpeas')).toMatch(/12 minutes in the pressure cooker(?![^]*plumber)/);
  expect(await find('lentils, cooker')).toMatch(
    /Nothing says all of "lentils, cooker". The nearest:[^]+Chickpeas/,
  );
  expect(await find('dentist')).toContain('No note or meeting says anything of "dentist"');
  expect(await find()).toMatch(/plumber[^]*Chickpeas/);
});

it('finds a recorded meeting by its day, its people or its words, with who took on what', async () => {
  const kitchen = wrapOf({
    meetingId: 'mtg_kitchen',
    title: 'New kitchen',
    startedAt: '2027-01-01T10:00:00',
    participants: [participant('You', { personId: 'self' }), participant('Hani Fouad')],
    segments: [
      lineAt(0, 900, 'Shall we begin?'),
      lineAt(60_000, 61_000, 'The worktop will be of oak.', { speaker: 'Hani Fouad' }),
    ],
    tasks: [
      taskOf({ title: 'Send the drawings', ownerName: 'Hani Fouad', due: '2027-01-08' }),
      taskOf({ id: 'task_2', title: 'Choose the tiles', ownerName: 'You', mine: true }),
      taskOf({ id: 'task_3', title: 'Call the mayor', status: 'dismissed' }),
    ],
  });
  saveWrap(kitchen);
  saveWrap(wrapOf({ meetingId: 'mtg_other', title: 'Choir', startedAt: '2026-12-30T10:00:00' }));
  for (const query of ['Friday meeting', 'Hani', 'oak worktop', 'tiles']) {
    const told = await find(query);
    expect(told).toContain('- Send the drawings — Hani Fouad, due 2027-01-08\n');
    expect(told).toContain('- Choose the tiles — You (You)\n');
    expect(told).toContain('Hani Fouad: The worktop will be of oak.');
    expect(told).not.toMatch(/mayor|@\d/);
  }
  expect(await find('اجتماع المطبخ')).toMatch(/The latest meetings:\n2027-01-01: .*New kitchen.*\n.*Choir/);
});
