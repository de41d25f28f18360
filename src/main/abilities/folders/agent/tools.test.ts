import fs from 'node:fs';
import { dirname } from 'node:path';
import { afterEach, beforeEach, expect, it, onTestFinished } from 'vitest';
import { putFile } from '../../../../../test/support/agent/files.ts';
import { toolContext } from '../../../../../test/support/agent/tools.ts';
import { focusIn } from '../../../../../test/support/dictation/focus-context.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { isObservation } from '../../../agent/reasoning/goal/coverage.ts';
import { offLimits, placeOutside } from '../../../agent/safety/places.ts';
import { registerTools } from '../../../agent/tools/registry.ts';
import type { ToolContext } from '../../../agent/tools/tool.ts';
import { dictationHints } from '../../../dictation/dictionary/hints.ts';
import { dictationState } from '../../../dictation/session/state.ts';
import { knowledgeTerms as knowledgeTermsSlot } from '../../../dictation/slots.ts';
import { stopDocuments } from '../../documents/register.ts';
import { knowledgeBlocks, knowledgeTerms } from '../knowledge-block.ts';
import { createFolder, listFolders } from '../store/folders.ts';
import { addText } from '../store/items.ts';
import { knowledgeToolSpecs } from '../tools.ts';

useFakeHost();
beforeEach(() => onTestFinished(registerTools(knowledgeToolSpecs)));
afterEach(stopDocuments);

function call(name: string, args: UnknownRecord = {}, context: Partial<ToolContext> = {}) {
  const tool = knowledgeToolSpecs.find((spec) => spec.name === `folders.${name}`)!;
  return tool.run(args, toolContext(context));
}

const CONTRACT =
  'Either party may end this agreement with a notice period of 45 days. The fee is 12,400 dollars.';

async function makeFolders(): Promise<void> {
  await createFolder({ name: 'Acme Ltd', kind: 'client' });
  await createFolder({ name: 'Acme Holdings' });
  await addText('Acme Ltd', { title: 'Contract', text: CONTRACT, sub: 'Contracts/2024' });
}

it('searches, reads, checks and saves with citations', async () => {
  expect((await call('search', { query: 'fee' })).text).toContain('the folders has no readable files yet');
  await makeFolders();
  const inAcme = { folder: 'acme ltd' };
  const found = await call('search', { ...inAcme, sub: 'contracts', query: 'notice period of Acme' });
  expect(found.text).toMatch(
    /^1 snippet from the Acme Ltd folder[^]+\n\[Acme Ltd, S1 p1\] Contract, whole file:\nEither party/,
  );
  expect((await call('search', { query: 'zeppelin penalties' })).text).toMatch(/^NOT IN THE DOCUMENTS/);
  expect((await call('search', { ...inAcme, query: 'When can we cancel the contract?' })).text).toMatch(
    /^1 snippet [^]+ 45 days[^]+ do not mention "cancel"/,
  );
  // Other documents speak of clients too.
  const unanswered = 'What is the penalty if the client cancels early?';
  await addText('Acme Ltd', { title: 'Hosting', text: "The client's hosting plan is renewed each May." });
  expect((await call('search', { ...inAcme, query: unanswered })).text).toMatch(
    /^NOT IN THE DOCUMENTS[^]+for context only:\n\n.+Hosting[^]+hosting plan/,
  );
  expect((await call('read', { ...inAcme, file: '[S1 p7]', part: 99 })).text).toBe(
    `[Acme Ltd, S1 p1] Contract, whole file (part 1 of 1):\n\n${CONTRACT}`,
  );
  const index = await call('index', { ...inAcme, sub: String.raw`Contracts\2024\..` });
  expect(index.text).toContain('[Contract](Contract.md)');

  const sound = 'They need "a notice period of 45 days" [S1 p1] and pay 12,400 [S1 p1].';
  expect(await call('check', { ...inAcme, draft: sound })).toMatchObject({
    ok: true,
    text: expect.stringContaining('No figure in the draft is missing'),
  });
  const invented = 'They need "a notice period of 90 days" [S1 p1] and pay 13,000.';
  const { ok, text } = await call('check', { ...inAcme, draft: invented });
  expect(ok).toBe(false);
  expect(text).toMatch(/NOT IN ANY SOURCE: "a notice period of 90 days"[^]+FIGURES NOT IN ANY FILE: 13,000/);

  const saved = await call('save', { ...inAcme, title: 'Draft', text: sound });
  expect(fs.readFileSync(saved.file!.path, 'utf8')).toContain(sound);
  const changed = await call('save', { ...inAcme, title: 'Draft', text: invented, replace: 's3' });
  expect(changed.file!.path).toBe(saved.file!.path);
  expect((await call('save', { ...inAcme, title: 'x', text: 'x', replace: 'S1' })).text).toMatch(
    /^FAILED: S1 is not something Dorvane wrote/,
  );
});

