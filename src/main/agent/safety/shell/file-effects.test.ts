import { expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { shellFileEffects } from './file-effects.ts';

useFakeHost();

test.each([
  ["convert a.jpg -resize '800x>' -quality 85 'b c.jpg' && echo \"a > b\"", []],
  ["bash -c 'echo x > f'", ['write f (writing with >)']],
  ['echo "$(echo x > f)"', ['write f (writing with >)']],
  ['echo hi >> log.txt', ['write log.txt (appending with >>)']],
  ['dir > "my list.txt" 2>nul', ['write my list.txt (writing with >)']],
  ['cmd 2>&1 >$null; echo a -> b', []],
  ['Remove-Item -Force -Path C:\\tmp\\a.txt', ['delete C:\\tmp\\a.txt (Remove-Item)']],
  ["Set-Content -Value 'x' a.txt", ['write a.txt (Set-Content)']],
  ['copy a.txt b.txt 2>nul && mv c d', ['write b.txt (copy)', 'move c (mv)']],
  ['copy a.txt', ['write  (copy)']],
  ['rm -f a.txt ~/.ssh/id_rsa', ['delete a.txt (rm)', 'delete ~/.ssh/id_rsa (rm)']],
  ['mv a b ~/c', ['move a (mv)', 'move b (mv)']],
  ['Set-Content a.txt hello', ['write a.txt (Set-Content)']],
  ['Remove-Item a.txt,~/b.txt', ['delete a.txt (Remove-Item)', 'delete ~/b.txt (Remove-Item)']],
  ["find ~/a b -name '*.log' -delete", ['delete ~/a (find -delete)', 'delete b (find -delete)']],
  ['find . -name x', []],
  ['New-Item -ItemType Directory x; ni y', ['write y (ni)']],
  ['cmd /c "del /s/q old.log"', ['delete old.log (del)']],
  ['powershell -NoProfile -Command rm a', ['delete a (rm)']],
  ['rm --force /tmp/a', ['delete /tmp/a (rm)']],
  ["[IO.File]::WriteAllText('c:\\a.txt', 'x')", ['write c:\\a.txt ([IO.File]::WriteAllText)']],
  ['[System.IO.File]::copy($from, "b")', ['write b ([IO.File]::copy)']],
  ["[IO.File]::Delete('c:\\' + $name)", ['delete  ([IO.File]::Delete)']],
])('%s', (command, effects) => {
  expect(shellFileEffects(command).map(({ action, target, via }) => `${action} ${target} (${via})`)).toEqual(
    effects,
  );
});
