import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { ScriptedReply } from '../../../../../test/support/local-api/scripted-reply.ts';
import { useLocalApi } from '../../../../../test/support/local-api/use-local-api.ts';
import { clipOf, heard } from '../../../../../test/support/speech/clips.ts';
import { setAllowedScripts } from '../allowed-scripts.ts';
import type { DictationClip } from '../clip.ts';
import { transcribeWithGroq } from '../cloud/client.ts';
import { ARABIC_PRIMER } from '../prompt/context.ts';
import { noteSettledLanguage, recentlySettled, resetRecentLanguage } from './early-arabic.ts';

const ENGLISH = 'We should meet at the office tomorrow';
const ARABIC = 'لازم نتقابل في المكتب الصبح';
const BETTER_ARABIC = 'لازم نتقابل في المكتب الصبح بدري';
const GERMAN = heard('german', 'Wir sollten uns morgen treffen');

const api = useLocalApi();
const speech = () => api().provider.speech;
beforeEach(() => setAllowedScripts(['Arabic']));
afterEach(resetRecentLanguage);

/** A request is named by its pin ("auto" for none), with "full" before it on the full model. */
function nameOf({ model, fields }: { model: string; fields: Record<string, string> }): string {
  return `${model.endsWith('turbo') ? '' : 'full '}${fields.language ?? 'auto'}`;
}

async function dictate(languages: string[], clip: Partial<DictationClip> = {}) {
  const onLanguage = vi.fn<(code: string) => void>();
  const text = await transcribeWithGroq(
    { whisperModel: '', language: { languages } },
    clipOf({ ...clip, onLanguage }),
  );
  return [text, onLanguage.mock.lastCall?.[0]];
}

interface Case {
  when: string;
  languages?: string[];
  clip?: Partial<DictationClip>;
  /** Every request that is expected, once each. */
  replies: Record<string, ScriptedReply>;
  result: [text: string, language: string];
}

it.each<Case>([
  {
    when: 'a sure detection stands alone',
    replies: { auto: heard('english', ENGLISH) },
    result: [ENGLISH, 'en'],
  },
  {
    when: 'a wrong, unsure detection loses to the pinned reading, which the full model improves',
    replies: {
      auto: heard('english', 'Lazem net abel fill mac tab', -0.8),
      ar: heard('arabic', ARABIC, -0.2),
      'full ar': heard('arabic', BETTER_ARABIC),
    },
    result: [BETTER_ARABIC, 'ar'],
  },
  {
    when: 'a lead of 0.3 is too small on a long clip',
    replies: { auto: heard('english', ENGLISH, -0.6), ar: heard('arabic', ARABIC, -0.3) },
    result: [ENGLISH, 'en'],
  },
  {
    when: 'the same lead wins on a short clip, and a failed full reading changes nothing',
    clip: { durationMs: 2000 },
    replies: {
      auto: heard('english', ENGLISH, -0.6),
      ar: heard('arabic', ARABIC, -0.3),
      'full ar': { status: 500 },
    },
    result: [ARABIC, 'ar'],
  },
  {
    when: 'a confident loop never wins',
    replies: {
      auto: heard('english', ENGLISH, -0.9),
      ar: heard('arabic', 'في المكتب في المكتب في المكتب', -0.05),
    },
    result: [ENGLISH, 'en'],
  },
  {
    when: 'the habit challenges a sure detection',
    clip: { habitLanguage: 'en' },
    replies: {
      auto: heard('arabic', ARABIC),
      en: heard('english', ENGLISH, -0.9),
      'full ar': heard('arabic', 'نعم'),
    },
    result: [ARABIC, 'ar'],
  },
  {
    when: 'the first language wins a near tie after a stray detection',
    languages: ['en', 'ar', 'fr'],
    replies: {
      auto: GERMAN,
      en: heard('english', ENGLISH, -0.5),
      ar: heard('arabic', ARABIC, -0.3),
      fr: { status: 500 },
    },
    result: [ENGLISH, 'en'],
  },
  {
    when: 'Arabic in Latin letters is asked for again, pinned',
    replies: {
      auto: heard('arabic', 'lazem net2abel fel maktab'),
      ar: heard('arabic', ARABIC),
      'full ar': { status: 500 },
    },
    result: [ARABIC, 'ar'],
  },
  {
    when: 'the session’s language pins the clip, and the primer’s echo is cut',
    clip: { sessionLanguage: 'en', sessionLanguageNow: () => 'ar' },
    replies: { 'full ar': heard('arabic', `${ARABIC_PRIMER} ${ARABIC}`) },
    result: [ARABIC, 'ar'],
  },
  {
    when: 'a short clip is pinned to the only language',
    languages: ['en'],
    clip: { durationMs: 2000 },
    replies: { en: heard('english', ENGLISH) },
    result: [ENGLISH, 'en'],
  },
])('$when', async ({ languages = ['en', 'ar'], clip, replies, result }) => {
  speech().always((call) => replies[nameOf(call)] ?? { status: 400 });
  expect(await dictate(languages, clip)).toEqual(result);
  expect(speech().calls.map(nameOf).sort()).toEqual(Object.keys(replies).sort());
  expect(recentlySettled()).toBe(clip?.durationMs ? '' : result[1]);
});

it('asks again in the first language when the comparison fails', async () => {
  speech().next(GERMAN, { status: 500 }, heard('english', ENGLISH));
  expect(await dictate(['en'])).toEqual([ENGLISH, 'en']);
  expect(speech().calls.map(nameOf)).toEqual(['auto', 'en', 'en']);
});

it('reads without a prompt when a clip pinned to Arabic comes back in English', async () => {
  speech().next(heard('arabic', ENGLISH), heard('arabic', ARABIC));
  expect(await dictate(['en', 'ar'], { forceLanguage: 'ar' })).toEqual([ARABIC, 'ar']);
  expect(speech().calls.map(({ fields }) => fields.prompt)).toEqual([ARABIC_PRIMER, undefined]);
});

it('starts the full model unasked after an Arabic dictation, and hangs up on it when this one is English', async () => {
  noteSettledLanguage('ar');
  const bothArrived = vi.waitUntil(() => speech().calls.length === 2, { timeout: 20_000 });
  speech().always((call) =>
    nameOf(call) === 'auto' ? { ...heard('english', ENGLISH), after: bothArrived } : { ending: 'stall' },
  );
  expect(await dictate(['en', 'ar'])).toEqual([ENGLISH, 'en']);
  await expect
    .poll(() =>
      speech()
        .calls.filter(({ aborted }) => aborted)
        .map(nameOf),
    )
    .toEqual(['full ar']);
});

it('settles nothing when it is cancelled during a challenge', async () => {
  const cancel = new AbortController();
  speech().next(heard('english', ENGLISH, -0.9), () => (cancel.abort(), { ending: 'stall' }));
  const settings = { whisperModel: '', language: { languages: ['en', 'ar'] } };
  await expect(transcribeWithGroq(settings, clipOf(), cancel.signal)).rejects.toMatchObject({
    name: 'AbortError',
  });
  expect(recentlySettled()).toBe('');
});
