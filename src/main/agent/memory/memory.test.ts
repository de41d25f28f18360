// The memory in real runs: what the model is told of the user, what a run saves and learns, and what nothing changes.
import fs from 'node:fs';
import path from 'node:path';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { done, isLearnCall, step, toldToModel } from '../../../../test/support/agent/replies.ts';
import { PATIENCE, runsEnded, runTyped, useAgent } from '../../../../test/support/agent/use-agent.ts';
import { testTool, toolContext, withTools } from '../../../../test/support/agent/tools.ts';
import { localDayKey } from '../../../shared/basics/time.ts';
import { asList, asRecord, asString, parseJson } from '../../../shared/basics/records.ts';
import { refuse } from '../../core/files/guard.ts';
import { setIncognito } from '../../core/store/incognito.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { cancelRun } from '../runs/desk/confirmations.ts';
import { dismissAgent } from '../runs/desk/desk.ts';
import { messageRun } from '../runs/desk/messages.ts';
import { resumeRun } from '../runs/routing/resume.ts';
import { checkpointStore } from '../runs/start/agent-task.ts';
import { searchMemory, sharedBlock } from './service/recall.ts';
import { addFact, proposeLearnedFact } from './items/store.ts';
import { registerMemory, startMemory } from './register.ts';
import { editMemory } from './sections/edit.ts';
import { restoreMemoryBackup } from './sections/backups.ts';
import { memoryTools } from './tools.ts';

const api = useAgent();
const page = () => api().host.openPage();
const say = (...replies: Parameters<ReturnType<typeof api>['provider']['chat']['next']>) =>
  api().provider.chat.next(...replies);

beforeEach(() => {
  startMemory();
  onTestFinished(registerMemory());
});

async function useTool(name: string, args: object, runId?: string): Promise<string> {
  const tool = memoryTools.find((candidate) => candidate.name === `memory.${name}`);
  return (await tool!.run({ ...args }, toolContext({ runId }))).text;
}

/** Everything in the memory folder and memory.json, byte for byte. */
function stored(): [name: string, content: string][] {
  const folder = dataPath('memory');
  const files = fs
    .readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((file) => file.isFile());
  const paths = [...files.map((file) => path.join(file.parentPath, file.name)), dataPath('memory.json')];
  return paths.toSorted().map((file) => [path.relative(folder, file), fs.readFileSync(file, 'latin1')]);
}

test('a run is told what fits its task and how the user is, and of one business nothing of the other', async () => {
  await useTool('save', { text: 'Wants to be called Noura', about: 'Noura', category: 'preferences' });
  await useTool('save', { text: 'Blue Finch prints posters', about: 'Blue Finch', category: 'Business' });
  await useTool('save', { text: 'Redwood rents out canoes', about: 'Redwood', category: 'business' });
  await useTool('save', { text: 'سارة تدير متجر القاهرة', about: 'سارة', category: 'people' });
  onTestFinished(sharedBlock.fill(() => 'The team meets on Mondays.'));

  say(done());
  const { id } = await runTyped('Write up what Blue Finch prints');
  const told = toldToModel(api().provider);
  const today = localDayKey(new Date());
  expect(told).toContain(
    `## Blue Finch (business, noted ${today})\n- Blue Finch prints posters\n\n` +
      `## Noura (preferences, noted ${today})\n- Wants to be called Noura\n\nTheir memory also has sections on: سارة.`,
  );
  expect(told).toContain('\n\nThe team meets on Mondays.\n\nThis task is about Blue Finch. Memory');
  expect(told).not.toContain('Redwood');
  expect(await useTool('context', { action: 'current' }, id)).toBe('This task is in: Blue Finch.');
  expect(await useTool('context', { action: 'current' }, 'none')).toContain('No single life');

  say(done());
  await runTyped('ابعت رسالة لسارة');
  expect(toldToModel(api().provider)).toContain('- سارة تدير متجر القاهرة');
});

