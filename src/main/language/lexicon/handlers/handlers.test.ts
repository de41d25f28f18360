import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { fileJson, putFile } from '../../../../../test/support/data-folder.ts';
import { holdFiles } from '../../../../../test/support/failing-disk.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { lexiconOf, MINED } from '../../../../../test/support/dictation/lexicon.ts';
import { transcript } from '../../../../../test/support/dictation/transcripts.ts';
import type { AppData } from '../../../../shared/data/app-data.ts';
import type { PageBridge } from '../../../../shared/bridge/contract.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { flushDataNow, readData, writeData } from '../../../core/store/data/data-file.ts';
import { upsertTranscript } from '../../../core/store/data/history.ts';
import { setIncognito } from '../../../core/store/incognito.ts';
import { setSettings } from '../../../core/store/settings.ts';
import { createMainWindow } from '../../../core/windows/main-window.ts';
import { captureCorrection } from '../../../core/telemetry/correction-pairs.ts';
import { noteImprovedCorrection } from '../../../core/telemetry/improvement/hooks.ts';
import { noteDictationEdited } from '../../../core/telemetry/signals/signals.ts';
import { applyLexicon } from '../apply/apply-lexicon.ts';
import { learnFromText } from '../learn/from-text.ts';
import { lexicon, reloadLexicon } from '../loaded.ts';
import { findEntry, upsertEntry } from '../records/entries.ts';
import { registerLexicon, sweepDictionary } from '../register.ts';
import { removeWord } from './dictionary.ts';
import { changeSnippets } from './snippets.ts';

vi.mock('../../../core/telemetry/correction-pairs.ts', { spy: true });
vi.mock('../../../core/telemetry/improvement/hooks.ts', { spy: true });
vi.mock('../../../core/telemetry/signals/signals.ts', { spy: true });

const FILE = 'flow-data.json';
const host = useFakeHost();
let page: PageBridge;

beforeEach(() => {
  registerLexicon();
  createMainWindow();
  page = host().openPage(host().windows.named('main-window'));
});

const idOf = (spelling: string) => findEntry(lexicon(), spelling)?.id ?? '';
const ruleOf = (heard: string) => lexicon().rules.find(({ from }) => from === heard)?.id ?? '';

/** What the dictionary makes of a text once it has been loaded again. */
async function afterReload(text: string): Promise<string> {
  reloadLexicon();
  return (await page.lexicon.preview(text)).text;
}

