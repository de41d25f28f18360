import { expect, test } from 'vitest';
import { actionFromWords, readDocFromWords } from './action-words.ts';
import { todosFrom } from './action-texts.ts';
import { agentLineFor, ASK_AGENT_LINES, matchRun, tookParts } from './agent-turns.ts';
import { fillRecipe, unfilledBlank } from './blanks.ts';
import { chatTitle, groupChats } from './chat-list.ts';
import { answerPlainText } from './citation-marks.ts';
import { fittingActions } from './fitting-actions.ts';
import { askRoute } from './route.ts';
import { sanitiseChat } from './stored-chat.ts';

test('tells work from questions', () => {
  const work = [
    'Remind me to call the bank tomorrow at 9',
    'فكرني أكلم البنك بكرة',
    'فكرني بعد ساعة أكلم ماما',
    'Send Sam the deck',
    'Make a PDF of my notes',
    'Please, could you please delete the old drafts',
    "I'd like you to book a table",
    'Can you send it to Sam?',
    'Send it?',
    'Can you clean up my inbox?',
    'Could you turn off the wifi?',
    'Search flights on the site',
    'Add dentist to my calendar on Friday at 3',
    'Schedule a call with Anna',
    'Set alarm for 7',
    "Text mum that I'm late",
    'email lina about the invoice',
    'Reply to omar that I agree',
    '“Delete the file”',
    'لو سمحت ابعتلي الملف',
    'اعمل بي دي اف',
    'ممكن تفتح الملف؟',
    'بدي ابعت ايميل لسارة',
    'أنشئ ملفًا بالملخص',
    'ابعت إيميل لسارة إني هتأخر',
  ];
  const questions = [
    'Remind me in which meeting we said that',
    'Remind me in short what we said',
    'فكرني قلنا إيه',
    'فكرني باللي اتقال',
    ' " ',
    'What did Sam promise?',
    'Make sense of my week',
    "I'd like to know who called",
    'Is the deck ready?',
    'Emails from Sam',
    'Email from Sam about the lease',
    "Mark's opinion on the launch",
    'Mark said what about the price?',
    'Email address of the plumber',
    'Email messages about the invoice',
    'Text message about the party',
    "Open questions from Monday's meeting",
    'Start date of the lease?',
    'Schedule for tomorrow',
    'Reminders for this week',
    'Order I placed last week',
    'Delete, was that the word he used, or archive?',
    'Search my notes',
    'Summarise my meetings',
    'Can you tell me what Sam said?',
    'مين كلمني امبارح',
    'شغل أحمد وصل لفين',
    'سجلت إيه امبارح',
    'فكرني سارة قالت إيه امبارح',
  ];
  expect(work.filter((message) => askRoute(message) !== 'agent')).toEqual([]);
  expect(questions.filter((message) => askRoute(message) !== 'ask')).toEqual([]);
  expect([askRoute('Close the book and test me'), askRoute('Close the book and test me', true)]).toEqual([
    'agent',
    'ask',
  ]);
});

test.each([
  ['Save this to Google Docs called Q3 Plan', 'gdoc Q3 Plan'],
  ['Save this to Google Docs.', 'gdoc '],
  ['make this into a todo list', 'todos '],
  ['turn it in to tasks', 'todos '],
  ['Create tasks from this', 'todos '],
  ['keep it in my notes', 'note '],
  ['email this to Sam', 'email Sam'],
  ['email this to Sam, please.', 'email Sam'],
  ['Email this to Sam', null],
  ['Email Sam Lee that', 'email Sam Lee'],
  ['send this to the agent', 'agent '],
  ['Add this to my calendar tomorrow at 3pm', 'calendar tomorrow at 3pm'],
  ['remind me about this tomorrow at 9', 'reminder tomorrow at 9'],
  ['Put that in an email to Luis', 'email Luis'],
  ['Email Luis about that', null],
  ['Put this notes folder on my desktop', null],
  ['Save this as a note about the budget', 'note '],
  ['Keep this note for later', 'note '],
  ['ابعتها إلى سام', 'email سام'],
  ['ابعت إيميل لسارة إني هتأخر', null],
  ['سجل ملاحظة إن السباك اسمه كليف', null],
  ['احفظ في الملاحظات', 'note '],
  ['احفظ في جوجل دوكس', 'gdoc '],
  ['ابعت لسارة', 'email ساره'],
  ['ضيف في التقويم بكرة الساعة 3', 'calendar بكره الساعه 3'],
  ['ضيف في التقويم ميعاد الدكتور بكرة', null],
  ['اعمل مهام', 'todos '],
  ['اعملها مهام', 'todos '],
  ['اعمل مهام للمشروع الجديد', null],
  ['حطها على التقويم بكرة', 'calendar بكره'],
  [`email this to ${'a'.repeat(160)}`, null],
])('%s asks for: %s', (message, expected) => {
  const action = actionFromWords(message);
  expect(action && `${action.kind} ${action.arg}`).toBe(expected);
});

test('reads which document is to be read aloud', () => {
  expect(readDocFromWords('Read my latest Google Doc')).toEqual({ latest: true });
  expect(readDocFromWords('Please read my doc called “Q3 Plan”')).toEqual({ name: 'Q3 Plan' });
  expect(readDocFromWords('read my doc aloud')).toBeNull();
  expect(readDocFromWords('اقرا مستند الميزانية الجديدة')).toEqual({ name: 'الميزانية الجديدة' });
});

