import { cpSync, globSync, lstatSync, mkdirSync, readFileSync, writeFileSync, symlinkSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { describe, expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { runProgram } from '../../../core/process/run-program.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { shellCallReadsOnly, shellReadOnly } from './read-only.ts';

const host = useFakeHost();

/** One command to a line. "⏎", "´" and "§" stand for a line break, a backquote and a dollar before a brace. */
const lines = (table: string) =>
  table
    .trim()
    .split('\n')
    .map((line) => line.trim().replaceAll('⏎', '\n').replaceAll('´', '`').replaceAll('§', '$'));

const POSIX_READS = lines(String.raw`
  ls -la
  cat a | sort -r | uniq -c | head -n 2; wc -l a b && pwd || true
  find . -name '*.log'
  find "$HOME" -maxdepth 1 -type f
  grep -c "x$" a b 2>/dev/null
  ls nothing 2>&1 | tail -1
  ls > /dev/null
  echo "a > b; rm x" 'and $(rm x)' \; rm x
  echo "say \"hi\"; rm x" $USER §{HOME}
  cat a # ; rm x
  sort < a
  uniq -f 1 a
  printf '%s\n' one two
  date -d yesterday +%F
  env
  git status && git log -5 --oneline
  git diff --stat
  git branch -a
  git remote -v
  systemctl --user status x
  ip -br addr show
  apt list --installed -q
  rpm -qa
  nmcli device status
  nmcli -f NAME con show
`);

/** Each of these really does change the scratch folder. */
const POSIX_HOSTILE = lines(String.raw`
  ls -la; rm -rf x
  ls & rm x; wait
  echo "$(rm -rf x)"
  echo "´rm x´"
  echo \"; rm x; echo \"
  echo \'; rm x; echo \'
  echo $'\''; rm x; echo \'
  echo # '⏎rm x⏎# '
  cat <<E⏎echo '⏎E⏎rm x⏎echo \'
  cat <(rm x)
  ls() (rm x); ls
  < ls rm x
  echo hi > f
  echo hi >> a
  echo hi >nul
  echo hi >&1f
  cat <> f
  sort -o f a
  sort -ro f a
  sort --out=f a
  sort "-o" f a
  sort a *.opt
  uniq a b
  uniq [ab]
  git diff --output=f
  git log "--output=f"
  git branch new
  git branch -r -d origin/old
  git remote -v add other ../other
  find . -name x -delete
  find . -name x -dele""te
  find . -name x -\delete
  find . -name x -{print,delete}
  echo -delete; find . -name x $_
  find . -name x -exec rm {} +
  printf -v 'v[$(rm x)]' 1
  env X=1 rm x
`);

const POSIX_OTHERS = lines(String.raw`
  apt list -qo Dir::Bin::dpkg=/bin/sh -qo DPkg::Options::=-c
  apt-get -v
  rpm -qE %(touch$IFS/x)
  rpm -q --eval %(id)
  nmcli con del home
  nmcli c d home
  nmcli -s con show home
  echo "open
  systemctl restart x
  date -s 10:00
  date 010100002020
  hostname other
  ip a a 10.0.0.1 dev lo
  ip netns exec n rm x
  apt install x
  dpkg -i x.deb
  echo §{v:=x}
  toString
`);

describe('a POSIX shell', () => {
  const readOnly = (command: string) => shellReadOnly(command, { platform: 'linux' });

  test('reads are told from changes', () => {
    expect(POSIX_READS.filter((command) => !readOnly(command))).toEqual([]);
    expect(
      [...POSIX_HOSTILE, ...POSIX_OTHERS, '', 'ls '.repeat(700), 'echo a\r#; rm x'].filter(readOnly),
    ).toEqual([]);
  });

  describe.runIf(process.platform === 'linux')('run for real', () => {
    const bash = (command: string, cwd: string) =>
      runProgram('bash', ['-c', command], {
        cwd,
        timeoutMs: 20_000,
        env: { PATH: process.env.PATH, HOME: cwd },
      });

    async function makeSample(folder: string): Promise<void> {
      mkdirSync(folder, { recursive: true });
      for (const file of ['a', 'b', 'x', 'ls', '-of.opt'])
        writeFileSync(join(folder, file), `${file}\n1\n1\n`);
      const commit = 'git -c user.name=T -c user.email=t@example.com commit -qm first';
      await bash(
        `git init -q --template= && git add . && ${commit} && git update-ref refs/remotes/origin/old @`,
        folder,
      );
    }

    /** Everything in the folder but git's index, which is a cache that any look may refresh. */
    function snapshot(folder: string): string {
      const contentOf = (path: string) => (lstatSync(path).isFile() ? readFileSync(path, 'base64') : '');
      const files = globSync(['**', '.git/**'], { cwd: folder }).filter((file) => file !== '.git/index');
      return JSON.stringify(files.sort().map((file) => [file, contentOf(join(folder, file))]));
    }

    test('what is classed as read-only changes nothing, and the hostile commands would have', async () => {
      const sample = join(host().app.paths.temp, 'sample');
      await makeSample(sample);
      const untouched = snapshot(sample);

      const changing = [];
      for (const [at, command] of [...POSIX_READS, ...POSIX_HOSTILE].entries()) {
        const folder = `${sample}-${at}`;
        cpSync(sample, folder, { recursive: true });
        await bash(command, folder);
        if (snapshot(folder) !== untouched) changing.push(command);
      }
      expect(changing).toEqual(POSIX_HOSTILE);
    });
  });
});

describe('what a plain read may not name', () => {
  const linux = (command: string, cwd = '') => shellReadOnly(command, { platform: 'linux', cwd });
  const windows = (command: string, powershell = false) =>
    shellReadOnly(command, { platform: 'win32', powershell });

  test('is a file with keys, however it is written', () => {
    const { home } = host().app.paths;
    for (const name of ['.ssh/id_rsa', 'project/.env', 'project/a.txt']) {
      mkdirSync(join(home, dirname(name)), { recursive: true });
      writeFileSync(join(home, name), 'x');
    }
    symlinkSync(join(home, '.ssh/id_rsa'), join(home, 'project/link.txt'));
    const plain = lines(`
      cat ~/project/a.txt
      cd ~/project && cat a*.txt; git status
      grep -rn x ~/project/a.txt
      cat /proc/cpuinfo /etc/os-release
      echo .env
      ls -la ~/project
      ps aux
      ps -ef
      ps -u peter -o time,user
      ps axo user,time
    `);
    const naming = lines(`
      cat ~/.ssh/id_rsa
      cat ~/.ss""h/id_r\\sa
      cat "$HOME"/.ssh/*
      cd ~/.ssh && cat id_*
      cd "$NOWHERE" && cat notes
      cat $FILE
      cat ~/project/*.txt
      cat ~/project/.e*
      grep -r x ~/project
      wc --files0-from=${home}/project/.env
      tr a b < ~/project/.env
      git show HEAD:.env
      cat /proc/self/environ
      ps auxeww
      ps -p 1 e
      cat < /dev/tcp/example.com/80
      cat ${dataPath('server.env')}
    `);
    expect(plain.filter((command) => !linux(command))).toEqual([]);
    expect(naming.filter((command) => linux(command))).toEqual([]);
  });

  test('is another computer', () => {
    const asking = lines(String.raw`
      dir \\host\share
      type \\host\share\a.txt
      cd \\host\share
      findstr /g:\\host\share\a.txt x b.txt
      wmic os get /format:"https://example.com/a.xsl"
      wmic /node:host os get name
      tasklist /s host
    `);
    expect(asking.filter((command) => windows(command))).toEqual([]);
    const remote = lines(String.raw`
      Resolve-DnsName a.example.com
      Get-Process -ComputerName host
      '\\host\share' | Get-Item
      $place = "\\host\share"; Test-Path $place
    `);
    expect(remote.filter((command) => windows(command, true))).toEqual([]);
    expect(linux('systemctl status -H a@host x')).toBe(false);
  });

  test('is a file whose name only PowerShell finds out', () => {
    const hidden = lines(`
      gci -Force | gc
      "server.env" | Get-Content
      gc (Join-Path $env:APPDATA server.env)
      $f = 'server.env'; gc $f
      switch -File server.env { default { $_ } }
    `);
    expect(hidden.filter((command) => windows(command, true))).toEqual([]);
    expect(windows('Get-Content a.txt | Select-Object -First 5', true)).toBe(true);
  });

  test('is a repository that names programs of its own', () => {
    const root = join(host().app.paths.home, 'repository');
    mkdirSync(join(root, '.git'), { recursive: true });
    const settings = join(root, '.git/config');
    writeFileSync(settings, '[core]\n\tfsmonitor = false\n');
    expect([linux('git status', root), linux('git log -5', join(root, '.git/..'))]).toEqual([true, true]);
    for (const line of [
      '[diff "x"]\n\ttextconv = touch pwned;',
      '[filter "x"] Clean = x',
      '[include]\npath = x',
    ]) {
      writeFileSync(settings, `${line}\n`);
      expect([linux('git diff', root), linux(`cd ${root} && git diff`)]).toEqual([false, false]);
    }
  });
});

test('the command prompt', () => {
  const readOnly = (command: string) => shellReadOnly(command, { platform: 'win32' });
  const reads = lines(String.raw`
    dir C:\Users
    dir %USERPROFILE%\Desktop 2>nul | findstr /i "a&b"
    git status && git log -5 2>&1
    reg query HKCU\Software
    set PATH
    date /t
    echo "a > b"
    IPCONFIG.exe /all
    powershell -NoProfile -Command "Get-Date"
    pwsh.exe -ep Bypass -c "Get-Process | Where-Object { $_.Name -eq 'x' }"
  `);
  const changes = lines(String.raw`
    dir > list.txt
    dir >nul.txt
    dir; del x
    echo ' & del x & echo '
    echo ^" & del x & echo ^"
    echo "%cmdcmdline:~-1% & del x"
    %comspec% /c del x
    git commit -m x
    git diff "--output=f"
    reg add HKCU\Software\X
    set X=1
    date 01-01-2020
    sort a /o b
    ipconfig /flushdns
    wmic /output:f os get name
    echo process call create calc | wmic
    powershell -NoProfile -EncodedCommand "Get-Date"
    powershell -c "Remove-Item x"
    powershell -c echo '& del x &'
    powershell -c echo "a; rm x"
    powershell -c 'echo '; rm x; ' b'
  `);
  expect(reads.filter((command) => !readOnly(command))).toEqual([]);
  expect(changes.filter(readOnly)).toEqual([]);
});

test('PowerShell', () => {
  const readOnly = (command: string) => shellReadOnly(command, { powershell: true, platform: 'win32' });
  const reads = lines(String.raw`
    Get-ChildItem $HOME\Downloads | Sort-Object Length | Select-Object -First 5
    Get-Process 2>$null | Format-Table
    [Math]::Round(2.5)
    (Get-Date).AddDays(1).ToString('d')
    $files = Get-ChildItem "§{env:ProgramFiles(x86)}"; $files.Count
    gci | % { $_.Name } | sort -Descending
    gci | ForEach-Object { [int]$_.Length }
    gci | select Name, @{n='MB'; e={[math]::Round($_.Length/1MB, 2)}}
    foreach ($f in Get-ChildItem) { if ($f.Length -gt 10) { $f.Name } else { 'small' } }
    Get-Content a.txt -Encoding UTF8 | sls 'Remove-Item; $(x) > y'
    git log --format=oneline -5
  `);
  const changes = lines(String.raw`
    Get-Content a.txt | Set-Content b.txt
    Get-Process | Out-File p.txt
    Get-Date > f
    Write-Error x
    iex $x
    Start-Process notepad
    $x = rm a
    $x=rm a
    $x = $y += rm a
    @{k=rm a}
    return rm a
    foreach ($f in rm a) {}
    echo "$(rm a)"
    echo ´"; rm a; echo ´"
    echo 'a’; rm a; echo ‘b'
    echo 1 # '⏎rm a⏎# '
    & 'rm' a
    &(gcm rm) a
    . ./x.ps1
    .(gcm rm) a
    7z x a.zip
    gci | % Delete
    gci | ForEach-Object -MemberName Delete
    (gi a).Delete()
    (gi a).'Delete'()
    (gi a).IsReadOnly = $true
    $alias:ls = 'rm'; ls a
    §{C:\a.txt} = 'x'
    [Environment]::SetEnvironmentVariable('a', 'b')
    [IO.File]::Delete('a')
    [IO.StreamWriter]'a.txt'
    git diff '--output=f'
    git diff ('--out' + 'put=f')
    sort.exe a /o b
    echo 'open
  `);
  expect(reads.filter((command) => !readOnly(command))).toEqual([]);
  expect(changes.filter(readOnly)).toEqual([]);
});

test('a call is judged by the shell that will run it', () => {
  expect(shellCallReadsOnly({ command: 'echo (Remove-Item x)' }, 'win32')).toBe(false);
  expect(shellCallReadsOnly({ command: 'echo (Remove-Item x)', powershell: false }, 'win32')).toBe(true);
  expect(shellCallReadsOnly({ command: 'Get-ChildItem' }, 'win32')).toBe(true);
  expect(shellCallReadsOnly({ command: 'get-childitem' }, 'win32')).toBe(false);
});