describe('the dictionary', () => {
  test('a typed word and its typed misspelling survive a load, until the misspelling is blocked', async () => {
    await page.lexicon.add(' Kubernetes ');
    await page.lexicon.addVariant(idOf('Kubernetes'), ' Coober Netties ');
    expect(await afterReload('coober netties')).toBe('Kubernetes');
    expect(findEntry(lexicon(), 'Kubernetes')).toMatchObject({ source: 'manual', locked: true });
    await page.lexicon.blockVariant(idOf('Kubernetes'), 'coober netties');
    expect(await afterReload('coober netties')).toBe('coober netties');
  });

  test('a typed misspelling is put right, however ordinary, also after the sweep and forgetting', async () => {
    const typed = { 'Jon Smyth': 'John Smith', Inkomtax: 'income tax', Notion: 'Ocean', Mueller: 'miller' };
    for (const [term, misspelling] of Object.entries(typed)) {
      await page.lexicon.add(term);
      await page.lexicon.update(idOf(term), { autoFix: false });
      await page.lexicon.addVariant(idOf(term), misspelling);
    }
    await page.lexicon.add('Clodette');
    await page.lexicon.addVariant(idOf('Clodette'), 'clode');
    await page.lexicon.teach('baker', 'Bakkar');
    await page.lexicon.teach('Adam Green', 'Adem Greene');
    await sweepDictionary();
    await page.lexicon.forgetLearned();
    expect(await afterReload('I met John Smith, the miller and baker, about income tax and clode.')).toBe(
      'I met Jon Smyth, the Mueller and Bakkar, about Inkomtax and Clodette.',
    );
    expect(ruleOf('baker')).not.toBe('');
    expect(await afterReload('The ocean and John are fine, Adam Green and Adam Brown too.')).toBe(
      'The Notion and John are fine, Adem Greene and Adam Brown too.',
    );
  });

  test.each([
    ['sea plus plus', 'C++'],
    ['apple', 'Apple'],
    ['my address', '12 Main Street, Zorvek, 55555'],
    ['one two three four five', 'Plamun'],
  ])('the taught fix of %j is written as it was typed: %j', async (heard, meant) => {
    await page.lexicon.teach(heard, meant);
    await sweepDictionary();
    expect(await afterReload(`Take ${heard} there, not vitamin C.`)).toBe(
      `Take ${meant} there, not vitamin C.`,
    );
  });

  test('what is taught while the dictionary is held at the start joins the words that it has', async () => {
    const { entries } = lexiconOf(['Zorvek', 'Zaytuna']);
    const files = [FILE, `${FILE}.bak`];
    for (const file of files) putFile(file, { lexicon: entries, purgedLearnedAt: 'once' });
    const free = holdFiles((file) => files.some((name) => file === dataPath(name)));
    await page.lexicon.add('Zaytuna');
    free();
    flushDataNow();
    await page.lexicon.add('Fairouza');
    flushDataNow();
    const { lexicon: stored } = fileJson(FILE) as AppData;
    const words = ['Fairouza', 'Zorvek', 'Zaytuna'];
    expect(stored.map(({ canonical }) => canonical).filter((word) => words.includes(word))).toEqual(words);
  });

  test('a rename reaches the rules, a blank one is ignored, and a deletion takes the rules with it', async () => {
    await page.lexicon.teach('zorveck', 'Zorvek');
    const id = idOf('Zorvek');
    await page.lexicon.update(id, { canonical: ' Sorvek ' });
    await page.dictionary.edit(id, '  ');
    await page.lexicon.update(id, JSON.parse('{ "autoFix": "false", "kind": 7, "hits": 99 }'));
    expect(findEntry(lexicon(), 'Sorvek')).toMatchObject({ autoFix: true, kind: 'name', hits: 1 });
    expect(await afterReload('zorveck')).toBe('Sorvek');
    await page.dictionary.delete(id);
    expect(await afterReload('zorveck')).toBe('zorveck');
  });

  test('a deleted rule is not seeded again, and a confirmed guess fires', async () => {
    upsertEntry(lexicon(), 'Zorvek', MINED);
    applyLexicon('zorveck', lexicon());
    await page.lexicon.confirmRule(ruleOf('zorveck'), true);
    await page.lexicon.forgetLearned();
    expect(await afterReload('zorveck versel clode')).toBe('Zorvek Vercel Claude');
    for (const heard of ['versel', 'clode']) await page.lexicon.deleteRule(ruleOf(heard));
    expect(await afterReload('zorveck versel clode')).toBe('Zorvek versel clode');
  });

  test('a built-in rule on an everyday word goes shortly after the start, and no load brings it back', async () => {
    await sweepDictionary();
    const { length } = lexicon().rules;
    expect(await afterReload('The cat clawed my arm')).toBe('The cat clawed my arm');
    expect(lexicon().rules).toHaveLength(length);
    // Though "GitHub" is an everyday word as well, it is still put right, and says so.
    expect(findEntry(lexicon(), 'GitHub')?.autoFix).toBe(true);
  });

  test('a first launch has the built-in fixes, and a preview or a trial changes nothing', async () => {
    const before = await page.lexicon.snapshot();
    expect((await page.lexicon.preview('versel')).text).toBe('Vercel');
    const canHear = (heard: string) => page.lexicon.canHear(heard, 'Dorvane');
    const heard = ['dorvain', 'Dörding', 'Dorming', 'Dore thing', 'Dirty', 'door thing', 'Darwin', ''];
    expect(await Promise.all(heard.map(canHear))).toEqual([
      true,
      true,
      true,
      true,
      false,
      false,
      false,
      false,
    ]);
    const numbers = ['2,5', '٢٫٥', '25%', '5 dogs', 'two point five', 'خمسة', 'اثنين ونصف'];
    expect(await Promise.all(numbers.map(canHear))).toEqual(numbers.map(() => false));
    // "A course", "the courses", "two courses", "their course" and "with two courses" mean what they say.
    const arabic = ['دورة', 'الدورات', 'دورتين', 'دورتهم', 'بدورتين'];
    expect(await Promise.all(arabic.map(canHear))).toEqual(arabic.map(() => false));
    const alike = ['دورفان', 'دور فان', 'دورفين', 'دوروين', 'Durban'];
    expect(await Promise.all(alike.map(canHear))).toEqual(alike.map(() => true));
    const unlike = ['عايز', 'برتقال', 'فنجان', 'دبي', 'Dubai', 'Berlin'];
    expect(await Promise.all(unlike.map(canHear))).toEqual(unlike.map(() => false));
    expect(await page.lexicon.snapshot()).toEqual(before);
  });

  test('what came with the program stays deleted, until it is brought back, and switches stay as they were left', async () => {
    await page.lexicon.setProfile({ fullName: 'Grace Plamun', company: 'Zorvek' });
    await page.lexicon.update(idOf('Zorvek'), { autoFix: false, locked: false });
    await page.lexicon.update(idOf('Groq'), { locked: false });
    const bringBack = removeWord('Vercel');
    await sweepDictionary();
    expect(await afterReload('versel')).toBe('versel');
    expect(findEntry(lexicon(), 'Vercel')).toBeUndefined();
    expect(findEntry(lexicon(), 'Grace')).toMatchObject({ locked: true });
    expect(findEntry(lexicon(), 'Zorvek')).toMatchObject({ autoFix: false, locked: false });
    expect(findEntry(lexicon(), 'Groq')).toMatchObject({ locked: false });

    bringBack?.();
    expect(await afterReload('versel')).toBe('Vercel');
    await page.dictionary.clear();
    expect(await afterReload('versel clode')).toBe('versel clode');
    expect(findEntry(lexicon(), 'Vercel')).toBeUndefined();
  });

  test('an approved candidate is pinned, and a rejected one is not mined again', async () => {
    const mine = () => learnFromText(lexicon(), 'ask Zorvek and Plamün');
    mine();
    const [second, first] = lexicon().candidates;
    await page.lexicon.approve(first?.id ?? '');
    await page.lexicon.reject(second?.id ?? '');
    mine();
    expect(lexicon().candidates).toEqual([]);
    expect(findEntry(lexicon(), 'Zorvek')).toMatchObject({ source: 'manual', locked: true });
  });

  test('forgetting keeps what the user vouched for; clearing keeps only the profile', async () => {
    await page.lexicon.setProfile({ fullName: 'Nadia' });
    await page.lexicon.teach('plamon', 'Plamun');
    upsertEntry(lexicon(), 'Zorvek', MINED);
    applyLexicon('zorveck', lexicon());
    expect(await page.lexicon.learned()).toMatchObject({
      entries: [{ canonical: 'Zorvek', variants: 0 }],
      rules: [{ from: 'zorveck' }],
    });
    await page.lexicon.forgetLearned();
    expect(await page.lexicon.learned()).toEqual({ entries: [], rules: [], variantCount: 0 });
    expect(await afterReload('plamon')).toBe('Plamun');

    const pushed = new Promise<void>((resolve) => page.lexicon.onChanged(resolve));
    expect(await page.dictionary.clear()).toEqual([]);
    await pushed;
    expect(await page.lexicon.snapshot()).toMatchObject({
      entries: [],
      rules: [],
      profile: { fullName: 'Nadia' },
    });
  });
});

