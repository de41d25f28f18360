import { describe, expect, it } from 'vitest';
import type { ActionPlan } from '../../../../shared/commands/action-plan.ts';
import { SPOKEN_COMMANDS } from '../../../../shared/commands/command-guide.ts';
import type { CommandContext } from './context.ts';
import { parseAction } from './decide.ts';
import { looksLikeCommand, sanitiseModelPlan } from './model-plan.ts';
import { spokenDuration } from './numbers.ts';

const at = (process: string, title = ''): CommandContext => ({ process, title, surface: 'unknown' });
const NOTEPAD = at('notepad');
const INBOX = at('chrome', 'Inbox');
const YOUTUBE = at('chrome', 'Rain - YouTube');

const YOUTUBE_SEARCH = 'https://www.youtube.com/results?search_query=';

function stepsOf(plan: ActionPlan | null): string {
  const words = plan?.steps.map(({ kind, combo, repeat = 1, target, text, ms }) =>
    combo ? combo + (repeat > 1 ? `×${repeat}` : '') : `${kind} ${target ?? text ?? ms ?? ''}`.trim(),
  );
  return words?.join(', ') ?? '';
}

describe('a whole utterance', () => {
  it.each<[string, CommandContext, string, string]>([
    ['Send it.', NOTEPAD, 'Sent', 'enter'],
    ['Um, okay, please scroll down.', NOTEPAD, 'Scrolled down', 'pagedown'],
    [
      'Remind me the day after tomorrow at half six to collect the dry cleaning',
      NOTEPAD,
      'Saved to notes',
      'note Remind me the day after tomorrow at half six to collect the dry cleaning',
    ],
    [
      'Remind me بكرة الساعة 9 الصبح to call Ahmed',
      NOTEPAD,
      'Saved to notes',
      'note Remind me بكرة الساعة 9 الصبح to call Ahmed',
    ],
    [
      'Take a note that the plumber comes on Thursday and wants the hall empty',
      NOTEPAD,
      'Saved to notes',
      'note the plumber comes on Thursday and wants the hall empty',
    ],
    ['go to the top', NOTEPAD, 'Top of page', 'ctrl+home'],
    ['Scratch that.', NOTEPAD, 'Undo', 'ctrl+z'],
    ['start of line', NOTEPAD, 'Start of line', 'home'],
    ['left half', NOTEPAD, 'Snapped', 'win+left'],
    ['move it to the right side', NOTEPAD, 'Snapped', 'win+right'],
    ['mute it', NOTEPAD, 'Mute', 'volumemute'],
    ['mute it', YOUTUBE, 'Mute', 'm'],
    ['next video', YOUTUBE, 'Next video', 'shift+n'],
    ['turn the volume down a bit', NOTEPAD, 'Volume down', 'volumedown×4'],
    ['go back a song', NOTEPAD, 'Previous track', 'mediaprev'],
    ['go back a page', INBOX, 'Back', 'alt+left'],
    ['open a new tab', INBOX, 'New tab', 'ctrl+t'],
    ['full screen', YOUTUBE, 'Fullscreen', 'f'],
    ['open my email', NOTEPAD, 'Opened Gmail', 'launch https://mail.google.com/'],
    [
      'open my calendar',
      { ...NOTEPAD, apps: { defaultCalendarApp: 'outlook' } },
      'Opened Outlook Calendar',
      'focus Outlook, launch Outlook, launch https://outlook.office.com/calendar/',
    ],
    ['switch to next tab', INBOX, 'Next tab', 'ctrl+tab'],
    ['open the terminal', at('Cursor'), 'Terminal', 'ctrl+grave'],
    ['find on this page', { ...at('zen', 'shop · GitHub'), surface: 'code' }, 'Find on page', 'ctrl+f'],
    ['new chat', at('msedge', 'ChatGPT'), 'New chat', 'ctrl+shift+o'],
    ['skip forward a minute and a half', YOUTUBE, 'Skipped 90s', 'l×9'],
    ['rewind 7 seconds', at('vlc'), 'Rewound 7s', 'shift+left×2, shift+left'],
    [
      'Can you open Spotify?',
      NOTEPAD,
      'Opened Spotify',
      'focus Spotify, launch Spotify, launch https://open.spotify.com/',
    ],
    ['open, you tube', NOTEPAD, 'Opened YouTube', 'launch https://www.youtube.com/'],
    ['open app.vue', NOTEPAD, 'Opened App.vue', 'focus app.vue, launch app.vue'],
    [
      "open what's app",
      NOTEPAD,
      'Opened WhatsApp',
      'focus WhatsApp, launch WhatsApp, launch https://web.whatsapp.com/',
    ],
    ['launch the blender app for me, please.', NOTEPAD, 'Opened Blender', 'focus blender, launch blender'],
    [
      'go to example dot com slash docs',
      NOTEPAD,
      'Opened Example Dot Com Slash Docs',
      'launch https://example.com/docs',
    ],
    ['new tab with github', INBOX, 'New tab — GitHub', 'ctrl+t, wait 140, text https://github.com/, enter'],
    [
      'search for pizza',
      INBOX,
      'Google: pizza',
      'ctrl+t, wait 140, text https://www.google.com/search?q=pizza, enter',
    ],
    ['search for pizza', YOUTUBE, 'YouTube: pizza', 'slash, wait 120, text pizza, enter'],
    [
      'search for pizza',
      at('chrome', 'Old versions of Mac OS X'),
      'Google: pizza',
      'ctrl+t, wait 140, text https://www.google.com/search?q=pizza, enter',
    ],
    [
      'search x for tea & cake please',
      NOTEPAD,
      'X: tea & cake',
      'launch https://x.com/search?q=tea%20%26%20cake',
    ],
    ['ابعت لو سمحت', NOTEPAD, 'Sent', 'enter'],
    ['يلا انسخه', NOTEPAD, 'Copied', 'ctrl+c'],
    ['New paragraph.', NOTEPAD, 'New paragraph', 'enter×2'],
    ['Insert a new line.', { ...at('slack'), surface: 'chat' }, 'New line', 'shift+enter'],
    ['سطر جديد', { ...at('slack'), surface: 'chat' }, 'New line', 'shift+enter'],
    ['فقرة جديدة.', NOTEPAD, 'New paragraph', 'enter×2'],
    ['روح لاخر الصفحه', NOTEPAD, 'End', 'ctrl+end'],
    ['افتحلي اليوتيوب، لو سمحت', NOTEPAD, 'Opened YouTube', 'launch https://www.youtube.com/'],
    [
      'افتح الحاسبة',
      NOTEPAD,
      'Opened Calculator',
      'focus Calculator, launch Calculator, focus الحاسبة, launch الحاسبة',
    ],
    ['فتاح لي Chrome', NOTEPAD, 'Opened Chrome', 'focus chrome, launch chrome'],
    ['ظلل الكل', NOTEPAD, 'Selected all', 'ctrl+a'],
    ['سوي نسخ', NOTEPAD, 'Copied', 'ctrl+c'],
    ['اعمل refresh للصفحة', NOTEPAD, 'Refreshed', 'f5'],
    ['افتح بريدي', NOTEPAD, 'Opened Gmail', 'launch https://mail.google.com/'],
    ['افتح موقع يوتيوب', NOTEPAD, 'Opened YouTube', 'launch https://www.youtube.com/'],
    ['علّ الصوت', NOTEPAD, 'Volume up', 'volumeup×4'],
    ['خد screenshot', NOTEPAD, 'Screenshot', 'win+shift+s'],
    ['خلي الكلام ده bold', NOTEPAD, 'Bold', 'ctrl+b'],
    ['اجعل النص المحدد غامقًا', NOTEPAD, 'Bold', 'ctrl+b'],
    ['لزقها هون', NOTEPAD, 'Pasted', 'ctrl+v'],
    ['انسخ لي هالكلام', NOTEPAD, 'Copied', 'ctrl+c'],
    ['شغل الأغنية اللي بعدها', NOTEPAD, 'Next track', 'medianext'],
    ['الغي آخر حاجة عملتها', NOTEPAD, 'Undo', 'ctrl+z'],
    ['علّي الصوت شوي', NOTEPAD, 'Volume up', 'volumeup×4'],
    ['امسح آخر كلمتين', NOTEPAD, 'Deleted last words', 'ctrl+backspace×2'],
    ['احذف آخر تلات كلمات', NOTEPAD, 'Deleted last words', 'ctrl+backspace×3'],
    ['Delete the last four words.', NOTEPAD, 'Deleted last words', 'ctrl+backspace×4'],
    ['انزل تحت في الصفحة شوية', NOTEPAD, 'Scrolled down', 'pagedown'],
    ['ارجع', INBOX, 'Undo', 'ctrl+z'],
    ['ابعت الرسالة', NOTEPAD, 'Sent', 'enter'],
    ['انسخ الكلام المتحدد', NOTEPAD, 'Copied', 'ctrl+c'],
    ['رجع اللي محيتو', NOTEPAD, 'Undo', 'ctrl+z'],
    ['حط اللي نسخته هنا', NOTEPAD, 'Pasted', 'ctrl+v'],
    ['سكر هالشباك', NOTEPAD, 'Closed window', 'alt+f4'],
    ['تراجع عن ذلك.', NOTEPAD, 'Undo', 'ctrl+z'],
    ['شغل الموسيقى', NOTEPAD, 'Play/pause', 'mediaplaypause'],
    ['سكر هالتبويب', INBOX, 'Closed tab', 'ctrl+w'],
    ['هات التاب اللي بعده', INBOX, 'Next tab', 'ctrl+tab'],
    ['رجع الفيديو دقيقة ونص', YOUTUBE, 'Rewound 90s', 'j×9'],
    [
      'دور على فيروز في اليوتيوب',
      NOTEPAD,
      'YouTube: فيروز',
      `launch ${YOUTUBE_SEARCH}%D9%81%D9%8A%D8%B1%D9%88%D8%B2`,
    ],
  ])('"%s" is a command', (said, context, label, steps) => {
    const plan = parseAction(said, context);
    expect([plan?.label, stepsOf(plan), plan?.precedingText]).toEqual([label, steps, '']);
  });

  it.each([
    '',
    'What time is it?',
    'Should I send it?',
    'open the file',
    'Open index dot tsx and check the imports',
    'Open Chrome, then open Slack',
    'Start here. It works.',
    'Go back ten years.',
    'open it',
    'switch to the last tab',
    'open tab two',
    'Open questions are listed below',
    'Open on Sundays from nine to five.',
    "Open the window, it's hot in here.",
    'Show me how it works.',
    'open Blender?',
    'go to bed',
    'new tab',
    'I want to send it',
    "I'll send it",
    'I’ll print it and we’ll send it',
    'We can send it',
    'I need to copy',
    'I really want to, send it',
    'He already sent it',
    'I think, sent it',
    'did you send it',
    'can you send it',
    'I need you to send it.',
    'Thank you.',
    'That is all. Enter.',
    'blah blah scroll down',
    'First we talk, and then copy that',
    'You want to look interested and open, but not obsessed!',
    'Run, jump, dash, repeat.',
    'Ask him to go to the office and search for the key.',
    'Send the report to Sara by Friday',
    'search for the reason why the nightly build fails on every second run of the week',
    'We finish the report today and start the review tomorrow.',
    'Pull the branch, then run the tests',
    'Please sign the form and send it',
    'Type your password and press enter.',
    'To restart the router, type reboot and press enter.',
    "Don't press enter yet.",
    'I never said you should press enter',
    'Once you have signed it, send it.',
    'If it looks fine to you, send it.',
    'My wife will print the form and send it.',
    'Once you are in, type your name, press enter.',
    'Print the form, sign it, and send it.',
    'Sign here, then send it.',
    'Tom, send it.',
    'Tom comma send it',
    'Just click send message.',
    'Did you get the photo? Sent it.',
    'Hey Sam, send it.',
    'Mark, send it.',
    'Everyone, submit it.',
    'Sara, open Slack.',
    'يا أحمد، ابعتها.',
    'When it is ready and then open Slack',
    'Remind me what your address is again.',
    'Remind me to give you back your umbrella.',
    'Remind me of the price.',
    'Set a reminder email to Tom for Friday.',
    'Ping me later.',
    "Don't forget to call mum at five.",
    'I set an alarm for six.',
    'فكرني بالاسم تاني.',
    'ذكرني بأيام زمان',
    'Add a note to the file that the client called.',
    'Put a note on the fridge',
    'Add a note for Monday.',
    'Add notes sections to each chapter so that students can write down what they learned',
    'Make a note of everything you eat in the two weeks before the appointment',
    'Put a note for tomorrow on the fridge',
    'Save the notes to the shared folder',
    'Please take note that the office is closed.',
    'Search results are empty.',
    'Search the archive for anything signed by Dr. Achterberg.',
    'Look up the address before you drive.',
    'Find me at the bar',
    'Start without me',
    'Start a timer',
    'Stop the alarm',
    'Back in five minutes.',
    'He said send it.',
    'To send it, press enter.',
    'Search and rescue found them',
    'هبعتلك التقرير بكرة الصبح',
    'بعد ما تكتب الباسورد دوس انتر.',
    'اكتب الباسورد ودوس انتر.',
    'قلت له ابعت',
    'اقفل الشباك.',
    'أنا خلصت، ابعت',
    'افتح الباب للضيوف لما يوصلوا البيت',
    'افتح لي موقع أبشر',
    'وطي صوتك، البيبي نايم',
    'سكر الباب وراك',
    'ارجع بدري النهارده',
    'انزل تحت استناني قدام الصيدلية',
    'انزل تحت',
    'ارجع ورا',
    'ارجع بسرعة',
    'ارجع كمان شوية',
    'ابعتله الرسالة',
    'نزل البرنامج',
    'أبحث عن عمل في دبي.',
    'عيد',
    'شيله',
    'اقفل الجهاز',
    'Lock my laptop',
    'ابعت رسالة',
    'احفظ القصيدة دي للامتحان',
    'دور على المفاتيح في الشنطة',
    'راجع العقد وابعت الرسالة',
    'Search party found him at dawn',
    'Remind me again why we bought this car',
  ])('"%s" stays text', (said) => {
    expect(parseAction(said, NOTEPAD)).toBeNull();
  });
});

