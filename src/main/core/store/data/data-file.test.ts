import fs from 'node:fs';
import { afterEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import {
  failingWith,
  fileJson,
  fileText,
  putFile,
  setAsideNames,
} from '../../../../../test/support/data-folder.ts';
import { holdFiles } from '../../../../../test/support/failing-disk.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { transcript } from '../../../../../test/support/dictation/transcripts.ts';
import { platform } from '../../../../platform/current.ts';
import { flushDataNow, readData, writeData } from './data-file.ts';
import { dataPath } from '../data-folder.ts';
import { historyArchiver, onTranscriptSaved, updateTranscript, upsertTranscript } from './history.ts';
import { setIncognito } from '../incognito.ts';
import { type LexiconPasses, lexiconPasses, readLexicon } from './lexicon.ts';
import { markAiReviewed, markLegacyUnmuted, needsAiReview, needsLegacyUnmute } from './markers.ts';

useFakeHost();
afterEach(flushDataNow);

const FILE = 'flow-data.json';
const BACKUP = 'flow-data.json.bak';
const ids = () => readData().transcripts.map(({ id }) => id);
const history = (length: number) => Array.from({ length }, (_, index) => transcript(`old-${index}`));

describe('the file', () => {
  test('a burst of changes becomes one background write, and the first version the backup until something is deleted', async () => {
    writeData({ ...readData(), transcripts: history(450) });
    upsertTranscript(transcript('new'));
    await expect.poll(() => fileJson(FILE)).toEqual(readData());
    expect(fileText(FILE)).not.toContain('\n');
    expect(fileJson(BACKUP)).toMatchObject({ transcripts: [], dictionary: [{ term: 'Dorvane' }] });
    writeData({ ...readData(), transcripts: [transcript('kept')] });
    await expect.poll(() => fileJson(BACKUP)).toMatchObject({ transcripts: [{ id: 'kept' }] });
  });

  test('an outside edit is read in its normal form; an unchanged file is not read again', () => {
    readData();
    putFile(FILE, { transcripts: [null, transcript('edited')], profile: { fullName: 'Mona' }, stray: 1 });
    expect(ids()).toEqual(['edited']);
    expect(readData()).toMatchObject({ snippets: [], profile: { fullName: 'Mona', people: [] } });
    expect(readData()).not.toHaveProperty('stray');
    expect(readData()).toBe(readData());
  });

  test.for(['{"transcripts": [{"id": "ha', '', 'null', '[]', '{"transcripts": 5}'])(
    '%j is set aside and the backup used',
    (damaged) => {
      putFile(BACKUP, { transcripts: [transcript('kept')] });
      putFile(FILE, damaged);
      upsertTranscript(transcript('new'));
      flushDataNow();
      expect(fileJson(FILE)).toMatchObject({ transcripts: [{ id: 'new' }, { id: 'kept' }] });
      expect(fileJson(BACKUP)).toMatchObject({ transcripts: [{ id: 'kept' }] });
      expect(setAsideNames(FILE).map(fileText)).toEqual([damaged]);
    },
  );

  test('one-time chores are remembered across a fresh read', () => {
    markAiReviewed();
    expect([needsAiReview(), needsLegacyUnmute()]).toEqual([false, true]);
    markLegacyUnmuted();
    flushDataNow();
    putFile(FILE, `${fileText(FILE)}\n`);
    expect([needsAiReview(), needsLegacyUnmute()]).toEqual([false, false]);
  });

  test('a missing file comes back from the backup; two damaged ones are both kept', () => {
    putFile(BACKUP, { transcripts: [transcript('kept')] });
    expect(ids()).toEqual(['kept']);
    putFile(FILE, 'first');
    putFile(BACKUP, 'second');
    expect(ids()).toEqual([]);
    expect([...setAsideNames(FILE), ...setAsideNames(BACKUP)].map(fileText)).toEqual(['first', 'second']);
  });

  test('what the program knows is written again when its folder was deleted', () => {
    upsertTranscript(transcript('kept'));
    flushDataNow();
    fs.rmSync(dataPath(), { recursive: true });
    upsertTranscript(transcript('new'));
    flushDataNow();
    expect(fileJson(FILE)).toMatchObject({ transcripts: [{ id: 'new' }, { id: 'kept' }] });
  });

  test('what happens while the file cannot be read goes on top of what it holds', () => {
    putFile(FILE, {
      transcripts: [transcript('precious'), transcript('old')],
      learning: { fixesApplied: 5 },
      profile: { fullName: 'Nora' },
    });
    const free = holdFiles((file) => file === dataPath(FILE));
    upsertTranscript(transcript('new'));
    const data = readData();
    data.learning.fixesApplied++;
    writeData(data);
    flushDataNow();
    free();
    flushDataNow();
    expect(fileJson(FILE)).toMatchObject({
      transcripts: [{ id: 'new' }, { id: 'precious' }, { id: 'old' }],
      learning: { fixesApplied: 6 },
      profile: { fullName: 'Nora' },
    });
    expect(setAsideNames(FILE)).toEqual([]);
  });

  test.for([
    ['for a while', false],
    ['since the program began', true],
  ] as const)(
    'what changed in a file that was held %s is there after the next start',
    async ([, sinceStart]) => {
      const restart = async () => {
        vi.resetModules();
        const { setPlatform } = await import('../../../../platform/current.ts');
        setPlatform(host);
        return { ...(await import('./data-file.ts')), ...(await import('./history.ts')) };
      };
      const host = platform();
      putFile(FILE, {
        transcripts: [transcript('gone'), transcript('old')],
        learning: { fixesApplied: 5 },
      });
      if (!sinceStart) readData();
      const free = holdFiles((file) => file === dataPath(FILE));
      const data = readData();
      writeData({ ...data, transcripts: data.transcripts.filter(({ id }) => id !== 'gone') });
      upsertTranscript(transcript('first'));

      flushDataNow();
      const locked = await restart();
      expect(locked.readData().transcripts).toMatchObject([
        { id: 'first' },
        ...(sinceStart ? [] : [{ id: 'old' }]),
      ]);
      locked.upsertTranscript(transcript('second'));
      locked.flushDataNow();
      free();
      const freed = await restart();
      freed.readData();
      freed.flushDataNow();
      const kept = sinceStart ? ['second', 'first', 'gone', 'old'] : ['second', 'first', 'old'];
      expect(fileJson(FILE)).toMatchObject({
        transcripts: kept.map((id) => ({ id })),
        learning: { fixesApplied: 5 },
      });
      expect(fs.existsSync(dataPath(`${FILE}.late`))).toBe(false);
    },
  );

  test.for([true, false])('a failed background write is made up for (quitting: %s)', async (quitting) => {
    const lines = consoleLines();
    vi.spyOn(fs.promises, 'writeFile').mockImplementationOnce(async (file) => {
      fs.writeFileSync(file as string, '{"half');
      failingWith('ENOSPC')();
    });
    upsertTranscript(transcript('new'));
    await expect.poll(() => lines.join()).toContain('[store] could not save the data file:');
    expect(fs.existsSync(dataPath(`${FILE}.tmp`))).toBe(false);
    if (quitting) flushDataNow();
    await expect.poll(() => fileJson(FILE)).toMatchObject({ transcripts: [{ id: 'new' }] });
  });

  test.for([true, false])('a change during a background write is saved (quitting: %s)', async (quitting) => {
    const { writeFile } = fs.promises;
    const write = vi.spyOn(fs.promises, 'writeFile').mockImplementationOnce(async (...args) => {
      await writeFile(...args);
      upsertTranscript(transcript('later'));
      if (quitting) flushDataNow();
    });
    upsertTranscript(transcript('earlier'));
    await expect
      .poll(() => ids().length === 2 && !fs.existsSync(dataPath(`${FILE}.tmp`)) && fileJson(FILE))
      .toMatchObject({ transcripts: [{ id: 'later' }, { id: 'earlier' }] });
    expect(write).toHaveBeenCalledTimes(quitting ? 1 : 2);
  });
});

describe('the history', () => {
  test('an entry stored again replaces the earlier one; incognito adds none but may change one', () => {
    const saved: string[] = [];
    onTestFinished(onTranscriptSaved(({ id }) => saved.push(id)));
    for (const id of ['one', 'two', 'one']) upsertTranscript(transcript(id));
    setIncognito(true);
    upsertTranscript(transcript('secret'));
    updateTranscript('two', { correctedText: 'Edited.' });
    setIncognito(false);
    expect(readData().transcripts).toMatchObject([{ id: 'one' }, { id: 'two', correctedText: 'Edited.' }]);
    expect(updateTranscript('unknown', {})).toBeUndefined();
    expect(saved).toEqual(['one', 'two', 'one', 'two']);
  });

  test('what leaves a full history is kept as totals', () => {
    const timestamp = new Date(2025, 2, 5, 0, 30).toISOString();
    const leaving = [
      transcript('short', { wordCount: 5, wpm: 120, timestamp }),
      transcript('long', { wordCount: 20, wpm: 150, timestamp }),
      transcript('undated', { timestamp: '?' }),
    ];
    putFile(FILE, { transcripts: [...history(1499), ...leaving] });
    upsertTranscript(transcript('new'));
    expect(ids()).toHaveLength(1500);
    expect(readData().retired).toEqual({
      words: 27,
      count: 3,
      wpmSum: 150,
      wpmCount: 1,
      days: ['2025-03-05'],
    });
  });

  test('old entries wait for the archiver, up to twice the limit', () => {
    const lines = consoleLines();
    const archive = vi.fn();
    onTestFinished(historyArchiver.fill(() => ({ isArchived: (id) => id === 'old-2000', archive })));
    putFile(FILE, { transcripts: history(3001) });
    upsertTranscript(transcript('new'));
    expect([ids().length, ids().at(-1), ids().includes('old-2000')]).toEqual([3000, 'old-2999', false]);
    expect(archive.mock.lastCall?.[0]).toHaveLength(1501);
    expect(lines[0]).toContain('the index has not confirmed 1 old transcript(s)');
    expect(archive.mock.lastCall?.[0].at(-1), 'what had to leave still waits for it').toMatchObject({
      id: 'old-3000',
    });
  });
});

describe('the lexicon', () => {
  const NO_PASSES: LexiconPasses = {
    joinTwins: () => 0,
    seedLockedBrands: () => 0,
    seedTermLibrary: () => ({ rules: 0 }),
    demoteDictationLearned: () => [],
    pruneInferredRules: () => [],
    pruneOrdinaryVariants: () => [],
    pruneStaleCandidates: () => [],
    syncProfileEntries: () => {},
  };
  const entry = (id: string, source: string, locked = false) => ({
    id,
    canonical: id,
    source,
    locked,
    variants: ['heard'],
  });

  test('is purged of what the user never typed, once', () => {
    const rule = (id: string, source: string, entryId?: string) => ({ id, source, entryId, confirmed: true });
    putFile(FILE, {
      lexicon: [entry('Typed', 'manual'), entry('Mined', 'learned'), entry('Pinned', 'learned', true)],
      rules: [rule('kept', 'edit', 'Typed'), rule('orphan', 'edit', 'Mined'), rule('guess', 'learned')],
      candidates: [{ id: 'maybe' }],
    });
    expect(readLexicon()).toMatchObject({
      entries: [{ id: 'Typed', variants: [] }, { id: 'Pinned' }],
      rules: [{ id: 'kept' }],
      candidates: [],
    });
    expect(readData().dictionary).toMatchObject([
      { term: 'Typed', source: 'manual', favorite: false },
      { term: 'Pinned', source: 'ai_learned', favorite: true },
    ]);
    flushDataNow();
    putFile(FILE, { ...readData(), lexicon: [entry('Mined', 'learned')] });
    expect(readLexicon().entries).toHaveLength(1);
  });

  test('is not filled anew while the file and its backup are held', () => {
    for (const name of [FILE, BACKUP])
      putFile(name, {
        purgedLearnedAt: '2025-01-01',
        lexicon: [{ ...entry('1', 'library'), canonical: 'GitHub' }],
      });
    onTestFinished(
      lexiconPasses.fill({
        ...NO_PASSES,
        seedLockedBrands({ entries }) {
          if (entries.some(({ canonical }) => canonical === 'GitHub')) return 0;
          return entries.push({ ...entry(crypto.randomUUID(), 'library'), canonical: 'GitHub' } as never);
        },
      }),
    );
    const free = holdFiles((file) => file.startsWith(dataPath(FILE)) && !file.endsWith('.late'));
    readLexicon();
    upsertTranscript(transcript('new'));
    flushDataNow();
    free();
    flushDataNow();
    expect(readLexicon().entries).toHaveLength(1);
    expect(fileJson(FILE)).toMatchObject({ transcripts: [{ id: 'new' }], lexicon: [{ id: '1' }] });
  });

  test('what a pass drops is logged and saved', () => {
    const lines = consoleLines();
    const rules = [1, 9, 4, 2].map((applied) => ({ from: 'a', to: 'b', applied }));
    putFile(FILE, { purgedLearnedAt: '2025-01-01', rules });
    onTestFinished(
      lexiconPasses.fill({
        ...NO_PASSES,
        pruneInferredRules(state) {
          const dropped = state.rules;
          state.rules = [];
          return dropped;
        },
      }),
    );
    readLexicon();
    flushDataNow();
    expect(fileJson(FILE)).toMatchObject({ rules: [] });
    expect(lines).toEqual([
      expect.stringMatching(/dropped 4 inferred .* worst: "a" -> "b" \(9x\), .*\(4x\), .*\(2x\)$/),
    ]);
  });
});
