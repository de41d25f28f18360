import { expect, test } from 'vitest';
import { analyseIntent } from './intent.ts';
import { protectLiterals } from './protect.ts';

test.each([
  ['please name the file quarterly report dot PDF', 'quarterly report.pdf', 'filename'],
  ['save it to c colon backslash temp', 'c:\\temp', 'path'],
  ['name the file user list dot csv in kebab case', 'user-list.csv', 'filename'],
  ['call it user underscore id', 'user_id', 'identifier'],
  ['user id in camel case', 'userId', 'identifier'],
  ['snake case user id', 'user_id', 'identifier'],
  ['all caps hello world', 'HELLO WORLD', 'identifier'],
  ['type exactly hello world', 'hello world', 'verbatim'],
  ['type exactly hello world full stop', 'hello world.', 'verbatim'],
  ['rename it to user underscore id', 'user_id', 'identifier'],
  ['call it user dot id', 'user dot id', 'identifier'],
  ['name the variable user id in camel case', 'userId', 'identifier'],
  ['Max retries in screaming snake case.', 'MAX_RETRIES', 'identifier'],
  ['the email is sales dot team at example dot com', 'sales.team@example.com', 'email'],
  ['The email is nadia@example.com.', 'nadia@example.com', 'email'],
  ['the link is w w w dot example dot com', 'www.example.com', 'url'],
  ['run the command git status', 'git status', 'command'],
  ['run the command ls dash la pipe grep foo', 'ls -la | grep foo', 'command'],
  ['run the command git add dot', 'git add .', 'command'],
  ['exactly: version three point five', 'version 3.5', 'verbatim'],
  ['type exactly open paren a plus b close paren', '(a + b)', 'verbatim'],
  ['name the file تقرير الشهر dot pdf', 'تقرير الشهر.pdf', 'filename'],
])('%j is the literal %j', (spoken, literal, kind) => {
  expect(analyseIntent(spoken)).toMatchObject({ text: literal, kind, verbatim: true, literals: [literal] });
});

test.each([
  ['open index dot HTML now', 'open index.html now', ['index.html']],
  [
    'its half dash life in src slash main dot util',
    'its half-life in src/main.util',
    ['half-life', 'src/main.util'],
  ],
  [
    'a check dash in at a not dash for dash profit',
    'a check-in at a not-for-profit',
    ['check-in', 'not-for-profit'],
  ],
  [
    'rest for ten days period follow hyphen up in May',
    'rest for ten days period follow-up in May',
    ['follow-up'],
  ],
  ['the endpoint is slash API slash users now', 'the endpoint is /api/users now', ['/api/users']],
  ['his slash her to dash do list', 'his/her to-do list', ['his/her', 'to-do']],
  ['run git push dash dash force and hope', 'run git push --force and hope', ['--force']],
  ['mail nadia at example dot com', 'mail nadia@example.com', ['nadia@example.com']],
  ['افتح ملف user underscore id دلوقتي', 'افتح ملف user_id دلوقتي', ['user_id']],
])('%j is prose that holds literals', (spoken, text, literals) => {
  expect(analyseIntent(spoken)).toMatchObject({
    text,
    literals,
    verbatim: false,
    reason: 'prose with protected literals',
  });
});

test.each([
  'exactly hello',
  "Exactly, that's my point.",
  'the dot com era',
  'the hyphen is optional',
  'Rename the folder to photos full stop',
  'Stop shouting in all caps',
  'She used the word dash in her essay.',
  'We meet on Thursday dash in the big room',
  'My sister dash Anna dash lives in Leeds',
  'My phone is on the dash in the car',
  'My dash cam saw it, and the front dash cam too',
  'we finished period then left',
  'We slash prices, so I had to dash home',
  'Great point Omar, the trial period fees',
  'we wrote all seven of these names in camel case',
  'We should use camel case for the names.',
  'why does he write everything in all caps',
  'All caps must be white',
  'Camel case looks odd.',
  'Lowercase letters only, please.',
  'The heading should be in title case.',
  'Please rename the file before you send it.',
  'Name the project after your daughter.',
  'Write exactly what you saw.',
  'Type literally anything.',
  'Put exactly two in each box.',
  'My boss always writes in all caps.',
  'Run the command twice if it fails.',
  'Run the command again.',
  'The email is ready.',
  'Save the document before you leave.',
  'Can you call this client back today?',
  'Save it as a draft.',
  'Save it as report.pdf and send it to me.',
  'The website is example.com, by the way.',
])('%j is plain prose', (text) => {
  expect(analyseIntent(text)).toEqual({
    text,
    verbatim: false,
    kind: 'prose',
    literals: [],
    reason: 'prose',
  });
});

