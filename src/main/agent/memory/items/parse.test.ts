// Facts read from what an assistant answered, and from what a person pasted.
import { expect, test } from 'vitest';
import { factDraft, guessGroup } from './drafts.ts';
import { linesFrom, parseAnswer } from './parse-json.ts';
import { parseProse, parseText } from './parse-prose.ts';

const brief = ({ items }: ReturnType<typeof parseText>) =>
  items.map(({ group, text, confidence }) => [group, text, confidence]);

test('an answer in JSON is read also when it is not quite JSON', () => {
  const answer = `Here you are:
\`\`\`json
{ “About”: ["Runs a bakery", "Runs a bakery"], "projects": [{ "name": "Oven", "due": "May", "with": ["Nora", "Omar"] }],
  "mood": "sunny", "uncertain": "Oven in May with Nora • Calls Sara often", }
\`\`\``;
  expect(brief(parseText(answer))).toEqual([
    ['you', 'Runs a bakery', 0.8],
    ['projects', 'Oven — May, Nora, Omar', 0.4],
    ['people', 'Calls Sara often', 0.4],
  ]);
  expect(linesFrom({ a: null, b: 2, c: ['x\n- y'] })).toEqual(['a', 'b — 2', 'c — x, y']);
  expect([parseAnswer('none'), parseAnswer('{ "a": "}"')]).toEqual([null, null]);
  expect(brief(parseText('{"mood": "sunny"}'))).toEqual([['you', '{"mood": "sunny"}', 0.6]]);
  expect(parseText('{"tools": ["My password is x"]}').dropped).toHaveLength(1);
});

test('prose is read by its headings, bullets, labels and sentences', () => {
  const pasted = `**Tone of voice**:
- Short and dry
## Something else
- Calls Sara often
Team:
1) Omar Hill
---
**Glossary:** CTR is clicks
**Top of mind**
Mood: sunny. Likes e.g. tea. "Never" late.
My api key is in the drawer. In therapy since May.`;
  const parsed = parseProse(pasted);
  expect(brief(parsed)).toEqual([
    ['preferences', 'Short and dry', 0.6],
    ['people', 'Calls Sara often', 0.6],
    ['people', 'Omar Hill', 0.6],
    ['vocabulary', 'Glossary: CTR is clicks', 0.6],
    ['you', 'Mood: sunny.', 0.6],
    ['preferences', 'Likes e.g. tea.', 0.6],
    ['preferences', '"Never" late.', 0.6],
    ['you', 'In therapy since May.', 0.6],
  ]);
  expect(parsed.items.at(-1)?.sensitive).toBe('health');
  expect(parsed.dropped).toEqual([{ text: 'My api key is in the drawer.', reason: 'an API key' }]);
  const lines = Array.from({ length: 201 }, (_, number) => `- entry ${number}`);
  expect(parseProse(lines.join('\n')).items).toHaveLength(200);
});

test.each([
  ['Reads example.com', 'sites'],
  ['By "the shed" they mean the office', 'phrases'],
  ['Abbreviates nothing', 'vocabulary'],
  ['Terms and acronyms', 'you'],
])('%j is guessed to be about %s', (text, group) => expect(guessGroup(text)).toBe(group));

test('a typed fact that says nothing is neither a draft nor dropped', () => {
  expect(factDraft(' a ', null)).toEqual({ draft: null, dropped: null });
});
