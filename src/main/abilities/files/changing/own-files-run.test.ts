// What a run may change and delete without a card: what it has made or copied itself.
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { inHome, putFile } from '../../../../../test/support/agent/files.ts';
import { done, step, steps, toldToModel } from '../../../../../test/support/agent/replies.ts';
import { testTool, withTools } from '../../../../../test/support/agent/tools.ts';
import { answerNextCard, runTyped, useAgent, wordsOn } from '../../../../../test/support/agent/use-agent.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { agentDesk } from '../../../agent/runs/desk/desk.ts';
import { fileTools } from '../tools/file-tools.ts';
import { readingTools } from '../tools/reading-tools.ts';

const api = useAgent();
it('changes its own copies and takes away what it has made, but asks about a file that was there', async () => {
  withTools(...fileTools);
  const [plan, old] = ['Documents/plan.txt', 'Documents/old.txt'].map((name) => putFile(name, 'before'));
  mkdirSync(inHome('Documents/Trip'));
  writeFileSync(inHome('Documents/Trip/list.txt'), 'tent');
  const write = (path: string): [string, UnknownRecord] => ['files.write', { path, text: 'after' }];
  api().provider.chat.next(
    steps(
      ['files.copy', { from: plan, to: inHome('Desktop/copy.txt') }],
      ['files.copy', { from: inHome('Documents/Trip'), to: inHome('Desktop/Trip 2') }],
      write(inHome('Desktop/scratch.txt')),
    ),
    steps(write(inHome('Desktop/copy.txt')), write(inHome('Desktop/Trip 2/list.txt')), [
      'files.delete',
      { path: inHome('Desktop/scratch.txt') },
    ]),
    // It says that already.
    step('files.write', { path: plan, text: 'before\n' }),
    step('files.delete', { path: old }),
    done('Done.'),
  );
  const running = runTyped('see to the papers', { approval: 'sends' });
  expect(wordsOn(await answerNextCard(false))).toContain('old.txt');
  await running;
  expect(existsSync(inHome('Desktop/scratch.txt'))).toBe(false);
});

it('shows no password of a file to the model, and keeps it where the file is written back', async () => {
  withTools(...fileTools, ...readingTools);
  const path = putFile('Documents/appsettings.json', '{\n  "Password": "w1nter-2026",\n  "Port": 80\n}\n');
  const text = '{\n  "Password": "[hidden]",\n  "Port": 81\n}\n';
  api().provider.chat.next(step('files.read', { path }), step('files.write', { path, text }), done('Done.'));
  await runTyped('set the port in appsettings.json to 81', { approval: 'sends' });
  expect(toldToModel(api().provider)).toContain('"Password": "[hidden]"');
  expect(readFileSync(path, 'utf8')).toBe(text.replace('[hidden]', 'w1nter-2026'));
});

it('writes over nothing that the person has saved since it read the file', async () => {
  const saved = async () => ({ ok: true, text: putFile('Documents/notes.txt', 'milk\neggs\n') });
  withTools(...fileTools, ...readingTools, testTool('wait', { run: saved }));
  const path = putFile('Documents/notes.txt', 'milk\n');
  const read = step('files.read', { path });
  const write = (text: string) => step('files.write', { path, text });
  api().provider.chat.next(read, step('wait'), write('milk\ntea\n'), read, write('milk\neggs\ntea\n'));
  await runTyped('put tea on notes.txt', { approval: 'all' });
  expect(toldToModel(api().provider)).toContain(
    'was saved by someone else meanwhile, so nothing was written',
  );
  expect(readFileSync(path, 'utf8')).toBe('milk\neggs\ntea\n');
});

it('does not call a file made that a virus scanner has taken away, and asks nothing of one that it removed', async () => {
  const scan = async () => {
    rmSync(inHome('Desktop/setup.bat'));
    return { ok: true, text: 'waited' };
  };
  withTools(...fileTools, testTool('wait', { run: scan }));
  const write = (name: string) => step('files.write', { path: inHome(`Desktop/${name}`), text: 'echo hi' });
  api().provider.chat.next(
    write('setup.bat'),
    write('scratch.txt'),
    step('files.delete', { path: inHome('Desktop/scratch.txt') }),
    step('wait'),
    done('It is on your desktop.'),
    done('A virus scanner seems to have removed setup.bat.'),
  );
  const { result } = await runTyped('write a setup.bat', { approval: 'all' });
  expect(toldToModel(api().provider)).toMatch(/GONE AGAIN: \S*setup\.bat\. /);
  expect(result).toContain('virus scanner');
});

it('lists as made what the run has written, wherever it put it, and nothing that it only moved', async () => {
  withTools(...fileTools);
  const letter = putFile('Documents/letter.txt', 'Dear Anna');
  api().provider.chat.next(
    steps(
      ['files.write', { path: inHome('Desktop/draft.txt'), text: 'new' }],
      ['files.move', { from: inHome('Desktop/draft.txt'), to: inHome('Documents/final.txt') }],
      ['files.move', { from: letter, to: inHome('Desktop/letter.txt') }],
    ),
    done('Done.'),
  );
  await runTyped('see to the papers', { approval: 'all' });
  expect(existsSync(inHome('Desktop/letter.txt'))).toBe(true);
  expect(agentDesk().runs[0]?.made).toEqual(['final.txt']);
});