test('what a run saves is filed under the business that it was about', async () => {
  await useTool('save', { text: 'Blue Finch prints posters', about: 'Blue Finch', category: 'business' });
  say(step('memory.save', { text: 'Paper comes from Leeds', about: 'Paper', category: 'tools' }), done());
  await runTyped('Ask where Blue Finch buys its paper');
  expect(toldToModel(api().provider)).toContain('remembered in tools › Paper: Paper comes from Leeds');
  expect(await page().agent.memory.list()).toMatchObject([{ life: 'bluefinch' }, { life: 'bluefinch' }]);
  expect(await useTool('search', { query: 'paper' })).toMatch(
    /^## Paper \(tools, noted .+\)\n- Paper comes from Leeds$/,
  );
  expect(await useTool('search', { query: 'nobody' })).toBe('nothing remembered about that');
  expect(await useTool('save', { text: 'Paper comes from Leeds' })).toMatch(/^updated in tools › Paper/);
});

test('a fact learned from a run can be forgotten for good, and brought back', async () => {
  const learn = { json: { add: ['Nora prefers to be called after noon'] } };
  api().provider.chat.when(isLearnCall, learn);
  const facts = () => page().agent.memory.list();
  say(done('Called.', { learn: true }));
  await runTyped('Call my sister Nora about the shelf and write down when she likes to talk');
  const [fact] = await vi.waitUntil(async () => (await facts()).length > 0 && facts(), PATIENCE);
  expect(fact).toMatchObject({ text: 'Nora prefers to be called after noon', source: 'learned' });

  await expect(page().agent.memory.forget(fact!.id)).resolves.toEqual([]);
  const calls = () => api().provider.chat.calls.filter(isLearnCall).length;
  const before = calls();
  say(done('Called.', { learn: true }));
  await runTyped('Call my sister Nora about the shelf again and write down when she likes to talk');
  await vi.waitUntil(() => calls() > before, PATIENCE);
  expect(await page().agent.memory.restore(fact!.id)).toEqual([fact]);
  expect(await page().agent.memory.restore(fact!.id)).toEqual([fact]);
});

test('a run that is resumed is told nothing that was forgotten meanwhile', async () => {
  withTools(testTool('shelf.look'));
  await useTool('save', { text: 'Nora reads nora@old.test', about: 'Nora', category: 'people' });
  await useTool('save', { text: 'Nora likes tea', about: 'Nora', category: 'people' });
  say(step('shelf.look'), { chunks: ['{"steps":['], ending: 'stall' });
  const first = runTyped('email Nora about the shelf');
  const [saved] = await vi.waitUntil(() => {
    const checkpoints = checkpointStore().list();
    return checkpoints.length > 0 && checkpoints;
  }, PATIENCE);
  const told = () => toldToModel(api().provider);
  expect(told()).toMatch(/Known from: "Nora reads nora@old\.test"[^]*- Nora reads nora@old\.test/);
  cancelRun();
  await first;
  dismissAgent();
  checkpointStore().save(saved!);

  const { memory } = page().agent;
  const facts = await memory.list();
  await memory.forget(facts.find(({ text }) => text.includes('old.test'))!.id);
  say(done());
  resumeRun({ id: saved!.id });
  await runsEnded();
  expect(told()).toMatch(/- Nora likes tea[^]*has just been resumed/);
  expect(told()).not.toContain('old.test');
});

