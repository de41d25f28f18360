import { expect, test } from 'vitest';
import { introduced, parseRequest } from './parse-request.ts';
import { parseTime } from './times.ts';

const CAPTIONS = { captions: { on: true } };
const MINUTE = 60_000;

test.each([
  [
    'caption it karaoke style and cut the silences',
    { captions: { on: true, style: 'karaoke' }, silences: true },
  ],
  ['subtitles at the top in a box', { captions: { on: true, style: 'plate', position: 'top' } }],
  ['no captions', { captions: { on: false } }],
  ['remove the ums and add captions', { ...CAPTIONS, fillers: true }],
  ['Remove the ums and caption it.', { ...CAPTIONS, fillers: true }],
  ['put the silences back', { undo: 'silences' }],
  ['bring the ums back', { undo: 'fillers' }],
  ['undo', { undo: 'all' }],
  ['Cut "As I said" and cut “we add music”', { words: ['As I said', 'we add music'] }],
  ['cut the part where I say "you know"', { words: ['you know'] }],
  ['keep from 0:10 to 0:40', { keep: [{ fromMs: 10_000, toMs: 40_000 }] }],
  ['captions from 0:10 to 0:40', { ...CAPTIONS, cut: [{ fromMs: 10_000, toMs: 40_000 }] }],
  ['cut from 1:00:05 to 1:02:00', { cut: [{ fromMs: 3_605_000, toMs: 3_720_000 }] }],
  ['only keep the first 20 seconds', { keep: [{ fromMs: 0, toMs: 20_000 }] }],
  ['cut the ums, cut the last 5 seconds', { fillers: true, cut: [{ fromMs: 55_000, toMs: 60_000 }] }],
  ['make 3 shorts 45 seconds each', { shorts: { count: 3, seconds: 45 }, format: '9:16' }],
  ['make a couple of clips', { shorts: { count: 2, seconds: 60 }, format: '9:16' }],
  ['make 20 shorts from this video', { shorts: { count: 10, seconds: 60 }, format: '9:16' }],
  ['make it vertical for instagram reels', { format: '9:16' }],
  ['اعمل ٤ شورتس', { shorts: { count: 4, seconds: 60 }, format: '9:16' }],
  ['شيل الصمت وضيف ترجمة', { ...CAPTIONS, silences: true }],
  ['split it into chapters', { chapters: true }],
  ['cut 3 shorts by chapter', { shorts: { count: 3, seconds: 60 }, format: '9:16' }],
  ['split it into 3 shorts by chapter', { chapters: true, format: '9:16' }],
  ['make it 4x5 and don’t crop', { format: '4:5', fit: true }],
  ['make it vertical, keep me on the left', { format: '9:16', focus: 0.25 }],
  ['show the stats on screen', { stats: true }],
  ['motion graphics and a progress bar', { graphics: true, progress: true }],
  ['End card "Subscribe"', { endCard: 'Subscribe' }],
  ['add an outro', { endCard: '' }],
  ['no captions, add music', { captions: { on: false }, musicMissing: true }],
  ['no music, louder', { music: null, volumeDb: 4 }],
  ['make the music louder', { musicStepDb: 4 }],
  ['what is in this video?', { describe: true }],
  ['describe it and add captions', CAPTIONS],
  ['My name is Dr. Hany Fouad, founder and CEO. Square.', { format: '1:1', lowerThird: true }],
])('%s', (request, plan) => {
  expect(parseRequest(request, [], MINUTE)).toEqual({ plan, unread: [] });
});

test.each([
  ['the ums are fine', {}, ['ums', 'are', 'fine']],
  ['from 0:40 to 0:10', {}, ['0:40', '0:10']],
  ['Make 1 short, 30 seconds', { format: '9:16' }, ['1', 'short', '30', 'seconds']],
  ['square, with our logo at the end', { format: '1:1' }, ['logo', 'end']],
  ['keep the pauses in', { silences: true }, ['keep']],
  ['cut the silences and the progress bar', { silences: true }, ['progress', 'bar']],
  ['bring back the captions', CAPTIONS, ['bring', 'back']],
  ['Keep my name there from 0:10 to 0:40', {}, ['keep', 'name', 'there', '0:10', '0:40']],
  ['add a lower third and a title', { lowerThird: true }, ['title']],
  ['cut the part where he coughs', {}, ['cut', 'part', 'where', 'he', 'coughs']],
  ['My name is Omar, add captions', CAPTIONS, ['name', 'omar']],
  ['Captions. Add a title "Day 1".', { ...CAPTIONS, graphics: true }, ['Day 1']],
  ['ضيف ترجمة، وخلي الصورة أفتح', CAPTIONS, ['الصورة', 'أفتح']],
])('what asks for more than its plan is told: %s', (request, plan, unread) => {
  expect(parseRequest(request, [], MINUTE)).toEqual({ plan, unread });
});

test.each([
  ['Add a lower third. My name is Lina Costa', { name: 'Lina Costa' }],
  ["My name is Omar Saleh, I'm a physiotherapist.", { name: 'Omar Saleh', title: 'physiotherapist' }],
  ['Lower third with the name "Sara Adel", editor', { name: 'Sara Adel', title: 'editor' }],
  ['اسمي محمد وليد، مدرس', { name: 'محمد وليد', title: 'مدرس' }],
  ['Put my name on screen', undefined],
  ['My name is Ana, captions at the top please', undefined],
])('whose name is given: %s', (request, who) => {
  expect(introduced(request.replaceAll('“', '"'))?.who).toEqual(who);
});

test('a sound file that came along is the music, and without a length there is no end', () => {
  expect(parseRequest('Captions.', ['/v/talk.mp4', '/m/Bed.MP3']).plan).toEqual({
    ...CAPTIONS,
    music: '/m/Bed.MP3',
  });
  expect(parseRequest('cut the last 5 seconds').plan).toEqual({});
});

test.each([
  ['0:12', 12_000],
  ['1:02:03', 3_723_000],
  ['0:06.5', 6500],
  ['1.5 min', 90_000],
  ['90', 90_000],
  ['10 دقائق', 600_000],
  ['2:5', null],
  ['soon', null],
])('the time %s', (text, ms) => expect(parseTime(text)).toBe(ms));