it.each([
  ['running late send it', 'running late', 'Sent'],
  ['Thanks for the update. Send it.', 'Thanks for the update', 'Sent'],
  ['Thanks, send it.', 'Thanks', 'Sent'],
  ['Agreed, send it.', 'Agreed', 'Sent'],
  ['Summarize this page and press enter.', 'Summarize this page', 'Sent'],
  ['Is that right? Send it.', 'Is that right?', 'Sent'],
  ['Is that right question mark send it', 'Is that right question mark', 'Sent'],
  ['هتيجي بكرة؟ ابعتها.', 'هتيجي بكرة؟', 'Sent'],
  ['I was driving. Send message.', 'I was driving', 'Sent'],
  ['Is it done question mark open Slack', 'Is it done question mark', 'Opened Slack'],
  ['See you at six, and send it. Send it. Enter.', 'See you at six', 'Sent'],
  ['On my way and then send it', 'On my way', 'Sent'],
  ['On my way, sindit', 'On my way', 'Sent'],
  ['On my way. Sent it.', 'On my way', 'Sent'],
  ['المدير هو. وابعتها دلوقتي', 'المدير هو', 'Sent'],
  ['أنا تحت البيت، دوس إنتر.', 'أنا تحت البيت', 'Sent'],
  ['أنا تحت البيت، انزلوا. ابعت الرسالة.', 'أنا تحت البيت، انزلوا', 'Sent'],
  ['وصلت تحت البيت اضغط enter', 'وصلت تحت البيت', 'Sent'],
  ["I'll bring the cake tonight, press enter.", "I'll bring the cake tonight", 'Sent'],
  ['Have a great day, send it', 'Have a great day', 'Sent'],
  ['Get well soon, send it', 'Get well soon', 'Sent'],
  ["I'm still ill, send it", "I'm still ill", 'Sent'],
  ['Hold the lift for me, send it', 'Hold the lift for me', 'Sent'],
  ['If you want, we can meet at nine, send it', 'If you want, we can meet at nine', 'Sent'],
  ['Write this down, and open Chrome', 'Write this down', 'Opened Chrome'],
  ['Write the summary and then open Slack', 'Write the summary', 'Opened Slack'],
  ['The summary is done, and now open Slack', 'The summary is done', 'Opened Slack'],
  ['that is done, switch to Chrome', 'that is done', 'Opened Chrome'],
  ['blah blah press escape', 'blah blah', 'Escape'],
])('"%s" types its words first', (said, precedingText, label) => {
  expect(parseAction(said, NOTEPAD)).toMatchObject({ precedingText, label });
});