it('says which folder it needs, and makes one only when asked to', async () => {
  expect((await call('index')).text).toMatch(/^There are no folders yet\./);
  const file = putFile('ticket.txt', 'Checkout fails');
  expect((await call('add', { folder: 'Bolt', file })).text).toMatch(/call again with "create": true\.$/);
  expect((await call('add', { folder: 'Bolt', file, create: true, kind: 'project' })).text).toBe(
    'Added to Bolt as S1 "ticket" — text, 1 part. Search it with folders.search.',
  );
  expect((await call('add', { file })).text).toBe('S1 ticket is already in Bolt; nothing was added.');
  expect((await call('add', { folder: 'Thunderbolts', file })).text).toMatch(/^There is no folder called/);
  await makeFolders();
  expect((await call('read', { folder: 'Acme', file: 'S1' })).text).toMatch(
    /^There is no folder called "Acme"\./,
  );
  expect((await call('read', { file: 'S1' })).text).toMatch(/^Say which folder: "/);
});

it('never takes in a file with secrets', async () => {
  const file = putFile('credentials.json', '{"password":"hunter2"}');
  expect(await call('add', { folder: 'New', create: true, file })).toMatchObject({ ok: false });
  expect(offLimits('folders.add', { file })).toContain('credentials.json');
  expect(await listFolders()).toEqual([]);
});

it('keeps a named agent to its folders, also in a call that names none', async () => {
  await makeFolders();
  await addText('Acme Holdings', { title: 'Secret', text: 'The merger is planned for May.' });
  const [own] = (await listFolders()).filter(({ name }) => name === 'Acme Ltd');
  const scopes = { folders: ['Acme Ltd'], apps: [], files: false, browser: false };
  const limits = { bounds: { scopes: { scopes, folderPaths: [own!.path] } } };
  expect((await call('list', {}, limits)).text).not.toContain('Holdings');
  expect((await call('search', { query: 'merger planned' }, limits)).text).not.toContain('May');
  for (const name of ['index', 'search', 'read', 'check', 'add', 'save']) {
    const args = {
      folder: 'Acme Holdings',
      query: 'x',
      file: name === 'add' ? undefined : 'S1',
      draft: 'x',
      title: 'x',
      text: 'x',
    };
    expect((await call(name, args, limits)).text, name).toMatch(/^There is no folder called "Acme Holdings"/);
  }
  expect((await call('read', { file: 'S1' }, limits)).text).toContain('45 days');
  expect((await call('add', { folder: 'Other', create: true, text: 'x' }, limits)).ok).toBe(false);
  expect(placeOutside([own!.path], 'folders.read', { file: 'S1' })).toBeUndefined();
  expect(placeOutside([own!.path], 'folders.add', { file: dirname(own!.path) })).toBeDefined();
});

it('only reads with five of its tools, and never needs the machine', () => {
  const reads = knowledgeToolSpecs.filter(
    ({ actionClass, name }) => actionClass === 'read' && isObservation(name),
  );
  expect(reads.map(({ name }) => name).join()).toBe(
    'folders.list,folders.index,folders.search,folders.read,folders.check',
  );
  expect(new Set(knowledgeToolSpecs.map(({ lane }) => lane))).toEqual(new Set(['quiet']));
});

it('tells the recogniser and the run of the folders only where it helps', async () => {
  expect(knowledgeBlocks('what does the contract say')).toEqual([]);
  for (const name of ['Acme', 'Qi', 'x'.repeat(41), 'Bolt']) await createFolder({ name });
  expect([...knowledgeTerms([' BOLT '])]).toEqual(['Acme']);
  const isOffered = (request: string) => knowledgeBlocks(request).length > 0;
  expect(['email acme about lunch', 'What does the SOW say?', 'لخص العقد'].every(isOffered)).toBe(true);
  expect(['play some music', 'a profile of Qi'].some(isOffered)).toBe(false);

  onTestFinished(knowledgeTermsSlot.override(knowledgeTerms));
  onTestFinished(() => void (dictationState.lastFocusContext = null));
  const promptIn = (title: string) => {
    dictationState.lastFocusContext = focusIn('winword', { title });
    return dictationHints().asrPrompt;
  };
  expect([promptIn('Acme: renewal - Word'), promptIn('Untitled - Word')]).toEqual(['Acme.', undefined]);
});
