import { expect, test } from 'vitest';
import { correctionSignals } from './corrections.ts';
import { inferPersona, type PersonaFacts } from './infer.ts';
import { measureVoice } from '../voice/measure.ts';

const SETTINGS = { agentLength: 'full', agentManner: 'plain' } as const;

function infer(facts: Partial<PersonaFacts>) {
  return inferPersona({ requests: [], voice: null, settings: SETTINGS, ...facts });
}

const texts = (count: number, text: string) => Array.from({ length: count }, () => text);
const voiceOf = (...written: string[]) =>
  measureVoice(written.map((text) => ({ text, source: 'dictation' as const })));

test.each([
  ['make it shorter, no emojis', { length: 'short', emoji: 'none' }],
  ['more detail please', { length: 'long', explain: 'thorough' }],
  ["don't explain it, just do it", { explain: 'minimal', directness: 'direct' }],
  ['less casual', { formality: 'formal' }],
  ['more casual', { formality: 'casual' }],
  ['خليه مش رسمي', { formality: 'casual' }],
  ['رد عليا بالانجليزي', { language: 'english' }],
  ['answer to me in Arabic', { language: 'arabic' }],
  ['from now on always answer me in Arabic', { language: 'arabic' }],
  ['reply in English', { language: 'english' }],
  ['بالعربي', { language: 'arabic' }],
  // The language of a mail, and not that of the answers.
  ['اكتب الايميل لسارة بالانجليزي', {}],
  ['open the mail and reply in English please', {}],
  ['use emojis', { emoji: 'some' }],
  // What sounds like the request for emoji, and is its opposite.
  ["please don't use emojis", { emoji: 'none' }],
  ['no more emojis', { emoji: 'none' }],
  ['book a table for two', {}],
  [`shorter ${'x'.repeat(393)}`, {}],
])('%s', (text, asks) => {
  expect(correctionSignals(text)).toEqual(asks);
});

test('learns from requests only when there are enough, and from the newest correction', () => {
  expect(infer({ requests: texts(4, 'open mail') }).traits.length).toBe('medium');
  expect(infer({ requests: texts(5, 'open mail') })).toMatchObject({
    traits: { length: 'short', explain: 'minimal' },
    from: { length: 'requests', formality: 'default' },
    basis: { requests: 5, corrections: 0, texts: 0 },
  });
  expect(infer({ requests: ['I no longer work there'] }).traits.length).toBe('medium');
  expect(infer({ requests: ['write a longer, professional letter'] }).basis.corrections).toBe(0);
  expect(infer({ requests: ['make it shorter', 'more detail'] })).toMatchObject({
    traits: { length: 'short', explain: 'thorough' },
    from: { length: 'corrections' },
    basis: { corrections: 2 },
  });
  expect(infer({ requests: texts(5, 'احجز meeting بكرة ليه') }).traits).toMatchObject({
    language: 'mixed',
    explain: 'thorough',
  });
});

test('learns from how the user writes, from ten texts on, and lets settings and corrections win', () => {
  const chatty = 'hey yalla lol 😂 see u tomorrow';
  expect(infer({ voice: voiceOf(...texts(9, chatty)) }).traits.emoji).toBe('none');
  const voice = voiceOf(...texts(10, chatty));
  expect(infer({ voice }).traits).toMatchObject({ emoji: 'lots', formality: 'casual', directness: 'direct' });
  const settings = { agentLength: 'short', agentManner: 'warm' } as const;
  expect(infer({ voice, settings })).toMatchObject({
    traits: { length: 'short', directness: 'gentle' },
    from: { directness: 'settings' },
  });
  expect(infer({ voice, settings, requests: ['no fluff'] }).traits.directness).toBe('direct');
});