test('whoever changes a fact, every reader hears of it, and of what was noticed only once it is kept', async () => {
  const { memory, agent } = page();
  async function known(): Promise<string[]> {
    const readers = {
      settings: (await agent.memory.list()).map(({ text }) => text),
      items: (await memory.list()).flatMap(({ status, text }) => (status === 'confirmed' ? text : [])),
      export: asList(asRecord(parseJson(await memory.export('json'))).items).map((item) =>
        asString(asRecord(item).text),
      ),
      prompt: searchMemory('flight Berlin Leeds')
        .split('\n')
        .flatMap((line) => (line.startsWith('- ') ? line.slice(2) : [])),
      file: asList(asRecord(parseJson(fs.readFileSync(dataPath('memory.json'), 'utf8'))).items).map((item) =>
        asString(asRecord(item).text),
      ),
    };
    const [first = [], ...others] = Object.values(readers).map((texts) => texts.toSorted());
    for (const other of others) expect(other).toEqual(first);
    return first;
  }
  const flight = 'My flight to Berlin leaves on';
  addFact(`${flight} Thursday`);
  expect(await known()).toEqual([`${flight} Thursday`]);
  addFact(`${flight} Friday`);
  expect(await known()).toEqual([`${flight} Friday`]);
  editMemory(dataPath('memory'), [{ op: 'edit', fact: flight, text: `${flight} Monday morning` }]);
  expect(await known()).toEqual([`${flight} Monday morning`]);
  const [shown] = await agent.memory.list();
  const long = `${flight} Sunday, ${'and I have to be at the airport early '.repeat(6)}with Omar`;
  const [corrected] = await agent.memory.correct(shown!.id, long);
  expect(await known()).toEqual([long]);
  const file = dataPath('memory', `${corrected!.tags[0]}.md`);
  fs.writeFileSync(file, fs.readFileSync(file, 'utf8').replace(long, `${flight} Tuesday`));
  expect((await known())[0]).toBe(`${flight} Tuesday`);
  await agent.memory.forget((await agent.memory.list())[0]!.id);
  expect(await known()).toEqual([]);

  const ask = { kind: 'job', ref: 'ask:1' } as const;
  proposeLearnedFact('I work in Leeds', ask);
  proposeLearnedFact('I sing in a choir', ask);
  const [work, choir] = await memory.pending();
  expect(await agent.memory.list()).toEqual([]);
  expect(await memory.decide(choir!.id, false)).toEqual([work]);
  expect(await memory.decide(work!.id, true)).toEqual([]);
  proposeLearnedFact('I sing in a choir', ask);
  expect(await memory.pending()).toEqual([]);
  expect((await agent.memory.list()).map(({ text }) => text)).toEqual(['I work in Leeds']);
});

test('a model is asked what a run has taught when the person told something new, or reached somebody new', async () => {
  const learnt = () =>
    api()
      .provider.chat.calls.filter(isLearnCall)
      .map(({ user }) => user);
  const app = { id: 'gmail', name: 'Gmail' };
  withTools(
    testTool('post.reply', {
      sends: { app, actions: ['reply'], textKey: 'body', toKeys: ['to'] },
      run: async () => ({ ok: true, text: 'Replied to sara@family.test: "Photos"' }),
    }),
    testTool('list.sort', {
      run: async (_args, { runId = '' }) => ({
        ok: messageRun(runId, 'always oldest first'),
        text: 'sorted',
      }),
    }),
  );
  api().provider.chat.when(isLearnCall, { json: { add: ['Sara is reached at sara@family.test'] } });
  const reply = step('post.reply', { action: 'reply', body: 'Thanks' });

  say(done('Gas.'), reply, done('Answered.'));
  await runTyped('Which of the bills in my Documents is the highest?');
  await runTyped('see to the photos');
  await vi.waitUntil(async () => (await page().agent.memory.list()).length > 0, PATIENCE);
  expect(learnt()).toEqual([expect.stringContaining('write to:\n- sara@family.test')]);

  say(reply, done('Answered.'), step('list.sort'), done('Sorted.', { learn: true }));
  await runTyped('see to the photos');
  await runTyped('sort the list');
  await vi.waitUntil(() => learnt().length > 1, PATIENCE);
  expect(learnt().slice(1)).toEqual([expect.stringContaining('said besides:\n- always oldest first')]);
});

test('a password changes nothing, by whatever way it comes', async () => {
  const secret = 'The password is hunter2';
  await page().agent.memory.add('Nora runs the shop');
  const item = addFact('Omar paints').added!;
  const items = await page().memory.list();
  const before = stored();
  expect(await useTool('save', { text: secret })).toBe(
    'FAILED: not remembered — it looks like a password, and those are never written down',
  );
  await expect(page().agent.memory.add(secret)).rejects.toThrow('never written down');
  expect(await page().memory.update(item.id, { text: secret })).toEqual(items);
  api().provider.chat.when(isLearnCall, {
    json: { add: [secret], update: [{ old: 'Nora runs the shop', new: secret }] },
  });
  say(done('It is there.', { learn: true }));
  await runTyped('Ask my sister Nora for the password of the shop and say it back to me');
  await vi.waitUntil(() => api().provider.chat.calls.some(isLearnCall), PATIENCE);
  await new Promise(setImmediate);
  expect(stored()).toEqual(before);
});

