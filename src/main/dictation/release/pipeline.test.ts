import fs from 'node:fs';
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { AUDIO_TYPE, audioOf } from '../../../../test/support/dictation/dictation-road.ts';
import { FakeHook } from '../../../../test/support/dictation/keyboard.ts';
import { useDictation } from '../../../../test/support/dictation/use-dictation.ts';
import { GARBLED } from '../../../../test/support/helper-peer/helper-peer.ts';
import { USUAL_REPLIES } from '../../../../test/support/helper-peer/usual-replies.ts';
import { apiOrigin } from '../../core/net/addresses.ts';
import { echoGate } from '../../core/input/echo-gate.ts';
import { forgetCredentials } from '../../core/account/credentials.ts';
import { providersNow } from '../../core/account/local-api/providers-now.ts';
import { getLogPath, startLogging, stopLogging } from '../../core/log/log-file.ts';
import { readData, writeData } from '../../core/store/data/data-file.ts';
import { setIncognito } from '../../core/store/incognito.ts';
import { getSettings } from '../../core/store/settings.ts';
import { createMainWindow, mainWindow } from '../../core/windows/main-window.ts';
import { addTerm } from '../../language/lexicon/handlers/dictionary.ts';
import { lexicon } from '../../language/lexicon/loaded.ts';
import { recordRule } from '../../language/lexicon/records/rules.ts';
import type { SpokenBranch } from '../branches/spoken-dictation.ts';
import { correctionBudgetMs } from '../cleanup/deadline.ts';
import { startHotkeys, stopHotkeys } from '../../shell/hotkeys/register.ts';
import { setLanguagePin } from '../../speech/transcription/language/language-pin.ts';
import { somebodySpeaks } from '../../speech/transcription/voice/somebody-speaks.ts';
import { pendingDictations } from '../pending/jobs.ts';
import { resetDictationState } from '../session/endings.ts';
import { noteKeyPressed } from '../session/purpose-keys.ts';
import { startCommandDictation } from '../session/start-stop.ts';
import { dictationState } from '../session/state.ts';
import { spokenBranches, type BranchName } from '../slots.ts';
import { keptTimings } from '../timing/records.ts';

vi.mock(import('../cleanup/deadline.ts'), { spy: true });
vi.mock(import('../../core/account/local-api/providers-now.ts'), { spy: true });
vi.mock(import('../../speech/transcription/voice/somebody-speaks.ts'), { spy: true });

const road = useDictation();

const SENTENCE = 'We should buy three new computers for the office this week.';
const speech = () => road().api.provider.speech;
const branch = (name: BranchName, body: SpokenBranch) => onTestFinished(spokenBranches.fill(name, body));

/** Resolves once the provider has the recording; it answers when `answer` is called. */
async function releaseAndStall() {
  const { promise: after, resolve: answer } = Promise.withResolvers<void>();
  const released = road().dictate({ text: SENTENCE, after });
  await vi.waitUntil(() => speech().calls.length > 0);
  return { released, answer };
}

test('a dictation is tidied, pasted, stored and timed', async () => {
  const entry = await road().dictate(`Um, ${SENTENCE}`);
  expect(road().pasted).toEqual([SENTENCE]);
  expect(road().history()).toEqual([entry]);
  expect(entry).toMatchObject({
    correctedText: SENTENCE,
    wordCount: 11,
    wpm: 132,
    intent: 'prose',
    appContext: 'other',
  });
  expect(road().bar.payloads('transcript:final')).toEqual([SENTENCE]);
  expect(road().bar.payloads('transcript:language')).toEqual(['en']);
  expect(road().bar.payloads('transcript:insert-result')).toMatchObject([{ ok: true }]);
  expect(dictationState.lastTranscript).toBe(SENTENCE);
  expect(Object.keys(keptTimings().at(-1)?.stages ?? {}).join()).toBe(
    'speech,encode,context,upload,cleanup,deliver',
  );
  expect(pendingDictations()).toBe(0);
});

