// Whatever is kept is found by somebody who spells it otherwise, and only that.
import { expect, test } from 'vitest';
import { putFile } from '../../../test/support/agent/files.ts';
import { transcript } from '../../../test/support/dictation/transcripts.ts';
import { lexiconOf } from '../../../test/support/dictation/lexicon.ts';
import { useFakeHost } from '../../../test/support/fake-host/use-fake-host.ts';
import { pickName } from '../../shared/chats/words.ts';
import { searchFiles } from '../abilities/files/browsing/search.ts';
import { describeSearch, searchKnowledge } from '../abilities/folders/search/search.ts';
import { createFolder, findFolder, listFolders } from '../abilities/folders/store/folders.ts';
import { addText } from '../abilities/folders/store/items.ts';
import { searchDictations } from '../assistant/team/claude/searches.ts';
import { homeFolder } from '../core/files/known-folders.ts';
import { applyLexicon } from '../language/lexicon/apply/apply-lexicon.ts';
import { namedPeople } from '../personal/index/question/named-people.ts';
import { searchNotes } from '../personal/notes/search.ts';
import { addNoteReturning, listNotes } from '../personal/notes/store/notes.ts';
import { matchesNotification } from '../work/jobs/triggers/matching.ts';

useFakeHost();

type Search = (stored: string, asked: string) => Promise<boolean> | boolean;

const SEARCHES = {
  file: async (stored, asked) => {
    putFile(stored);
    return (await searchFiles(homeFolder(), asked)).text.includes(stored);
  },
  document: async (stored, asked) => {
    await createFolder({ name: 'Papers' });
    await addText('Papers', { title: 'Paper', text: stored });
    return !describeSearch(await searchKnowledge(asked), asked, 'the folders').startsWith('NOT IN');
  },
  folder: async (stored, asked) => {
    await createFolder({ name: stored });
    return findFolder(await listFolders(), asked) !== undefined;
  },
  chat: (stored, asked) => pickName(['Omar', stored], asked) === stored,
  person: (stored, asked) => namedPeople(asked, ['Omar', stored]).includes(stored),
  note: async (stored, asked) => {
    addNoteReturning(stored, 'typed');
    return (await searchNotes(listNotes(), asked)).length > 0;
  },
  dictation: async (stored, asked) => {
    const said = [transcript('d', { correctedText: stored })];
    return (await searchDictations(said, { query: asked })).text.includes(stored);
  },
  job: (stored, asked) =>
    matchesNotification({ kind: 'notification', match: asked }, { app: 'Mail', title: 'Bank', body: stored }),
  word: (stored, asked) => applyLexicon(asked, lexiconOf([stored], {})).text.includes(stored),
} satisfies Record<string, Search>;

test.for<[keyof typeof SEARCHES, stored: string, asked: string, isFound: boolean]>([
  ['file', 'ميزانية ٢٠٢٦.xlsx', 'ميزانيه 2026', true],
  ['file', 'Crème caramel.pdf', 'creme caramel', true],
  ['file', 'Budget 2025.xlsx', 'budget 2026', false],
  ['document', 'تُدفع الأُجرة في أول كل شهر.', 'امتى ادفع الاجره؟', true],
  [
    'document',
    'The client’s plan includes hosting.',
    'What is the penalty if the client cancels early?',
    false,
  ],
  ['folder', 'عقود الإيجار', 'عقود الايجار', true],
  ['folder', 'Zürich office', 'zurich office', true],
  ['chat', 'أحمد صلاح', 'احمد', true],
  ['chat', 'Martina Vos', 'Martin', false],
  ['person', 'هدى منصور', 'هدي قالت إيه؟', true],
  ['person', 'José Ruiz', 'What did Jose say?', true],
  ['note', 'مقاس الستارة ١٨٠', 'الستاره 180', true],
  ['dictation', 'Tell Zoë about the rent', 'zoe RENT', true],
  ['job', 'وصلت الفاتورة رقم ٧', 'فاتوره', true],
  ['job', 'Your invoice is unpaid', 'paid invoice', false],
  ['word', 'سارة', 'كلمت ساره', true],
  ['word', 'منى', 'خد الكتاب مني', false],
])('%s "%s", asked for as "%s": %s', async ([kind, stored, asked, isFound]) => {
  expect(await SEARCHES[kind](stored, asked)).toBe(isFound);
});