it.each(Object.entries(SPOKEN_COMMANDS))('does what Help lists: %s, %s', (english, arabic) => {
  const plan = parseAction(english, NOTEPAD);
  expect(plan?.steps.length).toBeGreaterThan(0);
  expect(parseAction(arabic, NOTEPAD)).toMatchObject({ label: plan?.label });
});

it('drops what was heard in the silence after a send', () => {
  const plan = parseAction('Hello there. Send. Send it. Thank you.', NOTEPAD);
  expect(plan).toMatchObject({ precedingText: 'Hello there', label: 'Sent' });
});

it('takes notes and alarms', () => {
  const read = (said: string) => stepsOf(parseAction(said, NOTEPAD));
  expect(
    [
      'remind me to send your invoice',
      'set a reminder for 5',
      'take a note: buy milk',
      'note to self, sleep',
      'wake me at 7',
    ].map(read),
  ).toEqual([
    'note remind me to send your invoice',
    'note set a reminder for 5',
    'note buy milk',
    'note sleep',
    'alarm set',
  ]);
  expect(
    ['Put it in the notes: call Sam', 'Add that to the notes', 'make a note of the budget'].map(read),
  ).toEqual(['note call Sam', 'note', 'note the budget']);
  expect(['Add a note for Monday call Sam', 'Take a note, buy milk.'].map(read)).toEqual([
    'note for Monday call Sam',
    'note buy milk',
  ]);
  expect(read('فكرني أكلم البنك بكرة')).toBe('note فكرني أكلم البنك بكرة');
  expect(read('سجل ملاحظة إن المدرسة مقفولة الخميس')).toBe('note المدرسة مقفولة الخميس');
  expect(read('سجل ملاحظة، كلم السباك')).toBe('note كلم السباك');
  for (const said of ['اكتب ملاحظة في آخر الصفحة', 'سجل ملاحظة صوتية', 'سجل ملاحظاتك هنا'])
    expect(parseAction(said, NOTEPAD), said).toBeNull();
  const timedFirst = 'Tomorrow at ten, remind me to feed the cat';
  expect(parseAction(timedFirst, NOTEPAD)).toMatchObject({
    steps: [{ text: timedFirst }],
    precedingText: '',
  });
  expect(parseAction('buy milk, save this to my notes', NOTEPAD)).toMatchObject({
    steps: [{ kind: 'note' }],
    precedingText: 'buy milk',
  });
});

