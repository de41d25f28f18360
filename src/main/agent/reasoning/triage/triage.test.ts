import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { classify, CLASSIFY_PROMPT } from './classify.ts';
import { describeJudgement, judge, type JudgeOptions } from './judge.ts';
import { nonRequestReason, refusesSpokenRequest } from './non-request.ts';
import { resolveLocally } from './resolver.ts';
import { asksForChange, classifyByRules } from './rules.ts';
import { triageSlots, type AppIntent } from './slots.ts';

describe('non-requests', () => {
  test.each([
    [' ', 'nothing was said'],
    ['…', 'no words, only punctuation'],
    ['Thank you.', 'a stock caption the recogniser produces on silence ("Thank you.")'],
    ['Like and subscribe!', 'speech-recognition noise ("Like and subscribe!")'],
    ['Hey, Door Vane!', "the wake word or the app's name on its own"],
    ['يا دورفين', "the wake word or the app's name on its own"],
    ['Привет, мир', 'a line in an alphabet you do not dictate in ("Привет, мир")'],
    ['Dorvane, open my mail', null],
    ['translate привет', null],
    ['افتح البريد', null],
  ])('%j', (text, reason) => {
    expect(nonRequestReason(text, { scripts: new Set(['Latin', 'Arabic']) })).toBe(reason);
  });

  test('typed words are never misheard', () => {
    const typed = ['افتح البريد', 'Thank you.', '…', 'Dorvane'].map((text) =>
      nonRequestReason(text, { scripts: new Set(['Latin']), typed: true }),
    );
    expect(typed.map(Boolean)).toEqual([false, false, true, true]);
  });

  test.each([
    ['I didn’t hear any request.', 'open my mail', true],
    ['لم أسمع طلبًا.', 'افتح البريد', true],
    ["I didn't hear a request.", 'Mail', false],
    ["I didn't hear a request.", 'Thanks for watching', false],
    ['Opened it.', 'open my mail', false],
  ])('the answer %j to %j is sent back: %s', (answer, spoken, sentBack) => {
    expect(refusesSpokenRequest(answer, spoken)).toBe(sentBack);
  });
});

describe('the resolver', () => {
  const host = useFakeHost({ os: 'win32' });

  test('does not ask what plays where nothing can tell', () => {
    host().app.os = 'linux';
    expect(resolveLocally('play my liked songs')?.steps.map(({ tool }) => tool)).toEqual(['music.favorites']);
  });

  test.each([
    ['Pause the music.', 'media.pause', [{ action: 'pause' }]],
    ['Um, okay, please stop.', 'media.pause', [{ action: 'pause' }]],
    ['play', 'media.play', [{ action: 'play' }]],
    ['Play my favourite songs on Spotify', 'music.favorites', [{}, {}]],
    ['شغل لي الأغاني اللي بحبها', 'music.favorites', [{}, {}]],
    ['skip the song', 'media.next', [{ action: 'next' }]],
    ['start it over', 'media.previous', [{ action: 'previous' }]],
    ['turn it up for me', 'media.volumeup', [{ action: 'volumeup' }]],
    ['turn down the volume', 'media.volumedown', [{ action: 'volumedown' }]],
    ['Mute', 'media.mute', [{ action: 'mute' }]],
    ['unmute the sound', 'media.unmute', [{ action: 'unmute' }]],
    ['Open Spotify and play some music', 'app.open+media.play', [{ target: 'Spotify' }, { action: 'play' }]],
    ['Open the calculator app', 'app.open', [{ target: 'calculator' }]],
    ['open example.com', 'app.open', [{ target: 'example.com' }]],
    ['quit Snow', 'app.close', [{ name: 'Snow' }]],
    ['go to example.com', 'url.open', [{ url: 'https://example.com' }]],
    ['open http://example.com/a', 'url.open', [{ url: 'http://example.com/a' }]],
  ])('%s', (text, rule, args) => {
    const resolved = resolveLocally(text);
    expect([resolved?.rule, resolved?.steps.map((step) => step.args)]).toEqual([rule, args]);
  });

  test.each([
    '',
    'pause?',
    'don’t close chrome',
    'close chrome if it hangs',
    'open chrome and firefox',
    'open mail from Sara',
    'close all my tabs',
    'close the window',
    'close this',
    'close Word without saving',
    'close Chrome at six',
    'open the dashboard tomorrow',
    'open one two three four five',
    `${'um '.repeat(4).padEnd(120)}mute`,
    'make a video about volcanoes',
  ])('leaves %j to the model', (text) => {
    expect(resolveLocally(text)).toBeNull();
  });

  test('makes a video once a feature recognises such requests', () => {
    onTestFinished(
      triageSlots.wholeRequest.fill(() => ({ from: 'topic', topic: 'volcanoes', format: null, seconds: 30 })),
    );
    expect(resolveLocally('make a video about volcanoes')?.steps).toEqual([
      { tool: 'video.make', args: { topic: 'volcanoes', seconds: 30, wait: false } },
    ]);
  });
});