describe('an edited transcript', () => {
  beforeEach(() => upsertTranscript(transcript('one', { correctedText: 'Ask zorveck today.' })));

  test('teaches a rule and is stored, whatever the collectors do', async () => {
    const fail = () => JSON.parse('{');
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    vi.mocked(captureCorrection).mockImplementationOnce(fail);
    vi.mocked(noteImprovedCorrection).mockImplementationOnce(fail);
    expect((await page.lexicon.learnFromEdit('one', 'Ask Zorvek today.')).learned).toEqual([
      'zorveck -> Zorvek',
    ]);
    expect(noteDictationEdited).toHaveBeenCalledWith('Ask zorveck today.', 'Ask Zorvek today.', 1);
    flushDataNow();
    expect(fileJson('flow-data.json')).toMatchObject({
      rules: expect.arrayContaining([
        expect.objectContaining({ from: 'zorveck', confirmed: true, source: 'edit' }),
      ]),
      transcripts: [{ correctedText: 'Ask Zorvek today.' }],
    });
  });

  test.each([
    ['Miller', 'Moeller'],
    ['clawed', 'Clawd'],
  ])('teaches a fix for the everyday word %j that outlasts the sweep', async (heard, meant) => {
    upsertTranscript(transcript('two', { correctedText: `Ask ${heard} today.` }));
    expect((await page.lexicon.learnFromEdit('two', `Ask ${meant} today.`)).learned).toHaveLength(1);
    await sweepDictionary();
    expect(await afterReload(`Ask ${heard} today.`)).toBe(`Ask ${meant} today.`);
  });

  test('teaches nothing in incognito or with learning from edits off, and an unknown one is ignored', async () => {
    expect((await page.lexicon.learnFromEdit('two', 'Ask Plamun today.')).learned).toEqual([]);
    setIncognito(true);
    onTestFinished(() => void setIncognito(false));
    expect((await page.lexicon.learnFromEdit('one', 'Ask Plamun today.')).learned).toEqual([]);
    setIncognito(false);
    setSettings({ learnFromEdits: false });
    expect((await page.lexicon.learnFromEdit('one', 'Ask Zorvek today.')).learned).toEqual([]);
    expect(await page.history.list()).toMatchObject([{ correctedText: 'Ask Zorvek today.' }]);
  });
});

