import { expect, test } from 'vitest';
import { introduced, parseRequest } from './parse-request.ts';
import { parseTime } from './times.ts';
import { unreadIn } from './unread.ts';

const CAPTIONS = { captions: { on: true } };
const MINUTE = 60_000;
/** Somebody talks from 0:06.5 to 0:50. */
const RECORDING = {
  durationMs: MINUTE,
  words: [
    { w: 'Okay,', s: 6500, e: 6900 },
    { w: 'hello.', s: 7000, e: 7400 },
    { w: 'Goodbye!', s: 49_200, e: 50_000 },
  ],
};
const BEFORE_TALK = { fromMs: 0, toMs: 6300 };
const AFTER_TALK = { fromMs: 50_350, toMs: MINUTE };
const BARKING = { fromMs: 4000, toMs: 7000 };

test.each([
  [
    'caption it karaoke style and cut the silences',
    { captions: { on: true, style: 'karaoke' }, silences: true },
  ],
  ['subtitles at the top in a box', { captions: { on: true, style: 'plate', position: 'top' } }],
  ['no captions', { captions: { on: false } }],
  ['take the captions off', { captions: { on: false } }],
  ['remove the ums and add captions', { ...CAPTIONS, fillers: true }],
  ['Remove the ums. Add captions.', { ...CAPTIONS, fillers: true }],
  [
    'Take the ums and the long pauses out and put captions on it.',
    { ...CAPTIONS, silences: true, fillers: true },
  ],
  ['get rid of the ums', { fillers: true }],
  ['the ums are fine', {}],
  ['put the silences back', { undo: 'silences' }],
  ['bring the ums back', { undo: 'fillers' }],
  ['undo', { undo: 'all' }],
  ['Cut "As I said"', { words: ['As I said'] }],
  ['remove the part where he says “you know”', { words: ['you know'] }],
  [
    'Cut "A said so". Cut "آسفة، يوم الجمعة" and «بكرة».',
    { words: ['A said so', 'آسفة، يوم الجمعة', 'بكرة'] },
  ],
  ["Cut 'and now, don't add music'. End card 'Bye'", { words: ["and now, don't add music"], endCard: 'Bye' }],
  ['احذف "نفتح بكرة" وضيف ترجمة', { ...CAPTIONS, words: ['نفتح بكرة'] }],
  ['cut every "um" and add captions', { ...CAPTIONS, fillers: true }],
  ['Cut the beginning until I start talking', { cut: [BEFORE_TALK] }],
  ['Cut the silence at the start, add captions', { ...CAPTIONS, cut: [BEFORE_TALK] }],
  ['cut the silence at the beginning and at the end', { cut: [BEFORE_TALK, AFTER_TALK] }],
  ['bleep it out from 0:04 to 0:07', { mute: [BARKING] }],
  [
    'trim the start before she speaks and the end after she is done talking',
    { cut: [BEFORE_TALK, AFTER_TALK] },
  ],
  ['شيل الأول لحد ما ابدأ أتكلم، وشيل الآخر بعد ما أخلص كلام', { cut: [BEFORE_TALK, AFTER_TALK] }],
  ['keep only from my first word to my last word', { keep: [{ fromMs: 6300, toMs: 50_350 }] }],
  ['Cut everything before "hello"', { cut: [{ fromMs: 0, toMs: 7000 }] }],
  ['cut from 0:06.5 to the end', { cut: [{ fromMs: 6500, toMs: MINUTE }] }],
  ['cut everything until the music starts', { musicMissing: true }],
  ['cut until I start talking about prices', {}],
  ['cut the ums and add a title after 0:10', { fillers: true, graphics: true }],
  [
    'keep my name on screen from 0:10 to 0:40, and cut the last 5 seconds',
    {
      lowerThird: true,
      nameTime: { atMs: 10_000, untilMs: 40_000 },
      cut: [{ fromMs: 55_000, toMs: MINUTE }],
    },
  ],
  ['keep from 0:10 to 0:40', { keep: [{ fromMs: 10_000, toMs: 40_000 }] }],
  ['from 0:40 to 0:10', {}],
  ['captions from 0:10 to 0:40', { ...CAPTIONS, cut: [{ fromMs: 10_000, toMs: 40_000 }] }],
  ['cut from 1:00:05 to 1:02:00', { cut: [{ fromMs: 3_605_000, toMs: 3_720_000 }] }],
  ['only the first 20 seconds', { keep: [{ fromMs: 0, toMs: 20_000 }] }],
  ['cut the last 5 seconds', { cut: [{ fromMs: 55_000, toMs: 60_000 }] }],
  ['make 3 shorts 45 seconds each', { shorts: { count: 3, seconds: 45 }, format: '9:16' }],
  ['make a couple of clips', { shorts: { count: 2, seconds: 60 }, format: '9:16' }],
  ['make it vertical for instagram reels', { format: '9:16' }],
  ['make 20 shorts', { shorts: { count: 10, seconds: 60 }, format: '9:16' }],
  ['cut ten square clips', { shorts: { count: 3, seconds: 60 }, format: '1:1' }],
  ['اعمل ثلاث شورتس', { shorts: { count: 3, seconds: 60 }, format: '9:16' }],
  ['اعمل ٤ شورتس', { shorts: { count: 4, seconds: 60 }, format: '9:16' }],
  ['شيل الصمت', { silences: true }],
  ['احذف أول خمس ثواني', { cut: [{ fromMs: 0, toMs: 5000 }] }],
  ['خلّي من الثانية ١٠ إلى الثانية ٣٠ بس', { keep: [{ fromMs: 10_000, toMs: 30_000 }] }],
  ['split it into chapters', { chapters: true }],
  ['cut the part where I say "you know"', { words: ['you know'] }],
  ['cut 3 shorts by chapter', { shorts: { count: 3, seconds: 60 }, format: '9:16' }],
  ['make it 4x5 and don’t crop', { format: '4:5', fit: true }],
  ['make it vertical, keep me on the left', { format: '9:16', focus: 0.25 }],
  ['add a lower third and a title', { lowerThird: true }],
  ['put my name at the bottom', { lowerThird: true, namePlace: 'bottom' }],
  ['show the stats on screen', { stats: true }],
  ['motion graphics and a progress bar', { graphics: true, progress: true }],
  ['End card "Subscribe"', { endCard: 'Subscribe' }],
  ['add an outro', { endCard: '' }],
  ['add music', { musicMissing: true }],
  ['no captions, add music', { captions: { on: false }, musicMissing: true }],
  ['no music, louder', { music: null, volumeDb: 4 }],
  ['turn the music off', { music: null }],
  ['من غير موسيقى', { music: null }],
  ['make my voice louder than the music', { volumeDb: 4 }],
  ['make the music a bit louder', { musicStepDb: 4 }],
  ['add captions and lower the music', { ...CAPTIONS, musicStepDb: -4 }],
  ['add some softer music', { musicMissing: true }],
  ['وطي صوت الموسيقى', { musicStepDb: -4 }],
  ['علي الموسيقى', { musicStepDb: 4 }],
  ['الموسيقى عالية', { musicStepDb: -4 }],
  ['حطه على موسيقى هادية', { musicMissing: true }],
  ['cut the silences but keep the music', { silences: true }],
  ['mute from 0:04 to 0:07', { mute: [BARKING] }],
  ['a dog barks from 0:04 to 0:07, mute that', { mute: [BARKING] }],
  [
    'Cut from 0:20 to 0:30 and mute it between 0:04 and 0:07',
    { cut: [{ fromMs: 20_000, toMs: 30_000 }], mute: [BARKING] },
  ],
  ['take the sound out and add music', { mute: [{ fromMs: 0, toMs: MINUTE }], musicMissing: true }],
  ['اكتم الصوت من 0:04 لحد 0:07', { mute: [BARKING] }],
  ['شيل الصوت خالص', { mute: [{ fromMs: 0, toMs: MINUTE }] }],
  ['mute the music', { music: null }],
  [
    'Beep over the name "Omar" and "Lina", and cut "you know"',
    { mute: [{ said: 'Omar' }, { said: 'Lina' }], words: ['you know'] },
  ],
  ['Mute from 0:04 to 0:07. اكتم "العنوان"', { mute: [BARKING, { said: 'العنوان' }] }],
  [
    'Keep from 0:04 to 0:07. Cut the silences. Cut the ums.',
    { keep: [BARKING], silences: true, fillers: true },
  ],
  ['Cut from 0:04 to 0:07 and from 0:10 to 0:12', { cut: [BARKING, { fromMs: 10_000, toMs: 12_000 }] }],
  ['Cut the ums. A dog barks from 0:04 to 0:07, mute that.', { fillers: true, mute: [BARKING] }],
  ['It has 80 MB, please make it fit into 16 MB', { maxMb: 16 }],
  ['خليه أقل من ٢٥ ميجا وضيف ترجمة', { ...CAPTIONS, maxMb: 25 }],
  ['put the sound back on', { mute: [] }],
  ['cut the first five seconds', { cut: [{ fromMs: 0, toMs: 5000 }] }],
  ['make 3 30-second clips', { shorts: { count: 3, seconds: 30 }, format: '9:16' }],
  ['cut the silences and fade out the music', { silences: true }],
  ['what is in this video?', { describe: true }],
  ['describe it and add captions', CAPTIONS],
  ["Don't add captions, just cut the silences", { captions: { on: false }, silences: true }],
  ['شيل السكتات من غير ترجمة', { captions: { on: false }, silences: true }],
  ['Leave the silences in and remove the ums', { fillers: true }],
  ['keep the pauses in, add captions', CAPTIONS],
  ['متشيلش السكتات، شيل امم بس', { fillers: true }],
  ['cut the ums without cutting the pauses', { fillers: true }],
  ['make it vertical and don’t add any graphics', { format: '9:16' }],
  ['Rotate it 90 degrees to the left, so that her head is on top. Louder.', { turn: 270, volumeDb: 4 }],
  ['turn it a quarter clockwise, focus on the left', { turn: 90, focus: 0.25 }],
  ['it is upside down', { turn: 180 }],
  ['grandma.mp4 is lying on its side, rotate it', { turn: 'upright' }],
  ['لف الفيديو ٩٠ درجة شمال', { turn: 270 }],
  ['turn it up', { volumeDb: 4 }],
  ['hello there', {}],
])('%s', (request, plan) => {
  expect(parseRequest(request, [], RECORDING)).toEqual(plan);
});