it.each([
  ['one minute thirty seconds', 90],
  ['half a minute', 30],
  ['two and a half minutes', 150],
  ['about half an hour', 1800],
  ['an hour and a quarter', 4500],
  ['a couple of minutes and a few seconds', 123],
  ['one hundred and twenty-five', 125],
  ['10s', null],
  ['later', null],
  ['a bit', 1],
])('"%s" lasts %s seconds', (words, seconds) => {
  expect(spokenDuration(words)).toBe(seconds);
});

describe("the model's plan", () => {
  it('is asked for only for a short imperative', () => {
    const said = ['please open the file', 'close the deal with them before next Friday', 'stop?', 'the door'];
    expect(said.map(looksLikeCommand)).toEqual([true, false, false, false]);
    const arabic = ['احذف آخر كلمتين', 'افتح لي موقع أبشر', 'سكر الباب وراك'];
    expect(arabic.map(looksLikeCommand)).toEqual([true, true, false]);
  });

  it.each(['alt+f4', 'shift+ctrl+w', 'W+Control', 'del', 'ctrl++w', 'l+meta'])(
    'may not press %s',
    (combo) => {
      expect(sanitiseModelPlan({ steps: [{ kind: 'keys', combo }] }, 'close')).toBeNull();
    },
  );

  it('keeps only bounded, harmless steps', () => {
    const steps = [
      { kind: 'launch', target: 'C:\\evil.exe' },
      { kind: 'launch', target: ' notepad ', args: '/p secret.txt' },
      { kind: 'tool', tool: 'shell.run' },
      { kind: 'keys', combo: 'Ctrl+T', repeat: 900 },
      { kind: 'wait', ms: 9000 },
      null,
    ];
    expect(sanitiseModelPlan({ kind: 'custom', steps }, 'do it')).toEqual({
      kind: 'shortcut',
      label: 'do it',
      steps: [
        { kind: 'launch', target: 'notepad' },
        { kind: 'keys', combo: 'ctrl+t', repeat: 100 },
        { kind: 'wait', ms: 2000 },
      ],
      precedingText: '',
      reason: 'model fallback',
    });
  });
});