test('snippets are stored as given, newest first', async () => {
  const [added, first] = await page.snippets.add(' my link ', '\n  text ');
  expect(added).toMatchObject({ triggerPhrase: ' my link ', expansionText: '\n  text ' });
  await expect(page.snippets.add('My link.', 'other')).rejects.toThrow('already');
  await page.snippets.edit(added?.id ?? '', 'link', 'new');
  expect(await page.snippets.delete(first?.id ?? '')).toEqual([
    { ...added, triggerPhrase: 'link', expansionText: 'new' },
  ]);
  await expect(page.snippets.edit(first?.id ?? '', 'link', 'newer')).rejects.toThrow('has been deleted');
});

test('of two snippets stored with one phrase, each can be edited', async () => {
  const stored = ['newer', 'older'].map((id) => ({
    id,
    triggerPhrase: 'my link',
    expansionText: id,
    createdAt: '',
  }));
  changeSnippets(() => stored);
  await page.snippets.edit('older', 'my link', 'text');
  const edited = await page.snippets.edit('older', 'old link', 'text');
  expect(edited.map(({ triggerPhrase }) => triggerPhrase)).toEqual(['my link', 'old link']);
  await expect(page.snippets.edit('older', 'my link', 'text')).rejects.toThrow('already');
});

test('the statistics add retired totals to the history, and a streak survives a day not yet used', async () => {
  vi.setSystemTime(new Date(2025, 2, 10, 9));
  onTestFinished(() => void vi.useRealTimers());
  const on = (day: number) => new Date(2025, 2, day, 23).toISOString();
  const retired = { words: 100, count: 4, wpmSum: 120, wpmCount: 1, days: ['2025-03-07', '2025-03-05'] };
  const transcripts = [
    transcript('a', { timestamp: on(9), wordCount: 10, wpm: 101 }),
    transcript('b', { timestamp: on(8), wordCount: 7, wpm: 300 }),
  ];
  writeData(Object.assign(readData(), { retired, transcripts }));
  expect(await page.stats.get()).toEqual({
    totalWords: 117,
    totalTranscripts: 6,
    averageWpm: 111,
    dayStreak: 3,
    transcriptsToday: [],
  });
});