test('the bar hears that the words are written only once they are', async () => {
  const { peer, bar } = road();
  const before: unknown[] = [];
  peer.always('pasteinto', () => {
    before.push(...bar.payloads('transcript:final'));
    return { ok: false, reason: 'no-focus' };
  });
  await road().dictate(SENTENCE);
  expect(before).toEqual([]);
  const news = ['transcript:final', 'transcript:insert-result'];
  expect(bar.sent.map(({ channel }) => channel).filter((channel) => news.includes(channel))).toEqual(news);
});

test('a sentence that the recogniser left without an end gets one, or arrives as heard where no model answers', async () => {
  const heard = SENTENCE.slice(0, -1);
  const { chat } = road().api.provider;
  road().configure({ correctionMode: 'fast' });
  // A busy machine can miss the second that a model has.
  vi.mocked(correctionBudgetMs).mockReturnValue(20_000);
  chat.always(({ body }) => (body.stream ? SENTENCE : { json: { fixes: [] } }));
  await road().dictate(heard);
  chat.always({ status: 401 });
  await road().dictate(heard);
  expect(road().pasted.map((text) => text.trim())).toEqual([SENTENCE, heard]);
});

test.each([
  [
    'Write to nadia at example dot com about the new plan today.',
    'Write to nadia@example.com about the new plan today.',
  ],
  ['All caps the build is broken again', 'THE BUILD IS BROKEN AGAIN'],
  ['Make this a bullet list: apples, pears, plums', '- Apples\n- Pears\n- Plums'],
  [`${SENTENCE} Thanks for watching!`, SENTENCE],
])('%s', async (heard, typed) => {
  await road().dictate(heard);
  expect(road().pasted).toEqual([typed]);
});

test('a recording without words stores and types nothing, and may be beyond this computer', async () => {
  expect(await road().dictate('[music]')).toBeUndefined();
  expect([road().notices(), road().history()]).toEqual([['Nothing was heard — try again.'], []]);

  vi.mocked(providersNow).mockReturnValue({
    language: null,
    speech: null,
    modelByRole: { agent: '', cleanup: '', planner: '' },
  });
  vi.mocked(somebodySpeaks).mockResolvedValue(true);
  onTestFinished(() =>
    [vi.mocked(providersNow), vi.mocked(somebodySpeaks)].forEach((mock) => mock.mockReset()),
  );
  await road().dictate('[music]');
  expect(road().notices().at(-1)).toContain('set up a speech provider');
});

describe('two dictations in one field', () => {
  const hook = new FakeHook();
  beforeEach(() => startHotkeys(hook));
  afterEach(stopHotkeys);

  test('are set apart by a space, unless the user put the cursor elsewhere in between', async () => {
    // The peer sends no echoes of what is pasted, which the gate would take these keys for.
    const tap = (key: string) => (echoGate.reset(), hook.tap(key));
    const click = () => hook.emit('mousedown', { x: 5, y: 5, button: 1 });
    click();
    await road().dictate('We won the game.');
    await road().dictate('Now we have a party.');
    tap('ctrl');
    await road().dictate('Everybody will come.');
    tap('enter');
    await road().dictate('You bring the cake.');
    click();
    await road().dictate('I call the others.');
    expect(road().pasted).toEqual([
      'We won the game.',
      ' Now we have a party.',
      ' Everybody will come.',
      'You bring the cake.',
      'I call the others.',
    ]);
    expect(road().history()[0]?.correctedText).toBe('I call the others.');
    expect(
      road()
        .history()
        .some(({ correctedText }) => correctedText.startsWith(' ')),
    ).toBe(false);
  });

  test('are set apart by the line break that the second begins with', async () => {
    hook.emit('mousedown', { x: 5, y: 5, button: 1 });
    road().configure({ language: { ...getSettings().language, languages: ['en', 'ar'] } });
    await road().dictate('See you soon.');
    await road().dictate('New paragraph. Thank you for your visit.');
    await road().dictate('New line. Warm regards, Sam');
    await road().dictate('سطر جديد. وصلت الكتب اليوم.');
    expect(road().history()[0]?.correctedText).toBe('وصلت الكتب اليوم.');
    await road().dictate('New line thanks for your help.');
    await road().dictate('New line managers start on Monday.');
    expect(road().pasted).toEqual([
      'See you soon.',
      '\n\nThank you for your visit.',
      '\nWarm regards, Sam',
      '\nوصلت الكتب اليوم.',
      '\nThanks for your help',
      ' New line managers start on Monday.',
    ]);
  });

  test('stay as they are in Chinese and in a terminal', async () => {
    road().configure({ language: { ...getSettings().language, languages: ['zh'] } });
    await road().dictate('我们今天去公园。');
    await road().dictate('然后回家吃饭。');
    road().configure({ language: { ...getSettings().language, languages: ['en'] } });
    road().peer.always('ctx', { ...USUAL_REPLIES.ctx, process: 'WindowsTerminal' });
    await road().dictate('git status');
    await road().dictate('git add .');
    await road().dictate('Npm install dash g serve');
    await road().dictate('Git add dot, enter.');
    await road().dictate('cd dot dot slash src comma');
    expect(road().pasted).toEqual([
      '我们今天去公园。',
      '然后回家吃饭。',
      'git status',
      'git add .',
      'npm install -g serve',
      'git add .',
      'cd ../src,',
    ]);
  });
});

