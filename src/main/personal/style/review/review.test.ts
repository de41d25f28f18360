// Imports that end in review, from what a page passes to what waits for the user.
import fs from 'node:fs';
import path from 'node:path';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { registerMemory } from '../../../agent/memory/register.ts';
import { setIncognito } from '../../../core/store/incognito.ts';
import { registerStyle } from '../register.ts';

const host = useFakeHost();
const memory = () => host().openPage().memory;

beforeEach(() => {
  onTestFinished(registerMemory());
  onTestFinished(registerStyle());
});

const node = (type: string, content: object) => ({
  message: { content: { content_type: type, ...content } },
});
const CHATGPT = [
  {
    mapping: {
      one: node('text', { parts: ['My secret plan for the whole year'] }),
      two: node('user_editable_context', { user_profile: 'Prefers short answers in the morning' }),
      three: node('model_set_context', { parts: ['Runs a bakery in Alexandria'] }),
    },
  },
];
const ARCHIVE = [{ mapping: { one: node('text', { parts: ['My secret plan for the whole year'] }) } }];
const json = JSON.stringify;

test.each<[name: string, content: string | Buffer, message: string, items?: string[]]>([
  [
    'conversations.json',
    json(CHATGPT),
    '2 things to look through.',
    ['Prefers short answers in the morning', 'Runs a bakery in Alexandria'],
  ],
  ['conversations.json', json(ARCHIVE), 'conversations.json is a ChatGPT conversation archive'],
  ['claude.json', json([{ chat_messages: [{ text: 'hi there' }] }]), 'is a Claude conversation archive'],
  ['list.json', json(['Likes green tea a lot']), '1 thing to look through.', ['Likes green tea a lot']],
  [
    'own.json',
    json({ exported_at: 'x', items: [{ text: 'Likes tea', id: 'abc' }] }),
    '1 thing',
    ['Likes tea'],
  ],
  ['memory.json', json({ other: 1, memories: [{ memory: 'Likes tea' }] }), '1 thing', ['Likes tea']],
  ['number.json', '7', 'Dorvane could not find any memory in number.json.'],
  ['cut.json', json(CHATGPT).slice(0, -30), 'Dorvane could not find any memory in cut.json.'],
  ['bytes.txt', Buffer.from([0, 1, 2, 255, 254]), 'Dorvane could not find any memory in bytes.txt.'],
  ['export.zip', Buffer.from('PK\u0003\u0004x'), 'export.zip is still zipped.'],
  ['page.html', ' <!DOCTYPE html><p>hello', 'looks like a saved web page'],
  ['empty.md', ' \n', 'empty.md is empty.'],
  [
    'notes.md',
    '- Likes tea\n- My password is swordfish\n- The password is tuna\n- Card number 4111 1111 1111 1111',
    '1 thing to look through. 3 lines left out because Dorvane never stores passwords, keys or payment details: 2 × a password, a card number.',
    ['Likes tea'],
  ],
  ['id_rsa', 'x', 'Dorvane will not read id_rsa — that is a credential store'],
  ['server.env', 'KEY=1', 'Dorvane will not read server.env'],
  ['secrets.kdbx', 'x', 'Dorvane will not read secrets.kdbx'],
])('%s ends in review or with its sentence: %#', async (name, content, message, items = []) => {
  const file = path.join(host().app.paths.temp, name);
  fs.mkdirSync(path.dirname(file), { recursive: true });
  fs.writeFileSync(file, content);
  const run = await memory().importFile(null, file);
  const progress = await memory().importState();
  expect(progress?.message).toContain(message);
  expect(progress?.stage).toBe(items.length > 0 ? 'review' : 'failed');
  expect((await memory().pending(run?.id)).map(({ text }) => text)).toEqual(items);
  expect(JSON.stringify(progress)).not.toMatch(/swordfish|tuna|4111 1111/);
});

test('a paste is reviewed once, and nothing is kept in incognito', async () => {
  expect((await memory().importPaste('claude', ' ')).errors).toEqual({
    claude: 'There was nothing in that paste.',
  });
  const run = await memory().importPaste('claude', 'Likes green tea a lot');
  const [item] = await memory().pending(run.id);
  expect(item?.source).toBe('import_claude');
  await memory().resolveReview(run.id, [item!.id]);
  await memory().importPaste(null, 'Likes green tea a lot');
  expect((await memory().importState())?.message).toBe(
    'Nothing new here. 1 thing was already in your memory.',
  );

  setIncognito(true);
  expect((await memory().importPaste(null, 'Lives by the sea')).status).toBe('failed');
  setIncognito(false);
  expect(await memory().pending()).toEqual([]);
  await expect(memory().importStart('gemini' as never)).rejects.toThrow("needs 'chatgpt' or 'claude'");
  expect((await memory().importStart('chatgpt')).errors.chatgpt).toContain('Chrome is not connected');
});
