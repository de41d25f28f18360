// Tells the user when something cannot be saved, and where a damaged file of the program went.
import path from 'node:path';
import { platform } from '../../../platform/current.ts';
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { HOUR_MS, SECOND_MS, type Timer } from '../../../shared/basics/time.ts';
import { dataPath } from './data-folder.ts';
import { fileSetAside, keyShut, unsaved } from './file-troubles.ts';
import { isKeyShut } from './install-key.ts';
import { wordedBy } from './interface-words.ts';

/** Files that are damaged together, as after a power cut, make one notice. */
const GATHER_MS = 2 * SECOND_MS;
const UNSAVED_AGAIN_MS = HOUR_MS;

const inWords = wordedBy({
  'The disk is full': 'القرص ممتلئ',
  'What you do in Dorvane cannot be saved now. Free some space, and it goes on by itself.':
    'لا يمكن حفظ ما تفعله في Dorvane الآن. أخلِ بعض المساحة وسيتابع تلقائيًا.',
  'Dorvane cannot change its files': 'لا يستطيع Dorvane تغيير ملفاته',
  'What you save or delete in Dorvane has to wait. Make sure that {folder} can be written, and it goes on by itself.':
    'ما تحفظه أو تحذفه في Dorvane ينتظر الآن. تأكد من إمكان الكتابة في {folder} وسيتابع تلقائيًا.',
  'Dorvane could not save everything': 'لم يستطع Dorvane حفظ كل شيء',
  'What you saved or deleted last is as it was before. Make sure that {folder} has room and can be written.':
    'آخر ما حفظته أو حذفته بقي كما كان من قبل. تأكد من وجود مساحة في {folder} ومن إمكان الكتابة فيه.',
  'What Dorvane keeps encrypted is locked': 'ما يحفظه Dorvane مشفّرًا مقفل',
  'Nothing is lost. Unlock your keyring, or sign in to Windows as usual, and it opens by itself.':
    'لم يضِع شيء. افتح قفل حلقة المفاتيح، أو سجّل الدخول إلى Windows كالمعتاد، وسيُفتح تلقائيًا.',
  'A file of Dorvane was damaged': 'ملف تابع لـ Dorvane كان تالفًا',
  'This Dorvane is older than some of its files': 'هذا الإصدار من Dorvane أقدم من بعض ملفاته',
  'It is kept as {name}. Click to see it in its folder.': 'حُفظ باسم {name}. انقر لرؤيته في مجلده.',
  '{n} files are kept, the last as {name}. Click to see them in their folder.':
    'حُفظت {n} من الملفات، وآخرها باسم {name}. انقر لرؤيتها في مجلدها.',
});

function tell(title: string, body: string, onClick?: () => void): void {
  const { notifications } = platform();
  if (notifications.isSupported()) notifications.show({ title, body, onClick });
}

function showInFolder(file: string): void {
  void platform()
    .shell.showInFolder(file)
    .catch(() => {});
}

/** Hears of what happens from now on. */
export function tellOfFileTroubles(): Unsubscribe {
  const toldAt = { full: -Infinity, lasting: -Infinity };
  let gathered: string[] = [];
  let gathering: Timer | undefined;
  let hasToldOfLoss = false;

  function tellOfSetAside(): void {
    gathering = undefined;
    const last = gathered.at(-1) ?? '';
    const name = path.basename(last);
    const body =
      gathered.length === 1
        ? inWords('It is kept as {name}. Click to see it in its folder.', { name })
        : inWords('{n} files are kept, the last as {name}. Click to see them in their folder.', {
            n: gathered.length,
            name,
          });
    gathered = [];
    const title = /\.newer-\w+$/.test(name)
      ? 'This Dorvane is older than some of its files'
      : 'A file of Dorvane was damaged';
    tell(inWords(title), body, () => showInFolder(last));
  }

  /** Several files may have lost something, and the program is ending. */
  function tellOfLoss(): void {
    if (hasToldOfLoss) return;
    hasToldOfLoss = true;
    const folder = dataPath();
    tell(
      inWords('Dorvane could not save everything'),
      inWords(
        'What you saved or deleted last is as it was before. Make sure that {folder} has room and can be written.',
        { folder },
      ),
      () => showInFolder(folder),
    );
  }

  return combinedUndo([
    unsaved.on((why) => {
      if (why === 'lost') return tellOfLoss();
      // A full disk lasts too, and so does a locked key. Both are told by themselves.
      if (why === 'lasting' && isKeyShut()) return;
      if (Date.now() - Math.max(toldAt.full, toldAt[why]) < UNSAVED_AGAIN_MS) return;
      toldAt[why] = Date.now();
      if (why === 'full')
        return tell(
          inWords('The disk is full'),
          inWords('What you do in Dorvane cannot be saved now. Free some space, and it goes on by itself.'),
        );
      const folder = dataPath();
      tell(
        inWords('Dorvane cannot change its files'),
        inWords(
          'What you save or delete in Dorvane has to wait. Make sure that {folder} can be written, and it goes on by itself.',
          { folder },
        ),
        () => showInFolder(folder),
      );
    }),
    keyShut.on(() =>
      tell(
        inWords('What Dorvane keeps encrypted is locked'),
        inWords(
          'Nothing is lost. Unlock your keyring, or sign in to Windows as usual, and it opens by itself.',
        ),
      ),
    ),
    fileSetAside.on((file) => {
      gathered.push(file);
      gathering ??= setTimeout(tellOfSetAside, GATHER_MS);
    }),
    () => clearTimeout(gathering),
  ]);
}