test.each([
  ['Add a lower third. My name is Lina Costa', 'Lina Costa', undefined, {}],
  ['My name is Omar and add captions', 'Omar', undefined, CAPTIONS],
  ['my name is omar add captions', 'omar', undefined, CAPTIONS],
  [
    "My name is Omar Saleh, I'm a physiotherapist and add captions.",
    'Omar Saleh',
    'physiotherapist',
    CAPTIONS,
  ],
  [
    'My name is Ana, captions at the top please',
    'Ana',
    undefined,
    { captions: { on: true, position: 'top' } },
  ],
  ['My name is Ana, music teacher, cut the ums', 'Ana', 'music teacher', { fillers: true }],
  [
    'My name is Dr. Hany Fouad, founder and CEO. Square.',
    'Dr. Hany Fouad',
    'founder and CEO',
    { format: '1:1' },
  ],
  ['My name is Lina and I run a baking school.', 'Lina', 'Runs a baking school', {}],
  ['اسمي محمد وليد، مدرس موسيقى، وضيف ترجمة', 'محمد وليد', 'مدرس موسيقى', CAPTIONS],
])('who introduces themselves is named, and asks for nothing by it: %s', (request, name, title, plan) => {
  expect(introduced(request)?.who).toEqual({ name, ...(title && { title }) });
  expect(parseRequest(request)).toEqual({ ...plan, lowerThird: true });
});