test.each([
  ['es', '¿Vienes mañana a la fiesta de María?'],
  ['fr', 'Tu viens demain à la fête de Marie?'],
] as const)(
  'a question in the pinned language %s stays one, whatever language is reported',
  async (code, text) => {
    setLanguagePin({ code, scope: 'sticky' }, 'a test');
    await road().dictate({ text, fields: { language: 'english' } });
    expect(road().pasted).toEqual([text]);
  },
);

test.each([
  ['كيف حالكم نقطة', 'كيف حالكم.'],
  ['كيف حالكم', 'كيف حالكم؟'],
  ['What time does it open full stop', 'What time does it open.'],
  ['Send me the file question mark', 'Send me the file?'],
  ['yes full stop', 'Yes.'],
  ['On my way full stop', 'On my way.'],
  ['On my way.', 'On my way'],
  ['Can you come on Friday Question Mark?', 'Can you come on Friday?'],
])('a mark that is said holds against what the words suggest: %j', async (spoken, written) => {
  road().configure({ language: { ...getSettings().language, languages: ['en', 'ar'] } });
  await road().dictate(spoken);
  expect(road().pasted).toEqual([written]);
});

test.each([
  ['Mañana vienen todos a la fiesta de María.', 'Mañana vienen todos a la fiesta de María.'],
  ['Leche, pan, huevos, as a checklist.', '- [ ] Leche\n- [ ] Pan\n- [ ] Huevos'],
])('Spanish asks for a list with a full request only: %j', async (spanish, written) => {
  setLanguagePin({ code: 'es', scope: 'sticky' }, 'a test');
  await road().dictate({ text: spanish, fields: { language: 'spanish' } });
  expect(road().pasted).toEqual([written]);
});

test('what was dictated stays out of the log', async () => {
  startLogging();
  onTestFinished(stopLogging);
  road().configure({ language: { ...getSettings().language, translateMode: true } });
  await road().dictate('Translate to French, purple elephants dance tonight.');
  await road().dictate('Write to purple dot elephants at example dot com about it. Thanks for watching!');
  await road().dictate('Please call Zorvik, Z-O-R-V-E-K, about the purple elephants today.');
  await vi.waitUntil(() => fs.readFileSync(getLogPath(), 'utf8').includes('spelled out: 6 letters'));
  expect(fs.readFileSync(getLogPath(), 'utf8')).not.toMatch(/purple.{0,3}elephants|spelled out: Zorvek/i);
});

test('the log tells why a dictation did not arrive, and where a word was changed', async () => {
  startLogging();
  onTestFinished(stopLogging);
  road().peer.always('pasteinto', GARBLED);
  recordRule(lexicon(), 'core vanta', 'Korvanta', { source: 'manual', threshold: 1 });
  await road().dictate('We should send it to core vanta this week.');
  await road().dictate({ status: 503, text: 'Out of machines, sorry' });
  const log = fs.readFileSync(getLogPath(), 'utf8');
  expect(log).toMatch(/\[deliver\] ok: false, .*clipboardOnly: true/);
  expect(log).toContain('[dictation] 8 words, changed in 1 place(s) after they were heard');
  expect(log).toMatch(/\[provider\] 127\.0\.0\.1:\d+ answered 503 .*"Out of machines, sorry"/);
});

