import * as fc from 'fast-check';
import { describe, expect, test } from 'vitest';
import { parseAction } from './parse-action.ts';

const READ = '{"say":" Reading ","steps":[{"tool":" page.read ","why":"x"}]}';
const reading = { say: 'Reading', steps: [{ tool: 'page.read', args: {} }], done: null, ask: null };
const parsed = (reply: object) => parseAction(JSON.stringify({ done: 'ok', ...reply })).action!;

describe('replies as models write them', () => {
  test.each([
    ['bare', READ, reading],
    ['fenced', `\`\`\`json\n${READ}\n\`\`\``, reading],
    ['with prose around', `Sure, here is my "next" step:\n${READ}\nTell me if that works.`, reading],
    ['followed by a second object', `${READ}\n{"done":"x"}`, reading],
    [
      'with braces and quotes in a string',
      String.raw`{"done":"Use \"}\" and { in C:\\"}`,
      { done: 'Use "}" and { in C:\\' },
    ],
    [
      'with every unused key spelled out',
      '{"steps":[],"done":null,"ask":"أي ملف؟","confirm":null}',
      { ask: 'أي ملف؟', steps: [] },
    ],
    [
      'with optional fields of the wrong type',
      '{"done":"x","say":3,"confirm":true,"goal":["a"],"options":"a","choices":["b"],"todo":{},"think":"yes"}',
      { say: '', confirm: null, goal: null, options: null, todo: null, think: false },
    ],
  ])('reads one that is %s', (_, reply, action) => {
    expect(parseAction(reply)).toMatchObject({ action, error: null });
  });

  test.each([
    ['', 'contained no JSON object'],
    ['I have opened the page for you.', 'contained no JSON object'],
    [READ.slice(0, -3), 'contained no JSON object'],
    ['{"done":"It was cut off in the mid', 'contained no JSON object'],
    ["{'done': 'x'}", 'Your JSON did not parse ('],
    ['{"done":"x",}', 'Your JSON did not parse ('],
    [`I fill in {name} first. ${READ}`, 'Your JSON did not parse ('],
    ['{"steps":{"tool":"wait"}}', '"steps" must be an array.'],
    ['{"steps":[{"tool":"wait"},"page.read"]}', 'Every step must be an object.'],
    ['{"steps":[["page.read"]]}', 'Every step needs a "tool" name.'],
    ['{"steps":[{"tool":"wait","args":null}]}', '"args" for wait must be an object.'],
    ['{"steps":[{"tool":"wait","args":"{}"}]}', '"args" for wait must be an object.'],
    ['{"steps":[{"tool":"wait"}],"done":"x","ask":"y"}', 'A reply with "done" cannot also have steps.'],
    ['{"steps":[{"tool":"wait"}],"ask":"y"}', 'A reply with "ask" cannot also have steps.'],
    ['{"done":"x","ask":"y"}', 'Use either "done" or "ask", not both.'],
    ['{"done":true,"ask":3}', 'That reply did nothing.'],
  ])('refuses %j', (reply, error) => {
    expect(parseAction(reply)).toEqual({ action: null, error: expect.stringContaining(error) });
  });

  test('any JSON in any field, cut anywhere, gives an action or an error', async () => {
    const keys = fc.constantFrom(
      'say',
      'steps',
      'confirm',
      'goal',
      'done',
      'ask',
      'options',
      'todo',
      'think',
    );
    await fc.assert(
      fc.property(fc.dictionary(keys, fc.jsonValue()), fc.nat(), (reply, cut) => {
        const text = JSON.stringify(reply);
        for (const { action, error } of [text, text.slice(0, cut % text.length)].map(parseAction)) {
          expect(action === null).not.toBe(error === null);
        }
      }),
    );
  });
});

test('optional fields are read under their other names, with defaults and limits', () => {
  expect(parsed({ confirm: { detail: 'Send it?' } }).confirm).toEqual({
    title: 'Confirm',
    detail: 'Send it?',
  });
  expect(parsed({ confirm: { title: 'Pay' } }).confirm?.detail).toBe('Pay');
  expect(
    parsed({ goal: { done_when: ['a', '', { criterion: 'b' }], entities: [{ name: 'Sam' }, {}, 'x'] } }).goal,
  ).toEqual({
    outcome: '',
    criteria: ['a', 'b'],
    entities: [{ type: 'thing', is: 'Sam' }],
  });
  const choices = ['A', 'a', { label: 'b \n c' }, 7, 'x'.repeat(90), 'd', 'e', 'f', 'g'];
  expect(parsed({ choices }).options).toEqual(['A', 'b c', 'x'.repeat(80), 'd', 'e', 'f']);
  expect(
    parsed({ checklist: ['one', { item: 'two', completed: true }, { title: 'three', skip: 'no access' }, 4] })
      .todo,
  ).toEqual([
    { text: 'one', done: false },
    { text: 'two', done: true },
    { text: 'three', done: false, skipped: 'no access' },
  ]);
});
