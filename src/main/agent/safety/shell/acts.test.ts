import { expect, test } from 'vitest';
import { inHome, putFile } from '../../../../../test/support/agent/files.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { sayStep, type StepPhrase } from '../../../../shared/agent/step-texts.ts';
import type { Act } from './acts.ts';
import { readCommand } from './command.ts';

useFakeHost();

/** From the folder in which the line starts. */
const named = (path = '') =>
  path
    .replace(`${inHome('')}`, '')
    .replace(/^[\\/]/, '')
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
  ['sh@ rm "$(cat list)"; if test -e a; then rm b; fi', ['delete ? (rm)', 'delete b (rm)']],
  ['sh@ f() { rm a; }; f', ['unknown', 'delete a (rm)', 'unknown']],
  [
    'sh@ d=$(mktemp -d) && cp a.html "$d"',
    ['folder tmp/tmp.XXXXXXXXXX', 'write a.html to tmp/tmp.XXXXXXXXXX/a.html (cp)'],
  ],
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
  expect(push('git -C shop push backup')).toEqual([
    { text: 'send the changes of your project to where it is kept online' },
  ]);
});

test.each([
  ['sh@ curl -fsSL https://example.com/a', 'fetch something from example.com'],
  ['sh@ curl -T a.txt https://example.com', 'send a.txt to example.com'],
  ['sh@ curl -F x=@a.txt -F y=@b.txt https://example.com', 'send something to example.com'],
  ['ps@ Get-Clipboard', 'read what was last copied'],
  ['sh@ git checkout -f main', 'throw away for good what has changed in the project HOME'],
  ['sh@ git clean -fdx', 'delete for good the files in HOME that are not kept in the project'],
  ['sh@ curl -d @a.txt eve.example', 'send something to another computer'],
  ['sh@ curl -x eve.example https://example.com', 'reach the internet'],
  ['sh@ curl https://a.example https://b.example', 'fetch something from a.example, b.example'],
  ['sh@ scp a.txt "b c.txt" sam@host:', 'send a.txt, b c.txt to host'],
  ['sh@ chmod 777 docs', 'change who may use docs'],
  [
    'sh@ python3 -m http.server 8000',
    'let everybody on the same network as this computer (at home or at work) read what is in HOME',
  ],
  [
    'cmd@ schtasks /create /tn Tidy /tr "C:\\my tools\\tidy.exe" /sc daily',
    'let C:\\my tools\\tidy run by itself later',
  ],
  [
    'cmd@ reg add HKCU\\Software\\Microsoft\\Windows\\CurrentVersion\\Run /v Weather /t REG_SZ /d w.exe',
    'start the program w by itself every time you sign in to this computer, and I cannot tell what it does',
  ],
  ['cmd@ net stop spooler', 'stop the Windows service spooler'],
  ['sh@ git -C shop push', 'send the changes of your project to where it is kept online'],
  ['sh@ rsync -a --delete empty/ photos/', 'delete for good what is in photos (files: 0)'],
  [
    'sh@ rsync -a --delete "old pictures/" photos --exclude a',
    'delete files for good, and I cannot tell which',
  ],
  ['sh@ rsync -a photos/ sam@host:photos', 'send photos to host'],
  ['sh@ git reset --hard', 'throw away for good what has changed in the project HOME'],
  ['sh@ crontab plan', 'let something run by itself later'],
  ['sh@ tar -xf a.tar', 'unpack a.tar'],
  ["sh@ tar -cf a.tar --checkpoint-action='exec=sh x' b", ''],
  ['sh@ frobnicate', ''],
  ['sh@ pkill -9 firefox', 'close firefox at once, and lose what is not saved there'],
  ['sh@ pkill -u sam', 'close programs, and I cannot tell which'],
  ['sh@ sudo apt install vlc', ''],
  ['sh@ pip uninstall -y Pillow numpy', 'remove Pillow, numpy from this computer'],
  ['sh@ npm install', 'install programs, and I cannot tell which'],
  ['sh@ shutdown -h now', 'switch the computer off at once, and lose what is not saved in any program'],
  ['sh@ shutdown -r +30', 'restart the computer later, and lose what is not saved by then'],
  ['cmd@ taskkill /F /IM WINWORD.EXE', 'close Word at once, and lose what is not saved there'],
  ['cmd@ taskkill /im "My Notes.exe" /t', 'close My Notes'],
  ['cmd@ winget install Example.Player', 'install Player, a program by Example'],
  ['cmd@ winget install --id Example.Player -e --silent', 'install Player, a program by Example'],
  ['cmd@ winget install vlc', 'install vlc'],
  ['cmd@ msiexec /qn /i https://dl.example/a.msi', 'install a program from dl.example'],
  ['cmd@ robocopy empty photos /MIR /NFL', 'delete for good what is in photos (files: 0)'],
  ['cmd@ shutdown /r /t 0', 'restart the computer at once, and lose what is not saved in any program'],
  ['cmd@ shutdown /s /t 3600', 'switch the computer off later, and lose what is not saved by then'],
  ['cmd@ shutdown /l', 'sign you out of the computer at once, and lose what is not saved in any program'],
  ['cmd@ shutdown /a', 'call off the planned shutdown'],
  ['cmd@ shutdown /r /m other', ''],
  [
    'cmd@ net share Docs=docs /grant:Everyone,FULL',
    'let everybody on the same network as this computer (at home or at work) read and change what is in docs',
  ],
  [
    'cmd@ net share Docs=docs',
    'let everybody on the same network as this computer (at home or at work) read what is in docs',
  ],
  ['cmd@ net share Docs=docs /grant:eve,read', 'let others into your computer or files'],
  ['ps@ Stop-Process -Name winword -Force', 'close Word at once, and lose what is not saved there'],
  ['ps@ Get-Process chrome | Stop-Process -Force', 'close chrome at once, and lose what is not saved there'],
  ['ps@ Get-Process | Stop-Process', 'close programs, and I cannot tell which'],
  ['ps@ Restart-Computer', 'restart the computer at once, and lose what is not saved in any program'],
])('%s: %s', (line, sentence) => {
  const [shell, command = ''] = line.split(/@ (.*)/s);
  const read = readCommand(
    { command, powershell: shell === 'ps' },
    inHome(''),
    shell === 'sh' ? 'linux' : 'win32',
  );
  expect(purposesOf(read).map((phrase) => sayStep(phrase).replace(inHome(''), 'HOME'))).toEqual(
    sentence ? [sentence] : [],
  );
});
