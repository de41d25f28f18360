import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { testTool, withTools } from '../../../../../test/support/agent/tools.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { contentLost, googleDocsService, readDocText, restoreDocText, type DocsRequest } from './doc-text.ts';
import { checkEdit, copyFirst, newEditGuard, noteSnapshot, observeStep } from './edit-guard.ts';

const ID = 'a'.repeat(24);
const DOC = `https://docs.google.com/document/d/${ID}/edit`;

type Ran = [tool: string, args: UnknownRecord, result?: string];

function guardAfter(...steps: Ran[]) {
  const guard = newEditGuard();
  for (const [tool, args, result = ''] of steps) observeStep(guard, tool, args, true, result);
  return guard;
}

beforeEach(() => {
  withTools(
    ...['text.type', 'page.type', 'background.fill'].map((name) => testTool(name, { sends: 'types' })),
    ...['keys.press', 'background.key', 'screen.click', 'cursor.click'].map((name) =>
      testTool(name, { sends: 'presses' }),
    ),
  );
});

const inWord: Ran = ['screen.state', {}, 'window: Report - Word — 12 controls'];
const press = (combo: string): Ran => ['keys.press', { combo }];

test.each<[Ran[], boolean]>([
  [[inWord, press('Ctrl+A')], true],
  [[inWord, press('ctrl+a'), press('ctrl + b'), ['screen.click', { name: 'Font size' }]], true],
  [[inWord, ['screen.click', { name: 'Select All' }]], true],
  [[inWord, press('ctrl+a'), press('ctrl+end')], false],
  [[inWord, press('ctrl+a'), ['cursor.click', { x: 1, y: 1 }]], false],
  [[['app.focus', { name: 'Calculator' }], press('ctrl+a')], false],
])('after %j, typing would replace everything: %s', (steps, refused) => {
  const verdict = checkEdit(guardAfter(...steps), 'text.type', { text: 'x' });
  expect(verdict).toEqual(refused ? expect.objectContaining({ code: 'WOULD_REPLACE_ALL' }) : null);
});

test("the person's Google Doc is copied, or refused once, before its first edit", () => {
  const [copied, unreadable] = [
    guardAfter(['page.navigate', { url: DOC }]),
    guardAfter(['page.state', {}, `url: ${DOC}`]),
  ];
  expect(checkEdit(copied, 'keys.press', { combo: 'ctrl+c' })).toBeNull();
  expect(checkEdit(copied, 'keys.press', { combo: 'ctrl+v' })).toEqual({ snapshot: ID });
  const inBackground = guardAfter(['background.open', { url: DOC }]);
  expect(checkEdit(inBackground, 'background.fill', { text: 'x' })).toEqual({ snapshot: ID });
  expect(checkEdit(inBackground, 'background.key', { key: 'Backspace' })).toEqual({ snapshot: ID });
  noteSnapshot(copied, ID, '');
  expect(copyFirst(unreadable, ID).code).toBe('COPY_FIRST');
  expect([copied, unreadable].map((guard) => checkEdit(guard, 'page.type'))).toEqual([null, null]);
});

test('a document that the run made needs no copy', () => {
  const newDoc: Ran = ['tabs.open', { url: 'https://docs.new' }];
  const visit: Ran = ['page.navigate', { url: DOC }];
  const needsCopy = (...steps: Ran[]) => checkEdit(guardAfter(...steps), 'page.type') !== null;
  expect(needsCopy(newDoc, ['page.state', {}, `url: ${DOC}`])).toBe(false);
  expect(needsCopy(['gdocs.save', {}, `saved as ${DOC}`], visit)).toBe(false);
  expect(needsCopy(['gdocs.save', { action: 'append' }, `saved as ${DOC}`], visit)).toBe(true);
  expect(needsCopy(newDoc, visit)).toBe(true);
});

test('content is lost when under half of twenty or more words remain', () => {
  const words = (count: number) => Array.from({ length: count }, (_, at) => `كلمة${at}`).join(' ');
  expect(contentLost(words(19), '').lost).toBe(false);
  expect(contentLost(words(20), words(10)).lost).toBe(false);
  expect(contentLost(words(20), words(9))).toEqual({ lost: true, before: 20, kept: 9 });
});

test('a document is read and restored through the Google connection, when there is one', async () => {
  expect([await readDocText(ID), await restoreDocText(ID, 'x')]).toEqual([null, false]);

  const paragraph = (content: string) => ({ paragraph: { elements: [{ textRun: { content } }] } });
  const content = [
    paragraph('One\n'),
    { table: { tableRows: [{ tableCells: [{ content: [paragraph('Two\n')] }] }] } },
  ];
  const requests: DocsRequest[] = [];
  onTestFinished(
    googleDocsService.fill(async (request) => ({
      ok: requests.push(request) > 0,
      body: { body: { content } },
    })),
  );
  expect(await readDocText(ID)).toBe('One\nTwo\n');
  expect(await restoreDocText(ID, 'One\n\n\n')).toBe(true);
  expect(requests[1]).toMatchObject({
    path: `/documents/${ID}:batchUpdate`,
    body: { requests: [{ insertText: { text: 'Original text, restored by Dorvane\nOne\n\n' } }] },
  });
});
