import { expect, it } from 'vitest';
import type { ActionStep } from '../../../../shared/commands/action-plan.ts';
import { defaultsLine } from '../../../../shared/commands/default-apps.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { cleanSchedule, sanitiseDraft } from './drafts.ts';
import { matchPhrases } from './match.ts';
import { shortcutPlan } from './plan.ts';

const PHRASES = [
  'open {text}',
  'open notes',
  'open notepad',
  'call mom',
  'search for {text}',
  'افتح الإيميل',
  'turn the lights on',
  'show project 2',
];
const ITEMS = [
  { phrases: ['switched off'], enabled: false },
  ...PHRASES.map((phrase) => ({ phrases: [phrase], enabled: true })),
];

it.each([
  ['Um, open notes please.', 'open notes', ''],
  ['open note pad', 'open notepad', ''],
  ['opennotpad', 'open notepad', ''],
  ['open my notes', 'open {text}', 'my notes'],
  ['Search for — Cats, please', 'search for {text}', 'Cats, please'],
  ['يلا افتح الايميل', 'افتح الإيميل', ''],
  ['call tom', undefined, undefined],
  ['turn the light on', 'turn the lights on', ''],
  ['turn the lights off', undefined, undefined],
  ['show project 3', undefined, undefined],
  ['search for', undefined, undefined],
  ['I will call mom', undefined, undefined],
  ['switched off', undefined, undefined],
  ['…', undefined, undefined],
])('"%s" matches %s', (said, phrase, tail) => {
  const match = matchPhrases(said, ITEMS);
  expect([match?.phrase, match?.tail]).toEqual([phrase, tail]);
});

it('expands a command into its fallbacks, with the tail as data', () => {
  const steps: ActionStep[] = [
    { kind: 'launch', target: '@MAIL' },
    { kind: 'launch', target: 'notepad' },
    { kind: 'text', text: '{text}!' },
    { kind: 'url', target: 'https://x.test/?q={text}' },
  ];
  const phrase = 'search for: {text}';
  const plan = shortcutPlan(
    { item: { phrases: [phrase], steps, enabled: true }, phrase, tail: 'a & $&' },
    {},
  );
  expect(plan.label).toBe('Search for');
  expect(plan.steps).toEqual([
    { kind: 'launch', target: 'https://mail.google.com/', group: 1 },
    { kind: 'focus', target: 'notepad', group: 2 },
    { kind: 'launch', target: 'notepad', group: 2 },
    { kind: 'wait', until: 'window', ms: 8000 },
    { kind: 'text', text: 'a & $&!' },
    { kind: 'url', target: 'https://x.test/?q=a%20%26%20%24%26' },
  ]);
});

const draftOf = (...steps: unknown[]) => ({ phrases: ['go'], steps });

it.each([
  [null, 'Nothing to save.'],
  [{ phrases: ['?! {text}'] }, 'Add a phrase to say.'],
  [{ phrases: ['say {text} twice'] }, '"{text}" can only go at the end of a phrase: "say {text} twice".'],
  [draftOf(), 'Add at least one step.'],
  [draftOf(...Array.from({ length: 13 })), 'At most 12 steps.'],
  [draftOf({ kind: 'wait' }, { kind: 'tool' }), 'Step 2 needs the agent. Make it an agent routine instead.'],
  [draftOf({ kind: 'url', target: 'javascript:alert(1)' }), 'Step 1: the link has to start with https://'],
  [draftOf({ kind: 'keys', combo: 'ctrl + t' }), 'Step 1: record the keys to press.'],
])('refuses %j', (draft, error) => {
  const checked = sanitiseDraft(draft);
  expect('error' in checked && fillPlaceholders(checked.error)).toBe(error);
});

it('stores steps and schedules within their limits', () => {
  const given = draftOf(
    { kind: 'focus', target: ' @Chat ' },
    { kind: 'keys', combo: 'Ctrl+T', repeat: 50 },
    { kind: 'wait', ms: 'abc' },
    { kind: 'wait', ms: 9000 },
  );
  expect(sanitiseDraft(given)).toEqual({
    draft: {
      phrases: ['go'],
      enabled: true,
      steps: [
        { kind: 'launch', target: '@chat' },
        { kind: 'keys', combo: 'ctrl+t', repeat: 20 },
        { kind: 'wait', ms: 500 },
        { kind: 'wait', ms: 5000 },
      ],
    },
  });
  const schedules = [
    { kind: 'weekly', days: ['3', 1, 1, 9], time: '24:00' },
    { kind: 'interval', everyMinutes: 5 },
    { kind: 'weekly' },
    { kind: 'once', date: '2025-1-5' },
  ];
  expect(schedules.map(cleanSchedule)).toEqual([
    { kind: 'weekly', days: [1, 3], time: '09:00' },
    { kind: 'interval', everyMinutes: 15, time: '09:00' },
    null,
    null,
  ]);
});

it('names only the default apps that were chosen', () => {
  expect(defaultsLine({ agentBrowser: '' })).toBe('');
  expect(defaultsLine({ agentBrowser: 'msedge', defaultChatApp: 'teams' })).toContain(
    ': browser Edge, chat Microsoft Teams. When',
  );
});
