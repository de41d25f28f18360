// Voice coding on the real dictation road.
import path from 'node:path';
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { fileJson } from '../../../../test/support/data-folder.ts';
import { useDictation } from '../../../../test/support/dictation/use-dictation.ts';
import { NOTEPAD, USUAL_REPLIES } from '../../../../test/support/helper-peer/usual-replies.ts';
import { makeProject } from '../../../../test/support/project-folder.ts';
import { setIncognito } from '../../core/store/incognito.ts';
import { setSettings } from '../../core/store/settings.ts';
import { quilletKeyPressed } from '../session/purpose-keys.ts';
import { nameIndexFor } from './project/name-index.ts';
import { registerQuillet } from './register.ts';
import { codingJobs } from './slots.ts';

const road = useDictation();
let root: string;

beforeEach(async () => {
  setSettings({ correctionMode: 'instant' });
  registerQuillet();
  root = makeProject(['package.json', 'src/app.ts', 'src/lib/userStore.ts', 'src/app.test.ts', 'plan.md']);
  await nameIndexFor(root, 10_000);
});

function focusOn(file: string, fieldName = 'Editor'): void {
  const title = `${path.join(root, file)} - Visual Studio Code`;
  road().peer.always('ctx', {
    ...USUAL_REPLIES.ctx,
    process: 'Code',
    title,
    focus: { name: fieldName, controlType: 'Document' },
  });
}

const delivered = () => [...road().peer.typed(), ...road().pasted];
const chat = () => road().api.provider.chat;

it('types code for the focused file, untouched by the passes for prose', async () => {
  const code = "import { users } from './lib/userStore';\n\nconst i = users.length , new_line = 'comma';";
  focusOn('src/app.ts');
  chat().always(`\`\`\`ts\n${code} // count\n\`\`\``);
  await road().dictate('Count all the users in the store, code it.');
  expect(delivered()).toEqual([code]);
  expect(chat().calls[0]?.user).toBe(
    [
      'Language: TypeScript',
      'File: src/app.ts',
      'Project files you may import:',
      'src/lib/userStore.ts (import from "./lib/userStore")',
      'package.json (import from "../package.json")',
      'Request: <<<Count all the users in the store>>>',
    ].join('\n'),
  );
});

it('needs the key or the name outside an editor, and types the words when no model answers', async () => {
  chat().always({ status: 400 });
  await road().dictate('Code a small login form');
  expect(chat().calls).toEqual([]);
  await road().dictate('Build a small login form', quilletKeyPressed);
  expect(road().notices()).toEqual(["Quillet couldn't write code just now — typed what you said instead."]);
  expect(delivered()).toEqual([
    expect.stringContaining('Code a small login form'),
    expect.stringContaining('Build a small login form'),
  ]);
});

it('turns spoken file names into references in a chat', async () => {
  focusOn('src/app.ts', 'Claude message input');
  await road().dictate('Quillet, please add caching to the user store file');
  expect(delivered()).toEqual([expect.stringContaining('add caching to @src/lib/userStore.ts')]);
});

it('rewrites a selection in a document, and leaves it alone when the answer is cut short', async () => {
  focusOn('plan.md');
  road().peer.always('seltext', { ok: true, ...NOTEPAD, text: 'eggs and milk' });
  chat().next('- eggs\n- milk');
  chat().always({ text: '- eggs', finishReason: 'length' });
  await road().dictate('Quillet, tidy this into points');
  await road().dictate('Quillet, tidy this into points');
  expect(delivered()).toEqual(['- eggs\n- milk']);
  expect(road().notices().at(-1)).toContain('your text is unchanged');
});

it('saves, inserts and deletes a snippet', async () => {
  focusOn('src/app.ts');
  chat().next('fetchUser();');
  await road().dictate('Save code snippet fetch user: a call that loads the user');
  expect(fileJson('quillet-snippets.json')).toMatchObject({
    version: 1,
    snippets: [{ key: 'fetch user', language: 'typescript' }],
  });
  for (const said of [
    'Code snippet Fetch User.',
    'Delete code snippet fetch user.',
    'Code snippet fetch user.',
  ])
    await road().dictate(said);
  expect(delivered()).toEqual(['fetchUser();', 'fetchUser();']);
  expect(road().outcomes()).toEqual(['Deleted the code snippet "fetch user".']);
  expect(road().notices().slice(1)).toEqual(['No code snippet called "fetch user".']);

  setIncognito(true);
  onTestFinished(() => void setIncognito(false));
  chat().next('secret();');
  await road().dictate('Save code snippet secret: a call that nobody may see');
  expect(delivered().at(-1)).toBe('secret();');
  expect(fileJson('quillet-snippets.json')).toEqual({ version: 1, snippets: [] });
});

it("hands a request to a coding agent in the project's folder", async () => {
  focusOn('src/app.ts');
  await road().dictate('Quillet, ask codex to add more logging');
  const startCodingJob = vi.fn(async () => ({ id: '1', status: 'working' }));
  onTestFinished(
    codingJobs.fill({
      chooseAgent: async (kind) => ({ ok: true, agent: { kind, label: 'Codex', path: 'codex.exe' } }),
      startCodingJob,
    }),
  );
  await road().dictate('Quillet, ask codex to add more logging');
  expect(startCodingJob).toHaveBeenCalledWith({
    kind: 'codex',
    prompt: 'add more logging',
    cwd: root,
    path: 'codex.exe',
  });
  expect([road().notices(), road().outcomes(), delivered()]).toEqual([
    ["Your coding agent can't take work right now."],
    ['Handed to Codex.'],
    [],
  ]);
});
