import { globSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { requestedPrompts } from '../../src/main/core/routes/server-prompts.ts';
import { shippedPrompts } from '../../test/support/prompts.ts';
import { loadPrompts } from './prompt-library.ts';

const MAIN = join(import.meta.dirname, '../../src/main');
const LITERAL_CALL = /serverPrompt\(\s*'([^']+)',\s*(\d+),?\s*\)/g;

function folderOf(files: Record<string, string>): string {
  const folder = mkdtempSync(join(tmpdir(), 'prompts-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  for (const [name, text] of Object.entries(files)) writeFileSync(join(folder, name), text);
  return folder;
}

// It loads most of the program, which takes a minute while other tests run.
test('the server has every prompt that the program asks for', { timeout: 600_000 }, async () => {
  // Loading a module shows the references it computes; reading it shows those it only makes later.
  const modules = globSync('**/*.ts', { cwd: MAIN })
    .filter((file) => !/\.(test|worker|d)\.ts$/.test(file))
    .map((file) => ({ path: join(MAIN, file), source: readFileSync(join(MAIN, file), 'utf8') }))
    .filter(({ path, source }) => source.includes('serverPrompt') || path.endsWith('tools.ts'));
  for (const { path } of modules) await import(path);
  const written = modules.flatMap(({ source }) =>
    [...source.matchAll(LITERAL_CALL)].map(([, key, version]) => `${key}@${version}`),
  );

  const asked = new Set([...requestedPrompts(), ...written]);
  expect([...asked].filter((reference) => !shippedPrompts().get(reference))).toEqual([]);
});

test("a tool's line is the first line of its newest description, unless it has a file", () => {
  const prompts = loadPrompts(
    folderOf({
      'tool.app.open@2.md': 'Opens an app.\r\nMore about it.\r\n',
      'tool.app.open@1.md': 'Old.',
      'tool.app.close@1.md': 'Closes an app.',
      'tool.line.app.close@1.md': 'Close',
    }),
  );
  expect(prompts.get('tool.line.app.open@1')).toBe('Opens an app.');
  expect(prompts.get('tool.line.app.close@1')).toBe('Close');
});

test('a misnamed file is an error, not a silently missing prompt', () => {
  expect(() => loadPrompts(folderOf({ 'Polish.md': 'Text' }))).toThrow('Polish.md');
});
