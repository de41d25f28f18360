import { describe, expect, it } from 'vitest';
import { useLocalApi } from '../../../../../test/support/local-api/use-local-api.ts';
import { correctionRoutes } from '../../../core/routes/correction-routes.ts';
import { promptPlaceholder } from '../../../core/routes/server-prompts.ts';
import { type CommentStyle, languageFor } from '../project/languages.ts';
import { entryFor } from '../project/name-entry.ts';
import { cleanCodeOutput, cleanWritingOutput } from './clean-output.ts';
import { generateCode, type Generation } from './generate-code.ts';
import { buildQuilletMessages } from './messages.ts';
import { importSpecifier } from './offered-files.ts';
import { ASK } from '../../../core/routes/ask-policies.ts';
import { RateGate } from './rate-gate.ts';

describe('cleaning an answer', () => {
  it.each<[CommentStyle, string, string]>([
    ['hash', 'Sure:\r\n```python\r\ndef f(): pass\r\n```\r\nThis defines f.', 'def f(): pass'],
    ['c', 'Sure! Here you go:\n\nrun();\n\nNote: it runs.', 'run();'],
    ['c', "Here's how I would do it.", ''],
    ['c', '```js\n```', ''],
    ['c', '1. Run:\n   ```js\n   run();\n   ```\n2. Look.', '   run();'],
    ['hash', '```python\nx = """\n  ```\n  """\n```', 'x = """\n  ```\n  """'],
    ['hash', '#!/bin/sh\nx = 1  # set x\n\n# alone\ny = a#b', '#!/bin/sh\nx = 1\n\ny = a#b'],
    ['c', 'a();\n\n/* one\ntwo */\n\nb(); // why', 'a();\n\nb();'],
    ['c', '<p>\n  {/* note */}\n</p>', '<p>\n</p>'],
    ['c', '<p>\n  { /* note */ }\n</p>', '<p>\n</p>'],
    ['c', 'try { a(); } catch { /* fine */ }', 'try { a(); } catch {  }'],
    ['c', 'x = a / b; // half / third', 'x = a / b;'],
    ['html', "<p>It's here</p> <!-- note -->", "<p>It's here</p>"],
    ['sql', "SELECT '--' -- dashes\nFROM t /* all */", "SELECT '--'\nFROM t"],
    ['lua', '--[[ top ]]\nx = 1 -- one', 'x = 1'],
  ])('%s: %j', (style, answer, code) => {
    expect(cleanCodeOutput(answer, style)).toBe(code);
  });

  it.each<[CommentStyle, string]>([
    ['hash', 'ok = True\nprint(ok)'],
    ['c', 'ok, err := check(x)\nreturn ok'],
    ['hash', 'title: a\nnotes: none'],
    ['hash', 'text = """\nissue #12\n# Heading\n"""\nprint("#")'],
    ['hash', 'cat <<EOF\n# Heading\nEOF'],
    ['c', String.raw`const link = /^https?:\/\//;` + '\nconst slashes = path.split(/[//]/);'],
    ['c', 'fetch("a//b", `\n// text\n`);'],
    ['c', 'const fence = "```js";\nconst doc = `a ```\n`;\nrun();'],
    ['html', '<p>Monday // Tuesday</p>\n<script src=//cdn.io/a.js></script>'],
    ['css', 'a::after { content: "/* x */"; }'],
  ])('keeps %s code intact: %j', (style, code) => {
    expect(cleanCodeOutput(code, style)).toBe(code);
  });

  it.each([
    'Hi Bob,\nLet me know by Friday.',
    'Dear Mona,\nLet me know if Tuesday works.',
    'Dear guests,\nWould you like me to change the room?',
    'Okay. We ship on Monday.\nBring the papers.',
  ])('keeps the writing %j', (text) => expect(cleanWritingOutput(text)).toBe(text));

  it.each([
    'Let me know if you want changes.',
    'Would you like me to make it more formal?',
    "If you'd like, I can also write a shorter version.",
    'Feel free to adjust the tone!',
    'I hope this helps.',
  ])('takes off %j, unless it was selected', (offer) => {
    expect(cleanWritingOutput(`Dear Mona,\nSee you.\n\n${offer}`)).toBe('Dear Mona,\nSee you.');
    const letter = `Here is the draft:\nSee you.\n${offer}`;
    expect(cleanWritingOutput(letter, letter.toLowerCase())).toBe(letter);
  });

  it('takes the greeting, the offer and one fence off writing', () => {
    expect(
      cleanWritingOutput('```md\nSure, here it is.\n\n# Plan\n\nLet me know if you want edits.\n```'),
    ).toBe('# Plan');
    expect(cleanWritingOutput('Certainly! The rewritten text:\n\nSee you at six.')).toBe('See you at six.');
    const nested = '```md\n```js\na\n```\n```';
    expect(cleanWritingOutput(nested)).toBe(nested);
  });
});

