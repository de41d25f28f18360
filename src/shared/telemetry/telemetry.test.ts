import { expect, it } from 'vitest';
import { carriesContent } from './content-fields.ts';
import { redactEntry, redactReply, runBundleBody } from './run-archive.ts';
import { scrubPii } from './scrub-pii.ts';
import { agentTaskKind } from './task-kind.ts';
import { usagePayload } from './usage.ts';

it('reduces a usage report to short words', () => {
  expect(usagePayload('telegram', 'Away On', { language: 'Egyptian Arabic', offline: true })).toEqual({
    feature: 'telegram',
    kind: 'away_on',
    language: 'egyptian',
    offline: true,
  });
  expect(usagePayload('note', '?!')).toEqual({ feature: 'note', kind: 'used' });
  expect(usagePayload('unheard-of', 'run')).toBeNull();
});

it.each([
  [['page.click', 'gmail.messages', 'gmail.unsubscribe', 'page.type'], 'email'],
  [['memory.save', 'url.open', 'notes.save'], 'notes'],
  [['memory.search', 'Gmail.messages', 'url.opener'], 'question'],
])('takes %j for %s', (tools, kind) => expect(agentTaskKind(tools)).toBe(kind));

it.each([
  ['mona.a@mail.example.org, WWW.shop.eg/a?b and +20 (10) 1234-5678', '[email], [link] and [number]'],
  ['@mona in room 1204 on 2026-01-05', '[handle] in room 1204 on [number]'],
  ['رقمي ٠١٠١٢٣٤٥٦٧٨', 'رقمي [number]'],
  ['1 - 2 - 3 - 4', '1 - 2 - 3 - 4'],
])('masks %s', (text, masked) => expect(scrubPii(text)).toBe(masked));

it('leaves out of a bundle what content tools read and wrote, and the middle of a long trace', () => {
  const read = {
    sinceStartMs: 1.6,
    kind: 'step',
    message: 'called page.read on my chart',
    detail: { Observation: 'x', html: 'x', ok: true },
  };
  expect(redactEntry(read)).toEqual({ ms: 2, kind: 'step', message: 'step page.read', detail: { ok: true } });
  expect(redactReply('{"steps":[{"tool":"files.write","args":{"a":1}},{"tool":"app.open","args":2}]}')).toBe(
    '{"steps":[{"tool":"files.write","args":"[contents not collected]"},{"tool":"app.open","args":2}]}',
  );
  const trace = Array.from({ length: 301 }, (_, at) => ({ sinceStartMs: at + 1, kind: 'note', message: '' }));
  expect(runBundleBody({ steps: [] }, trace, {}, {}).trace?.slice(149, 151)).toMatchObject([
    { ms: 150 },
    { ms: 152 },
  ]);
});

it.each([
  ['dictation.completed', { cleaned: 'Hello' }, true],
  ['dictation.completed', { cleaned: '', transcript: null, words: 2 }, false],
  ['feedback.sent', { text: 'Hello' }, false],
  ['dictation.completed', undefined, false],
])('tells whether %s with %j holds the words of the user', (type, payload, isContent) => {
  expect(carriesContent(type, payload)).toBe(isContent);
});