test('keeps what introduces an address where there is room for a sentence', () => {
  const said = 'the email is sales at example dot com';
  expect(analyseIntent(said, { singleLineField: false })).toMatchObject({
    text: 'the email is sales@example.com',
    literals: ['sales@example.com'],
  });
  expect(analyseIntent(said, { singleLineField: true }).text).toBe('sales@example.com');
});

test('takes plain words for a name only in a field that may hold one', () => {
  const said = 'save it as my notes';
  expect(analyseIntent(said, { singleLineField: true })).toMatchObject({
    text: 'my notes',
    kind: 'filename',
  });
  expect(analyseIntent(said).text).toBe(said);
  expect(analyseIntent(said, { singleLineField: true, surface: 'chat' }).text).toBe(said);
  for (const task of ['Call this client back today', 'Save it as soon as you can'])
    expect(analyseIntent(task, { singleLineField: true }).text).toBe(task);
});

test.each([
  ['the file name is final report', 'final report'],
  ['rename the folder to my old notes', 'my old notes'],
  ['save it to budget full stop', 'budget'],
])('takes the name out of %j where a file is named', (said, name) => {
  expect(analyseIntent(said, { singleLineField: true, fieldName: 'File name:' }).text).toBe(name);
  expect(analyseIntent(said, { surface: 'files' }).text).toBe(name);
  expect(analyseIntent(said, { singleLineField: true }).text).toBe(said);
});

test.each([
  ['please name the file a dot pdf', {}, '"name the file" — delivered the filename exactly'],
  ['get user name in camel case', {}, 'camel case requested'],
  ['my-project', { singleLineField: true, fieldName: 'Name' }, 'single-line Name — delivered exactly'],
  ['my project', { singleLineField: true }, 'prose'],
  ['git status', { surface: 'terminal' }, 'terminal focused — no rewriting'],
  ['call it x', { enabled: false }, 'smart formatting off'],
  [' ', {}, 'empty'],
] as const)('gives the reason for %j with %j', (text, options, reason) => {
  expect(analyseIntent(text, options).reason).toBe(reason);
});

test.each([
  ['Git status.', 'git status'],
  ['ls dash la', 'ls -la'],
  ['npm install dash dash save dash dev typescript', 'npm install --save-dev typescript'],
  ['docker run dash dash rm dash it ubuntu', 'docker run --rm -it ubuntu'],
  ['git checkout dash b feature slash login', 'git checkout -b feature/login'],
  ['cd my dash project', 'cd my-project'],
  ['cd dot dot', 'cd ..'],
  ['git add dot', 'git add .'],
  ['rm dash r slash tmp slash old', 'rm -r /tmp/old'],
  ['cat slash etc slash hosts', 'cat /etc/hosts'],
  ['cd tilde slash projects', 'cd ~/projects'],
  ['dot slash gradlew build', './gradlew build'],
  ['I agree.', 'I agree'],
  ['The dash is missing in the title of the page', 'The dash is missing in the title of the page'],
  ['Fix the failing test in the login page.', 'Fix the failing test in the login page.'],
])('writes %j to a terminal', (said, command) => {
  expect(analyseIntent(said, { surface: 'terminal' }).text).toBe(command);
});

test('restores a placeholder wherever a model put it, and drops one that it made up', () => {
  const { text, restore } = protectLiterals('see index.html now', ['absent', 'index.html']);
  expect(text).toBe('see \u0002L1\u0003 now');
  expect(restore('\u0002L1\u0003, \u0002L1\u0003\u0002L0\u0003\u0002L7\u0003')).toBe(
    'index.html, index.html',
  );
});