test('without insertion at the cursor the text is only copied', async () => {
  road().configure({ autoInsertAtCursor: false });
  await road().dictate(SENTENCE);
  expect([road().pasted, await road().api.host.clipboard.readText()]).toEqual([[], SENTENCE]);
});

test('a snippet arrives exactly as it was written', async () => {
  const expansionText = 'WE ARE OPEN EVERY DAY and the the shop is near?';
  const snippet = { id: 's', triggerPhrase: 'my opening hours', expansionText, createdAt: '' };
  writeData({ ...readData(), snippets: [snippet] });
  await road().dictate('Please tell the new customer my opening hours');
  expect(road().pasted[0]).toContain(expansionText);
  writeData({ ...readData(), snippets: [{ ...snippet, expansionText: 'Mail Sam@Example.com.' }] });
  await road().dictate('My opening hours');
  expect(road().pasted[1]?.trim()).toBe('Mail Sam@Example.com.');
});

test('a language pinned for one dictation outlasts a failure and is spent by a success', async () => {
  setLanguagePin({ code: 'fr', scope: 'once' }, 'a test');
  await road().dictate({ status: 400 });
  expect(getSettings().languagePin).not.toBeNull();
  const french = 'Nous devrions acheter trois nouveaux ordinateurs pour le bureau.';
  await road().dictate({ text: french, fields: { language: 'french' } });
  expect([speech().calls.at(-1)?.fields.language, road().pasted, getSettings().languagePin]).toEqual([
    'fr',
    [french],
    null,
  ]);
});

describe('the last recording again in another language', () => {
  const ARABIC = 'لازم نشتري تلات كمبيوترات جديدة للمكتب الاسبوع ده';

  function again(language: string) {
    speech().always({ text: ARABIC, fields: { language: 'arabic' } });
    const whole = [undefined, undefined, undefined, undefined] as const;
    return road().recording.stop(audioOf(5000), AUDIO_TYPE, 5000, ...whole, language);
  }

  test('is typed although dictation is pinned to the first one', async () => {
    setLanguagePin({ code: 'en', scope: 'sticky' }, 'a test');
    await road().dictate(SENTENCE);
    await again('ar');
    expect([speech().calls.at(-1)?.fields.language, road().pasted[1]?.trim()]).toEqual(['ar', ARABIC]);
  });

  test('is still the note that it was', async () => {
    const notes: string[] = [];
    branch('note', ({ text }) => {
      notes.push(text);
      return {};
    });
    await road().dictate(SENTENCE, () => noteKeyPressed('quick'));
    await again('ar');
    expect([notes, road().pasted]).toEqual([[SENTENCE, ARABIC], []]);
  });
});

const clickOnTheBar = () => {};

test('a click on the bar dictates into the window in front, not into that of the last dictation', async () => {
  road().peer.always('ctx', { ...USUAL_REPLIES.ctx, process: 'WindowsTerminal' });
  await road().dictate('git status');
  road().peer.always('ctx', { ...USUAL_REPLIES.ctx, process: 'Slack' });
  await road().dictate(SENTENCE, clickOnTheBar);
  expect(road().history()).toMatchObject([{ surface: 'chat' }, { surface: 'terminal' }]);
});

test('a click on the bar records nothing for a user who has yet to sign in', async () => {
  forgetCredentials();
  await road().begin(clickOnTheBar);
  expect([mainWindow() !== undefined, road().bar.payloads('recording:cancel').length]).toEqual([true, 1]);
});

test('a spoken request is translated, and the words go in untranslated when that fails', async () => {
  road().configure({ language: { ...getSettings().language, translateMode: true } });
  road().api.provider.chat.next('Bonjour à tous.');
  await road().dictate('Translate to French, good morning everyone.');
  await road().dictate('Translate to French, good morning everyone.');
  expect(road().pasted.map((text) => text.toLowerCase())).toEqual([
    'bonjour à tous.',
    'good morning everyone.',
  ]);
  expect(road().notices()).toEqual(['Could not translate to French.']);
});

