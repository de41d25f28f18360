import { expect, it } from 'vitest';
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