test('in incognito nothing changes the memory, and the tools say so', async () => {
  const [fact] = await page().agent.memory.add('Omar paints');
  await page().agent.memory.forget(fact!.id);
  await page().agent.memory.add('Nora runs the shop');
  editMemory(dataPath('memory'), [{ op: 'edit', fact: 'Nora', text: 'Nora sold the shop' }]);
  const before = stored();
  const listed = await page().agent.memory.list();
  setIncognito(true);
  onTestFinished(() => void setIncognito(false));

  const { add, forget, move, restore } = page().agent.memory;
  for (const answer of [
    add('Omar left'),
    forget(listed[0]!.id),
    move(listed[0]!.section, 'personal'),
    restore(fact!.id),
    page().memory.deleteAll(),
  ])
    await expect(answer).rejects.toThrow('Memory is read-only in Incognito.');
  expect(await page().agent.memory.list()).toEqual(listed);
  const refusal = 'Incognito is on, so nothing is remembered.';
  expect(await useTool('save', { text: 'Omar left' })).toBe(`FAILED: not remembered — ${refusal}`);
  expect(await useTool('context', { action: 'use', name: 'personal' })).toBe(`FAILED: ${refusal}`);
  const dir = dataPath('memory');
  expect(() => editMemory(dir, [{ op: 'remove', fact: 'Nora' }])).toThrow(refusal);
  expect(() => restoreMemoryBackup(dir)).toThrow(refusal);
  say(done());
  await runTyped('Call my sister Nora about the shelf and write down when she likes to talk');
  expect(toldToModel(api().provider)).toContain('Nora sold the shop');
  expect(api().provider.chat.calls.filter(isLearnCall)).toEqual([]);
  expect(stored()).toEqual(before);
});

test('the user says which life a task is in', async () => {
  const context = (args: object) => useTool('context', args);
  expect(
    await context({ action: 'ADD', name: 'Oakline', aliases: [' OL ', 7, ''], domains: ['OAK.io'] }),
  ).toBe("Added Oakline as one of the user's businesses.");
  await context({ action: 'add', name: 'oakline' });
  const ventures: unknown = JSON.parse(fs.readFileSync(dataPath('memory/ventures.json'), 'utf8'));
  expect(ventures).toEqual({ ventures: [{ name: 'Oakline', aliases: ['OL', '7'], domains: ['oak.io'] }] });

  const [fact] = await page().agent.memory.add('Orders paint on Mondays');
  expect(await context({ action: 'move', section: fact!.section, name: 'OL' })).toBe(
    `Moved ${fact!.section} to OL.`,
  );
  expect(await context({ action: 'list' })).toBe(
    `Personal (personal): nothing yet\nOakline (oakline): ${fact!.tags[1]} [${fact!.section}]\nShared (shared): nothing yet`,
  );
  await context({ action: 'use', name: 'my life', minutes: 10 });
  say(done());
  const { id } = await runTyped('Write to Oakline');
  expect(await useTool('context', { action: 'current' }, id)).toBe('This task is in: Personal.');
  const problems = [{ action: 'use' }, { action: 'use', name: 'Elm' }, { action: 'move' }, { action: 'x' }];
  for (const args of problems) expect(await context(args)).toMatch(/^FAILED: /);
});

test('the file tools refuse the memory folder, but not what was imported', () => {
  const file = dataPath('memory/people.md');
  expect(refuse(file)).toBe(
    `${file} is Dorvane's own memory. Use memory.search to look something up and memory.save to remember it; the files are not read or written directly.`,
  );
  expect(refuse(dataPath('memory/imports/2026-01-01-claude.md'))).toBeNull();
});