describe('the dictionary', () => {
  const HEARD = 'Please send the report to core vanta before the end of the week.';
  const SPELLED = 'Please call Zorvik, Z-O-R-V-E-K, about the new plan today.';
  const knows = (word: string) => lexicon().entries.some(({ canonical }) => canonical === word);

  test('biases the recogniser and mends what it still mishears, and its page hears of that', async () => {
    addTerm('Korvanta');
    createMainWindow();
    recordRule(lexicon(), 'core vanta', 'Korvanta', { source: 'manual', threshold: 1 });
    const entry = await road().dictate(HEARD);
    expect(speech().calls[0]?.fields.prompt).toContain('Korvanta');
    expect(entry?.correctedText).toContain('to Korvanta before');
    expect(entry?.fixes).toMatchObject([{ from: 'core vanta', to: 'Korvanta' }]);
    expect(road().api.host.windows.named('main-window')?.payloads('lexicon:changed')).toHaveLength(1);

    road().configure({ personalDictionary: false });
    expect((await road().dictate(HEARD))?.correctedText).toBe(HEARD);
    expect(speech().calls.at(-1)?.fields.prompt ?? '').not.toContain('Korvanta');
  });

  test('learns a word that was spelled out, but nothing at all in incognito', async () => {
    road().configure({ learnFromDictation: true, dictionaryGuessing: true });
    const before = structuredClone(lexicon());
    setIncognito(true);
    await road().dictate(SPELLED);
    setIncognito(false);
    expect(lexicon()).toEqual(before);
    await road().dictate(SPELLED);
    expect([road().pasted[0], knows('Zorvek')]).toEqual([expect.stringContaining('Zorvek'), true]);
  });
});

describe('while the recording is transcribed', () => {
  test('a cancel leaves nothing typed, stored or kept', async () => {
    const { released } = await releaseAndStall();
    await road().recording.cancel();
    expect(await released).toBeUndefined();
    expect([road().pasted, road().history(), road().notices(), pendingDictations()]).toEqual([[], [], [], 0]);
  });

  test('a reset lets the words arrive', async () => {
    const { released, answer } = await releaseAndStall();
    resetDictationState('a test');
    answer();
    await released;
    expect(road().pasted).toEqual([SENTENCE]);
  });

  test('a moment of incognito keeps the dictation out of the history', async () => {
    const { released, answer } = await releaseAndStall();
    setIncognito(true);
    setIncognito(false);
    answer();
    await released;
    expect([road().pasted, road().history()]).toEqual([[SENTENCE], []]);
  });
});

test('what is spoken into a password box arrives there and is not stored', async () => {
  road().peer.always('field', { ...USUAL_REPLIES.field, isPassword: true });
  speech().always('Blue Harbour');
  await road().begin();
  await dictationState.pendingCapture;
  await road().finish();
  expect([road().pasted, road().history()]).toEqual([['Blue Harbour'], []]);
});

test('a refused sign-in opens the settings, and the audio is not kept', async () => {
  await road().begin();
  forgetCredentials();
  await road().finish();
  expect(road().bar.payloads('transcript:insert-result')).toMatchObject([
    { ok: false, error: road().notices()[0] },
  ]);
  expect([mainWindow() !== undefined, pendingDictations()]).toEqual([true, 0]);
});

test('what a page of the program recorded is left to that page, which hears of no typing', async () => {
  createMainWindow();
  const page = road().api.host.windows.named('main-window');
  if (!page) throw new Error('There is no main window.');
  const { recording } = road().api.host.openPage(page);
  speech().always(SENTENCE);
  await recording.setActive(true);
  await recording.stop(audioOf(5000), AUDIO_TYPE, 5000);
  expect(page.payloads('transcript:final')).toEqual([SENTENCE]);
  expect([road().pasted, page.payloads('transcript:insert-result')]).toEqual([[], []]);
});

test('a live preview stands in for a transcription that fails', async () => {
  await road().begin();
  await road().finish(audioOf(5000), AUDIO_TYPE, 5000, SENTENCE);
  expect([road().pasted, pendingDictations()]).toEqual([[SENTENCE], 1]);
  expect(road().notices()).toEqual([expect.stringContaining('Delivered from the live preview — offline.')]);
});

