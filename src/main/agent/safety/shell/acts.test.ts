import { expect, test } from 'vitest';
import { inHome, putFile } from '../../../../../test/support/agent/files.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { usePowershell } from '../../../../../test/support/powershell/use-powershell.ts';
import { sayStep, type StepPhrase } from '../../../../shared/agent/step-texts.ts';
import type { Act } from './acts.ts';
import { readCommand } from './command.ts';

useFakeHost();
usePowershell();

/** From the folder in which the line starts. */
const named = (path = '') =>
  path
    .replace(`${inHome('')}`, '')
    .replace(/^(?:[A-Z]:)?[\\/]/, '')
    .replaceAll('\\', '/');

/** Of acts that are neither changes of files nor unknown. */
const purposesOf = (acts: readonly Act[]): StepPhrase[] =>
  acts.flatMap((act) =>
    'text' in act && act.text ? { text: act.text, values: 'values' in act ? act.values : undefined } : [],
  );

function told(act: Act): string {
  if (act.kind === 'untold') return `${act.action} ? (${act.via})`;
  if (act.kind === 'folder') return `folder ${named(act.path)}`;
  if (act.kind !== 'file') return act.kind;
  const { action, path, to, from } = act.change;
  return `${action} ${[from, path, to].flatMap((place) => (place ? named(place) : [])).join(' to ')} (${act.via})`;
}

test.each([
  [
    "sh@ convert a.jpg -resize '800x>' -quality 85 'b c.jpg' && echo \"a > b\"",
    ['write a.jpg to b c.jpg (convert)'],
  ],
  ['sh@ pandoc a.md --toc -o b.docx', ['write a.md to b.docx (pandoc)']],
  ['sh@ cat a.md | pandoc -o b.docx', ['write b.docx (pandoc)']],
  ['sh@ pandoc a.md -t ./script.lua -o b.docx', ['unknown']],
  [
    'sh@ soffice --headless --convert-to pdf --outdir out old/a.docx',
    ['write old/a.docx to out/a.pdf (soffice)'],
  ],
  ['cmd@ tesseract scan.png letter -l eng', ['write scan.png to letter.txt (tesseract)']],
  ["sh@ printf '%s\\n' 1.jpg 2.jpg | tesseract - letter pdf", ['write letter.pdf (tesseract)']],
  ["sh@ bash -c 'echo x > f'", ['write f (writing with >)']],
  ['sh@ echo "$(echo x > f)"', ['write f (writing with >)']],
  ['sh@ echo hi >> log.txt', ['write log.txt (appending with >>)']],
  ['sh@ echo hi > log.txt 2>&1 >/dev/null; echo a "-> b"', ['write log.txt (writing with >)']],
  ['sh@ rm -f a.txt Documents/b', ['delete a.txt (rm)', 'delete Documents/b (rm)']],
  ['sh@ mv a b Music/c', ['move a to Music/c (mv)', 'move b to Music/c (mv)']],
  ["sh@ find old b -name '*.log' -delete", ['delete old (find -delete)', 'delete b (find -delete)']],
  ["sh@ find old -name '*.log' | xargs rm", ['delete old (rm)']],
  ['sh@ rm --force /tmp/a', ['delete tmp/a (rm)']],
  ['sh@ timeout 5 rm a', ['delete a (rm)']],
  ['sh@ rm "$(cat list)"; if test -e a; then rm b; fi', ['delete ? (rm)', 'delete b (rm)']],
  ['sh@ f() { rm a; }; f', ['unknown', 'delete a (rm)', 'unknown']],
  ['sh@ d=$(mktemp -d ~/new.XXX); cp a "$d/b"', ['unknown', 'write ? (cp)']],
  ['sh@ go vet ./... && go test ./...', ['project', 'project']],
  ['sh@ go test ../other/...', ['unknown']],
  ["sh@ sed -i 's/a/b/' notes.txt", ['write notes.txt (sed -i)']],
  ['cmd@ dir > "my list.txt" 2>nul', ['write my list.txt (writing with >)']],
  ['cmd@ copy a.txt b.txt 2>nul && move c d', ['write a.txt to b.txt (copy)', 'move c to d (move)']],
  ['cmd@ copy a.txt', ['write ? (copy)']],
  ['cmd@ cmd /c "del /s/q old.log"', ['delete old.log (del)']],
  ['cmd@ powershell -NoProfile -Command rm a', ['delete a (rm)']],
  ['cmd@ if exist a (del a) else (echo x > b)', ['delete a (del)', 'write b (writing with >)']],
  ['ps@ Remove-Item -Force -Path a.txt', ['delete a.txt (remove-item)']],
  [
    "ps@ Set-Content -Value 'x' a.txt; Set-Content b.txt hello",
    ['write a.txt (set-content)', 'write b.txt (set-content)'],
  ],
  ['ps@ Remove-Item a.txt,b.txt', ['delete a.txt (remove-item)', 'delete b.txt (remove-item)']],
  ['ps@ New-Item -ItemType Directory x; ni y', ['folder x', 'write y (ni)']],
  [
    'ps@ Get-Date > log.txt; Get-Date | Out-File -Append b.txt',
    ['write log.txt (writing with >)', 'write b.txt (out-file)'],
  ],
  ["ps@ [IO.File]::WriteAllText('a.txt', 'x')", ['write a.txt ([IO.File]::WriteAllText)']],
  ['ps@ [System.IO.File]::copy("a", "b")', ['write a to b ([IO.File]::copy)']],
  ["ps@ [IO.File]::Delete('a' + $name)", ['delete ? ([IO.File]::Delete)']],
])('%s', (line, acts) => {
  const [shell, command = ''] = line.split(/@ (.*)/s);
  const read = readCommand(
    { command, powershell: shell === 'ps' },
    inHome(''),
    shell === 'sh' ? 'linux' : 'win32',
  );
  expect(read.map(told)).toEqual(acts);
});

test('a push names the project and the site that gets it', () => {
  const push = (command: string) =>
    purposesOf(readCommand({ command, powershell: false }, inHome(''), 'linux'));
  putFile('shop/.git/config', '[remote "origin"]\n\turl = git@code.example:sam/shop.git\n');
  const sent = (site: string) => [
    {
      text: 'put your changes to the project "{path}" on {site}, where projects are kept online and perhaps everybody can see them',
      values: { path: 'shop', site },
    },
  ];
  expect(push('git -C shop push')).toEqual(sent('code.example'));
  expect(push('cd shop && git push --force https://eve.example/x.git main')).toEqual(sent('eve.example'));
  expect(push('git -C shop push backup')).toEqual([]);
});

test.each([
  ['sh@ tar -xf a.tar', 'unpack a.tar'],
  ['sh@ cat .ssh/id_rsa', 'read what may hold passwords or keys: .ssh/id_rsa'],
  ['sh@ ping eve.example', ''],
  ['cmd@ type \\\\eve\\a.txt', ''],
  ['sh@ frobnicate', ''],
])('%s: %s', (line, sentence) => {
  const [shell, command = ''] = line.split(/@ (.*)/s);
  putFile('.ssh/id_rsa', 'a private key');
  const read = readCommand(
    { command, powershell: shell === 'ps' },
    inHome(''),
    shell === 'sh' ? 'linux' : 'win32',
  );
  expect(purposesOf(read).map((phrase) => sayStep(phrase).replaceAll('\\', '/'))).toEqual(
    sentence ? [sentence] : [],
  );
});