test.each([
  ['It is blue.', 'note'],
  ['- Call Sam\n- You should pay\n- Rest', 'todos note'],
  ['Your call with Sam is tomorrow at 3pm.', 'calendar reminder'],
  ['The review starts 9:30.', 'reminder note'],
  ['The rent is due Friday.', 'reminder note'],
  ['Subject: Rent\n\nHi Sam', 'email note'],
])('%j fits: %s', (answer, shown) => expect(fittingActions(answer).shown.join(' ')).toBe(shown));

test('takes to-dos from lists, or else from whole sentences', () => {
  expect(todosFrom('Here:\n- [ ] **Call** Sam [note:1]\n2) Pay\n* call Sam;')).toEqual(['Call Sam', 'Pay']);
  expect(todosFrom('Call Sam. You must pay the rent!')).toEqual(['You must pay the rent!']);
  expect(todosFrom('I found nothing that you promised. There are no open tasks. لا توجد مهام اليوم.')).toEqual(
    [],
  );
  expect(todosFrom('No, first call Sam.')).toEqual(['No, first call Sam']);
  for (const [answer, count] of [
    ['I found no meetings today, but you promised Ben the slides.', 1],
    ['لا توجد اجتماعات اليوم، لكنك وعدت سارة بالتقرير.', 1],
    ['I found nothing in your notes, but I can look again.', 0],
    ['لم أجد شيئًا في ملاحظاتك، لكنني أستطيع البحث مجددًا.', 0],
  ] as const)
    expect(todosFrom(answer)).toHaveLength(count);
  expect(answerPlainText('**Yes** [m1@01:05] .')).toBe('Yes.');
});

test('finds blanks, but none in code, and fills them', () => {
  expect(unfilledBlank('Prepare [inaudible] my call with [name]')).toEqual({
    index: 33,
    length: 6,
    name: 'name',
  });
  expect(unfilledBlank('Ask ___ about it')).toMatchObject({ index: 4, name: '' });
  expect(unfilledBlank('Write about <topic>')).toMatchObject({ index: 12, name: 'topic' });
  const code = [
    'What does `<div>` do?',
    'What is list[index]?',
    'Why does `${name}` fail?',
    'What is a[i](x)?',
  ];
  expect(code.filter(unfilledBlank)).toEqual([]);
  expect(fillRecipe('{person} on {topic}', { person: 'Sam' })).toBeNull();
  expect(fillRecipe('{person} on {topic}', { person: ' [Sam] ', topic: 'rent' })).toBe('Sam on rent');
});

test('titles and groups chats', () => {
  const words = 'word '.repeat(20);
  expect(chatTitle(words)).toBe(`${'word '.repeat(12).trim()}…`);
  expect(chatTitle('a'.repeat(70))).toBe(`${'a'.repeat(64)}…`);
  const now = new Date(2026, 2, 10, 0, 40);
  const at = (day: number, hour: number) => ({ updatedAt: new Date(2026, 2, day, hour).toISOString() });
  const groups = groupChats([at(3, 5), at(10, 0), at(9, 23), { updatedAt: 'never' }], now);
  expect(groups.map(({ group, chats }) => `${group} ${chats.length}`)).toEqual([
    'today 2',
    'yesterday 1',
    'week 1',
  ]);
});

test('makes a stored chat safe, whatever it holds', () => {
  const turn = (fields: object) => ({ role: 'assistant', text: 'x', ...fields });
  const chat = sanitiseChat({
    id: 'chat-1',
    title: ' ',
    turns: [
      { role: 'system', text: 'x' },
      { role: 'user', text: 'Who?', work: { ms: 1, steps: [] } },
      turn({ text: 7 }),
      turn({
        citations: [
          { key: 'note:1', kind: 'note' },
          { key: 'x', kind: 'odd' },
        ],
        nothing: { connected: 'no' },
      }),
    ],
  });
  expect(chat).toMatchObject({ title: 'Who?', createdAt: '1970-01-01T00:00:00.000Z' });
  expect(chat?.turns).toMatchObject([
    { role: 'user' },
    { citations: [{ key: 'note:1', label: 'note:1' }], nothing: { meetings: 0, connected: [] } },
  ]);
  expect(chat?.turns[0]).not.toHaveProperty('work');
  expect(sanitiseChat({ id: '../x' })).toBeNull();
});

test('pairs a request with its run, and tells its time', () => {
  const runs = [
    { id: 'old', task: 'make a folder', startedAt: 1000 },
    { id: 'second', task: 'Make a folder.', startedAt: 9000 },
    { id: 'first', task: 'make a  folder for Sam', startedAt: 8000 },
  ];
  expect(matchRun(runs, 'Make a folder', 10_000)?.id).toBe('first');
  expect(matchRun(runs, 'Make a folder', 10_000, new Set(['first']))?.id).toBe('second');
  expect(agentLineFor(`${ASK_AGENT_LINES.working.slice(0, 40)}…`)).toBe(ASK_AGENT_LINES.working);
  expect([400, 59_500, 90_000, 0].map(tookParts)).toEqual([
    { unit: 's', value: 1 },
    { unit: 'min', value: 1 },
    { unit: 'min', value: 2 },
    null,
  ]);
});