it.each([
  ['src/components/Button.tsx', 'src/lib/api.ts', '../lib/api'],
  ['src/components/Button.tsx', 'src/components/Card/index.tsx', './Card'],
  ['src/components/Button.tsx', 'src/components/index.ts', './index'],
  ['src/main.c', 'include/util.h', '../include/util.h'],
  ['app.py', 'src/app/models/__init__.py', 'app.models'],
])('%s imports %s as %s', (from, to, specifier) => {
  expect(importSpecifier(from, to, languageFor(from)!)).toBe(specifier);
});

it('shortens a long message by its files, never by its request', () => {
  const files = Array.from({ length: 20 }, (_, index) => entryFor(`${'deep/'.repeat(20)}file${index}.ts`));
  const { user } = buildQuilletMessages({
    language: languageFor('a.ts'),
    filePath: 'a.ts',
    request: 'x'.repeat(2000),
    files,
  });
  expect(user.length).toBeLessThanOrEqual(3000);
  expect(user).toContain('file0.ts (import from');
  expect(user.endsWith(`Request: <<<${'x'.repeat(1200)}>>>`)).toBe(true);
});

it('closes the gate by the headers, and never shortens a closing', () => {
  const gate = new RateGate(() => 1);
  gate.observe(new Headers({ 'x-ratelimit-remaining-requests': '5' }));
  expect(gate.open()).toBe(true);
  gate.observe(
    new Headers({ 'x-ratelimit-remaining-tokens': '2500', 'x-ratelimit-reset-tokens': '1m7.66s' }),
  );
  gate.limited(new Headers({ 'retry-after': '0' }));
  expect(gate.why()).toBe('it has 2500 tokens left (68s left)');
  gate.limited(new Headers({ 'retry-after': '3600' }));
  expect(gate.why()).toBe('it said 429 (300s left)');
});

describe('asking the routes', () => {
  const api = useLocalApi();
  const generate = (overrides: Partial<Generation> = {}) =>
    generateCode({
      routes: correctionRoutes({ correctionMode: 'fast' }, 'fix'),
      messages: buildQuilletMessages({ language: null, filePath: '', request: 'run it', files: [] }),
      clean: (text) => cleanCodeOutput(text, 'c'),
      answerTokens: 100,
      policy: { ...ASK.code, deadlineMs: 40_000, routeMs: 20_000 },
      gate: new RateGate(),
      ...overrides,
    });

  it('leaves a route that is limited, and stays off it for the next request', async () => {
    const gate = new RateGate();
    api().provider.chat.next({ status: 429, headers: { 'retry-after': '60' } }, 'a();', 'b();');
    expect(await generate({ gate })).toMatchObject({ code: 'a();', model: 'deepseek-flash' });
    expect(await generate({ gate })).toMatchObject({
      code: 'b();',
      attempts: [expect.stringMatching(/^the quick model was skipped: it said 429/)],
    });
  });

  it('goes on after an answer without code, and after a route that is too slow', async () => {
    api().provider.chat.next('Sure, happy to help.', 'a();');
    expect(await generate()).toMatchObject({ code: 'a();', model: 'openai/gpt-oss-120b' });
    api().provider.chat.always({ text: 'b();', delayMs: 200 });
    expect(await generate({ policy: { ...ASK.code, routeMs: 100 } })).toMatchObject({
      model: 'deepseek-flash',
      attempts: [expect.stringContaining('too slow')],
    });
  });

  it('sends the built-in brief to a server that lacks the prompt', async () => {
    api().provider.chat.always('a();');
    const messages = {
      system: promptPlaceholder({ key: 'not-shipped', version: 1 }),
      fallbackSystem: 'Built in.',
      user: 'x',
    };
    expect(await generate({ messages })).toMatchObject({
      ok: true,
      attempts: [expect.stringContaining('using the built-in brief')],
    });
    expect(await generate({ messages })).toMatchObject({ ok: true, attempts: [] });
    expect(api().provider.chat.calls.map(({ system }) => system)).toEqual(['Built in.', 'Built in.']);
  });
});