test.each([
  ['Mirror it. Louder!', ['Mirror it']],
  ['Add captions and make it brighter, then cut the ums', ['make it brighter']],
  ['Captions in a box and at the top. Make 2 shorts. My name is Lina and I run a school.', []],
  ['ضيف ترجمة، وخلي الصورة أفتح', ['خلي الصورة أفتح']],
  ['خلي الصوت أحلى وخليه طولي', ['خلي الصوت أحلى']],
  ['Cut the part between 0:10 and 0:15. Remove the silence before I start and after I stop.', []],
  ['Captions. Keep everything else as it is.', []],
  ['Add a title "Day 1" at the start. End card "Bye".', ['Add a title "Day 1" at the start']],
  ['Cut "Sorry. And then, no" and "Goodbye". Cut until I start dancing.', ['Cut until I start dancing']],
])('what gives no edit is found: %s', (request, unread) => {
  expect(unreadIn(request, RECORDING)).toEqual(unread);
});

test('a sound file that came along is the music, and without a length there is no end', () => {
  const media = ['/v/talk.mp4', '/m/Bed.MP3'];
  expect(parseRequest('put this under it', media)).toEqual({ music: '/m/Bed.MP3' });
  expect(unreadIn('Put this under it. Mirror it.', RECORDING, media)).toEqual(['Mirror it']);
  expect(parseRequest('cut the last 5 seconds')).toEqual({});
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