describe('shape', () => {
  test.each([
    ['um, okay', 'multi', 'empty'],
    ['a'.repeat(401), 'multi', 'too-long'],
    ['Please, could you open Spotify for me.', 'resolved', 'resolver'],
    ['Can you send the report to my boss', 'multi', 'outward'],
    ['run the tests in the share-the-bill folder', 'single', 'single-verb'],
    ['Make a list for the coach from replies.txt', 'multi', 'wants-action'],
    ['what if you text Sam that I am late?', 'multi', 'outward'],
    ['Open Notepad and type hello', 'multi', 'multi-marker'],
    ['I need to close chrome', 'multi', 'wants-action'],
    ['Help me find the invoice', 'multi', 'wants-action'],
    ['Who is coming? Put the names into guests.txt', 'multi', 'wants-action'],
    ['What time is it', 'question', 'question'],
    ['The weather?', 'question', 'question'],
    ['What did I pay for the tickets?', 'question', 'question'],
    ['What happened in 2015. I was away', 'question', 'question'],
    ['What are the opening hours on Saturday and Sunday?', 'question', 'question'],
    ['Summarise every message from Sara', 'question', 'question'],
    ['When is my next meeting?', 'question', 'question'],
    ['How do I copy and delete a file?', 'question', 'question'],
    ['Which plan is the cheapest? I use 20 GB and call a lot', 'question', 'question'],
    ['My dentist has to move my visit. Which of the new times can I make?', 'question', 'question'],
    ['Compare the three offers in my mail and tell me which is the best', 'question', 'question'],
    ['Compare the three offers and put them in a sheet', 'multi', 'multi-marker'],
    [
      'um do I have time to fetch my bike at four it takes half an hour there and back',
      'question',
      'question',
    ],
    ['Both leases are in my Downloads. Is the new one dearer?', 'question', 'question'],
    ['Sara sent two offers. Which is cheaper? Cancel the other one', 'multi', 'outward'],
    ['I have two offers. Put them side by side. Which is cheaper?', 'multi', 'wants-action'],
    ["When you're done, email me the results", 'multi', 'outward'],
    ['Make me a packing list for Norway', 'multi', 'wants-action'],
    ['Who is coming and email them the address', 'multi', 'outward'],
    ['Summarise the report as a PDF', 'multi', 'multi-marker'],
    ['Read the letter and reply to it', 'multi', 'outward'],
    ['scroll down a bit', 'single', 'single-verb'],
    ['turn off the wifi', 'single', 'single-verb'],
    ['can you set the brightness to 50%?', 'single', 'single-verb'],
    ['الساعة كام في لندن؟', 'question', 'question'],
    ['إحنا أربعة وعايزين نسافر السبت. إيه أرخص قطار، وهيتكلف كام؟', 'question', 'question'],
    ['Find out when the pharmacy closes today and remind me half an hour before', 'multi', 'multi-marker'],
    ['الفاتورة اتدفعت؟', 'question', 'question'],
  ])('no model is needed for: %s', async (text, shape, rule) => {
    const ask = vi.fn();
    expect(await classify(text, { ask })).toMatchObject({ shape, rule, askedModel: false });
    expect(ask).not.toHaveBeenCalled();
  });

  test.each([
    ['the capital of Peru', 'Question', 'question', 'model'],
    ['افتح الآلة الحاسبة', ' Single.', 'single', 'model'],
    ['ابعت التقرير لأحمد', 'multi-step', 'multi', 'model'],
    ['افتح الآلة الحاسبة', 'نعم', 'multi', 'model-unreadable'],
    ['ممكن توطي الإضاءة?', 'single', 'single', 'model'],
    ['Remind the accountant about it', 'single', 'multi', 'model-vetoed'],
    ['remind me to drink water', 'single', 'single', 'model'],
  ])('%s is placed by the word %j', async (text, word, shape, rule) => {
    const ask = vi.fn(async (_prompt: string) => word);
    expect(await classify(`Dorvane, ${text}`, { ask })).toMatchObject({ shape, rule, askedModel: true });
    expect(ask.mock.calls[0]?.[0]).toBe(`${CLASSIFY_PROMPT}\n${text}`);
  });

  test('what is asked politely is no question by its mark alone', () => {
    const shapes = ['can you rotate the photo?', 'ممكن توطي الإضاءة؟', 'the weather?'].map(
      (text) => classifyByRules(text)?.shape,
    );
    expect(shapes).toEqual([undefined, undefined, 'question']);
  });

  test.each([
    ['is absent', undefined],
    ['hangs', () => new Promise<string>(() => {})],
    ['fails', () => Promise.reject(new Error('offline'))],
  ])('a model that %s leaves the full loop', async (_, ask) => {
    expect(await classify('افتح البريد', { ask, timeoutMs: 1 })).toMatchObject({
      shape: 'multi',
      rule: 'model-unavailable',
    });
  });

  test.each<[AppIntent['kind'], string, string | undefined]>([
    ['settings', 'open your settings and turn off push to talk', 'single'],
    ['help', 'how do I change the hotkey', 'question'],
    ['settings', 'turn the sounds off and the bar on', undefined],
    ['lists', 'email my dictionary', undefined],
    ['account', 'erase my account', undefined],
  ])('a request about the app (%s): %s', (kind, text, shape) => {
    onTestFinished(triageSlots.dorvaneIntent.fill(() => ({ kind, why: 'x' })));
    const verdict = classifyByRules(text);
    expect(verdict?.rule === 'dorvane' ? verdict.shape : undefined).toBe(shape);
  });

  test.each([
    ['DORVANE_FF_RESOLVER', 'single-verb'],
    ['DORVANE_FF_CLASSIFIER', 'flag-off'],
  ])('with %s off, "Mute" is %s', async (flag, rule) => {
    onTestFinished(() => void vi.unstubAllEnvs());
    vi.stubEnv(flag, '0').resetModules();
    const fresh = await import('./classify.ts');
    expect((await fresh.classify('Mute')).rule).toBe(rule);
  });
});

