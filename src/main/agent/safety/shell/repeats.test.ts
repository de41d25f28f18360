import { expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { usePowershell } from '../../../../../test/support/powershell/use-powershell.ts';
import { repeatKey } from './repeats.ts';

useFakeHost();
usePowershell();

test.each([
  ['gimp-resize a.jpg 50', 'gimp-resize "the cat.jpg" 50', false],
  ['gimp-resize a.jpg 50', 'gimp-resize b.jpg 50', true],
  ['gimp-resize in/a.jpg', 'gimp-resize in/b.jpg', true],
  ['gimp-resize in/a.jpg', 'gimp-resize out/b.jpg', false],
  ['gimp-resize a.jpg', 'gimp-resize $(evil).jpg', false],
  ['python3 resize.py a.jpg', 'python3 resize.py b.jpg', true],
  ['python3 resize.py a.jpg', 'python3 other.py a.jpg', false],
  ['./tool -f a.txt', './tool -f b.txt', false],
  ['tool a.jpg', 'tool a.jpg --delete', false],
])('after a yes to %j, %j needs none: %s', (first, next, isSame) => {
  expect(repeatKey({ command: first })).toBeTypeOf('string');
  expect(repeatKey({ command: next }) === repeatKey({ command: first })).toBe(isSame);
});

test('what shows private files, deletes or sends is asked about each time', () => {
  for (const command of [
    'cat ~/.ssh/id_rsa',
    'rm a.jpg',
    'scp a.jpg host:',
    'lp a.jpg',
    'pip install x',
    'reboot',
  ])
    expect(repeatKey({ command })).toBeNull();
});
