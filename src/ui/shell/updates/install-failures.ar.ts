// Why an update did not land, in Arabic.
import type { ArabicRows } from '../../kit/language/phrase.ts';

export default {
  'Dorvane {version} did not start after installing, and nothing recorded why.':
    'لم يبدأ Dorvane {version} بعد تثبيته، ولم يُسجَّل السبب.',
  'The installer for {version} stopped with code {code}.':
    'توقف برنامج تثبيت الإصدار {version} بالرمز {code}.',
  'Dorvane {version} installed but did not start, so the previous version was put back.':
    'ثُبّت Dorvane {version} لكنه لم يبدأ، فأُعيد الإصدار السابق.',
  'Dorvane {version} installed but did not start, and there was no previous installer to put back.':
    'ثُبّت Dorvane {version} لكنه لم يبدأ، ولم يوجد مثبّت سابق لإعادته.',
  'Dorvane {version} was reported installed, but this launch is still the old version.':
    'أُفيد بأن Dorvane {version} قد ثُبّت، لكن الإصدار الذي يعمل الآن ما زال القديم.',
} satisfies ArabicRows;