test.each([
  ['Put my receipts into one zip on my Desktop', false],
  ['I need a table of what we spent', false],
  ['كام فاتورة عندي؟ ابعتهم لأحمد', false],
  ['لملي صور العيد كلها في فولدر على الديسكتوب', false],
  ['the capital of Peru', true],
  ['عاصمة بيرو', true],
])('a model is asked of "%s" before the run: %s', async (text, asked) => {
  const ask = vi.fn(async () => 'question');
  await judge(text, { ask });
  expect(ask).toHaveBeenCalledTimes(asked ? 1 : 0);
});

test.each<[boolean, ...string[]]>([
  [true, 'Add milk to my shopping list', 'Could you pop milk on my shopping list?', 'Sort names.txt'],
  [
    true,
    'Read thesis.txt and fix the typos',
    'Open the letter and correct the date',
    'The letter to the bank should say Monday',
  ],
  [true, 'Which recipes mention Bob? Replace him with Rob.', 'ممكن تضيف الحليب لقائمة المشتريات؟'],
  [false, 'When did I last change my thesis?', 'How many words does my essay have?', 'Open my thesis'],
  [false, 'Read me my letter and my notes.', 'Read me chapters one and two in one go.'],
  [false, 'Can you tell me when I last changed it?', 'Is my thesis still there', 'متى غيّرت رسالتي آخر مرة؟'],
])('that something is changed is asked for: %s', (isAsked, ...requests) => {
  expect(requests.filter((request) => asksForChange(request) !== isAsked)).toEqual([]);
});

test.each<[string, JudgeOptions, string, string | undefined]>([
  ['First open the file, then copy the totals', {}, 'plan', 'numbered'],
  ['First open the file, then copy the totals', { followUp: true }, 'direct', undefined],
  ['send it', { followUp: true, unattended: true }, 'plan', 'unattended'],
  ['mute', { unattended: true }, 'direct', undefined],
  ['rename each photo in the folder by date', {}, 'plan', 'sequence'],
  ['research the three best laptops that cost under a thousand', {}, 'plan', 'long-work'],
  [`send ${'word '.repeat(43)}like, you know`, {}, 'direct', 'none'],
  [`send ${'word '.repeat(44)}`, {}, 'plan', 'length'],
])('judging %s with %j', async (text, options, mode, planKind) => {
  const judgement = await judge(text, options);
  expect([judgement.mode, judgement.planKind]).toEqual([mode, planKind]);
  expect(describeJudgement(judgement)).toMatch(new RegExp(`^classified as .*no model\\) — .* → ${mode} \\(`));
});
