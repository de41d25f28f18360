// What a page deletes has left its file at once, and comes back where it stood when the user takes that back.
import { afterAll, beforeAll, expect, it, onTestFinished } from 'vitest';
import { installFakeHost } from '../../../test/support/fake-host/install.ts';
import type { PageBridge } from '../../shared/bridge/contract.ts';
import { DAY_MS } from '../../shared/basics/time.ts';
import { emptyAgentView } from '../../shared/agent/run.ts';
import { recordRun } from '../agent/store/runs.ts';
import { setIncognito } from '../core/store/incognito.ts';
import { REGISTRATIONS } from './features.ts';

let installed: ReturnType<typeof installFakeHost>;
let page: PageBridge;
beforeAll(() => {
  installed = installFakeHost();
  for (const register of REGISTRATIONS) register();
  page = installed.host.openPage();
});
afterAll(() => installed.remove());

interface Deletable {
  add: (name: string) => unknown;
  list: () => Promise<readonly { id: string }[]>;
  remove: (id: string) => Promise<unknown>;
}

const dueAt = Date.now() + DAY_MS;
const schedule = { kind: 'daily', hour: 9, minute: 0 } as const;
const run = (id: string) => ({
  id,
  task: id,
  taskId: null,
  ok: true,
  result: 'Done.',
  ms: 1000,
  steps: [],
  startedAt: new Date().toISOString(),
  usage: emptyAgentView().usage,
});

const KINDS: Record<string, () => Deletable> = {
  note: () => ({
    add: (name) => page.notes.add(name),
    list: () => page.notes.list(),
    remove: (id) => page.notes.remove(id),
  }),
  reminder: () => ({
    add: (text) => page.reminders.add({ text, dueAt, repeat: 'daily' }),
    list: () => page.reminders.list(),
    remove: (id) => page.reminders.remove(id),
  }),
  alarm: () => ({
    add: (label) => page.alarms.add({ label, dueAt: dueAt + label.length * DAY_MS, repeat: 'none' }),
    list: () => page.alarms.list(),
    remove: (id) => page.alarms.cancel(id),
  }),
  snippet: () => ({
    add: (name) => page.snippets.add(name, 'Some text'),
    list: () => page.snippets.list(),
    remove: (id) => page.snippets.delete(id),
  }),
  term: () => ({
    add: (name) => page.lexicon.add(name),
    list: async () => (await page.lexicon.snapshot()).entries,
    remove: (id) => page.lexicon.delete(id),
  }),
  routine: () => ({
    add: (name) => page.agent.tasks.save({ id: name, name, instruction: 'Sum up my mail', schedule }),
    list: () => page.agent.tasks.list(),
    remove: (id) => page.agent.tasks.delete(id),
  }),
  run: () => ({
    add: (name) => recordRun(run(name)),
    list: () => page.sessions.list(),
    remove: (id) => page.sessions.remove(id),
  }),
  'voice command': () => ({
    add: (name) =>
      page.voiceShortcuts.add({ phrases: [name], steps: [{ kind: 'text', text: 'hi' }], enabled: true }),
    list: () => page.voiceShortcuts.list(),
    remove: (id) => page.voiceShortcuts.delete(id),
  }),
};

it.each(Object.keys(KINDS))('deletes at once, and brings back: %s', async (kind) => {
  const { add, list, remove } = KINDS[kind]!();
  for (const name of ['Kestrel one', 'Heron the second']) await add(name);
  const before = await list();
  const [{ id }, ...others] = before as [{ id: string }];

  await remove(id);
  expect(await list()).toEqual(others);
  expect(await page.deletions.canUndo(id)).toBe(true);
  await page.deletions.undo(id);
  expect(await list()).toEqual(before);
  expect(await page.deletions.canUndo(id)).toBe(false);
});

it('deletes a conversation as the one session that the history shows', async () => {
  const before = await page.sessions.list();
  for (const id of ['first', 'second', 'third']) {
    recordRun({ ...run(id), ...(id !== 'first' && { conversation: 'first' }) });
    recordRun(run(`beside the ${id}`));
  }
  const all = await page.sessions.list();
  expect(await page.sessions.remove('third')).toHaveLength(before.length + 3);
  await page.deletions.undo('third');
  expect(await page.sessions.list()).toEqual(all);
});

it.each(['note', 'routine', 'run'])('says that incognito keeps every %s', async (kind) => {
  const { list, remove } = KINDS[kind]!();
  const before = await list();
  setIncognito(true);
  onTestFinished(() => void setIncognito(false));
  await expect(remove(before[0]!.id)).rejects.toThrow('read-only in Incognito');
  expect([await list(), await page.deletions.canUndo(before[0]!.id)]).toEqual([before, false]);
});

it('changes the schedule of no routine in incognito, so that a deleted one cannot run', async () => {
  const draft = {
    phrases: ['water the plants'],
    instruction: 'Water the plants',
    apps: [],
    askFirst: false,
    schedule,
    enabled: true,
  };
  const { routines } = page.voiceShortcuts;
  const [saved] = (await routines.add(draft)).routines;
  setIncognito(true);
  await expect(routines.delete(saved!.id)).rejects.toThrow('read-only in Incognito');
  for (const reply of [
    routines.add({ ...draft, phrases: ['feed the cat'] }),
    routines.edit(saved!.id, draft),
  ])
    expect(await reply).toEqual({ ok: false, error: 'Tasks are read-only in Incognito.', routines: [saved] });
  setIncognito(false);
  await routines.delete(saved!.id);
});

it('takes what was made from a note away with it, and brings it back', async () => {
  const noteOf = async (words: string) => {
    await page.notes.add(words);
    return (await page.notes.list()).find(({ text }) => text === words)!.id;
  };
  const before = await page.reminders.upcoming();
  const coming = async () =>
    (await page.reminders.upcoming()).filter(({ id }) => !before.some((item) => item.id === id));
  const said = 'remind me to call Sam tomorrow at 9 and the day after tomorrow at 9';
  const ids = [
    await noteOf(said),
    await noteOf('wake me up at 7 tomorrow'),
    await noteOf('A dog lives here'),
  ];
  await page.notes.promote(ids[2]!, 'reminder');
  const made = await coming();
  expect(made).toHaveLength(4);

  for (const id of ids) await page.notes.remove(id);
  expect(await coming()).toEqual([]);
  for (const id of ids) await page.deletions.undo(id);
  expect(await coming()).toEqual(made);

  // Written twice, they stand for both notes.
  const again = await noteOf('Remind me to call Sam tomorrow at 9 and the day after tomorrow at 9');
  await page.notes.remove(ids[0]!);
  expect(await coming()).toEqual(made);
  await page.notes.remove(again);
  expect(await coming()).toHaveLength(2);
});

it('shows a spoken routine without its schedule while that is deleted, and plans it no more', async () => {
  const routines = async () => (await page.voiceShortcuts.routines.list()).map((each) => each.schedule);
  const draft = {
    phrases: ['my mail'],
    instruction: 'Sum up my mail',
    apps: [],
    askFirst: true,
    enabled: true,
  };
  await page.voiceShortcuts.routines.add({ ...draft, schedule: { kind: 'daily', time: '09:00' } });
  const { id } = (await page.agent.tasks.list()).at(-1)!;
  await page.agent.tasks.delete(id);
  expect(await routines()).toEqual([null]);
  await page.deletions.undo(id);
  expect(await routines()).toMatchObject([{ time: '09:00' }]);
});