test.each([
  [{ status: 400 }, / — the transcription service rejected the recording\.$/],
  [{ status: 402, json: { error: { message: 'Insufficient credit' } } }, / — \S.*[^.]\.$/],
])('why a preview had to do is told in one sentence: %o', async (answer, sentence) => {
  setIncognito(true);
  speech().always(answer);
  await road().begin();
  await road().finish(audioOf(5000), AUDIO_TYPE, 5000, SENTENCE);
  expect(road().notices()).toEqual([expect.stringMatching(sentence)]);
});

test('no live preview is uploaded for a user who keeps their voice on this computer', async () => {
  speech().always(SENTENCE);
  expect(await road().recording.live(audioOf(2000), AUDIO_TYPE)).toBe(SENTENCE);
  road().configure({ transcription: 'local' });
  expect([await road().recording.live(audioOf(2000), AUDIO_TYPE), speech().calls.length]).toEqual(['', 1]);
});

describe('spoken branches', () => {
  const ALL: BranchName[] = [
    'note',
    'meeting',
    'commandMode',
    'voiceCoding',
    'song',
    'readerControl',
    'readAloud',
    'voiceAction',
  ];

  function listenToAll(): string[] {
    const asked: string[] = [];
    for (const name of ALL.toReversed()) branch(name, () => void asked.push(name));
    return asked;
  }

  test('are asked in order, and only where they apply', async () => {
    const asked = listenToAll();
    await road().dictate(SENTENCE);
    expect(asked.splice(0)).toEqual([
      'meeting',
      'voiceCoding',
      'song',
      'readerControl',
      'readAloud',
      'voiceAction',
    ]);

    await road().dictate(SENTENCE, () => noteKeyPressed('quick'));
    expect(asked.splice(0)[0]).toBe('note');

    road().peer.always('ctx', { ...USUAL_REPLIES.ctx, process: 'WindowsTerminal' });
    await road().dictate('git status');
    expect(asked).toEqual(['meeting', 'voiceCoding']);
  });

  test('command mode is given the selection, and is ordinary dictation without one', async () => {
    branch('commandMode', (dictation) => ({
      entry: dictation.storeEntry(
        { rawText: dictation.text, correctedText: dictation.selection, intent: 'command' },
        'save',
      ),
    }));
    await road().dictate(SENTENCE, startCommandDictation);
    road().peer.always('copy', () =>
      road()
        .api.host.clipboard.writeText('two words')
        .then(() => ({ ok: true })),
    );
    const entry = await road().dictate('Make it shorter.', startCommandDictation);
    expect([road().pasted, entry]).toMatchObject([[SENTENCE], { correctedText: 'two words', wordCount: 2 }]);
  });

  test('a request for feedback opens the card and types nothing, where somebody would read it', async () => {
    const isOpen = () => road().api.host.windows.named('feedback') !== undefined;
    await road().dictate('Send feedback.');
    expect([road().pasted.splice(0), isOpen()]).toEqual([['Send feedback.'], false]);
    vi.stubEnv('DORVANE_API_ORIGIN', apiOrigin());
    await road().dictate('Send feedback.');
    expect([road().pasted, isOpen()]).toEqual([[], true]);
  });

  test('an action after the words runs once they are in, and its outcome joins their entry', async () => {
    const run = async () => ({ ok: false, error: `${road().pasted.length} paste came first` });
    branch('voiceAction', (dictation) => {
      dictation.continueWith(SENTENCE);
      dictation.deferredAction = { kind: 'keys', label: 'Send', run };
      return undefined;
    });
    await road().dictate(`${SENTENCE} Send it.`);
    expect(road().history()).toMatchObject([
      { correctedText: SENTENCE, action: { label: 'Send', ok: false } },
    ]);
    const [status] = road().bar.payloads('transcript:status').slice(-1);
    expect(status).toMatchObject({
      phase: 'failed',
      text: { values: { reason: { text: '1 paste came first' } } },
    });
  });

  test('one that throws costs the user no words', async () => {
    branch('song', () => Promise.reject(new Error('a fault')));
    await road().dictate(SENTENCE);
    expect([road().notices(), pendingDictations()]).toEqual([
      ['Still working on that one — your recording is safe.'],
      1,
    ]);
  });
});
