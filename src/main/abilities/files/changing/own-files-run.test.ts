// What a run may change and delete without a card: what it has made or copied itself, and what the person has just let go.
import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { inHome, putFile } from '../../../../../test/support/agent/files.ts';
import { ask, done, step, steps, toldToModel } from '../../../../../test/support/agent/replies.ts';
import { withTools } from '../../../../../test/support/agent/tools.ts';
import {
  answerNextCard,
  runOnDesk,
  runTyped,
  useAgent,
} from '../../../../../test/support/agent/use-agent.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { answerQuestion } from '../../../agent/runs/routing/conversation.ts';
import { fileTools } from '../tools/file-tools.ts';

const api = useAgent();
const [lake, harbour, desk] = ['Lake cabin.mp4', 'Harbour.mov', 'Desk recording.mp4'];

it.each([
  [
    'Which of these do you still need: Lake cabin, Harbour or Desk recording?',
    'The lake cabin. The others can go',
  ],
  ['Which of these can go: Lake cabin, Harbour or Desk recording?', 'Harbour and the desk recording'],
])('deletes what the answer to "%s" lets go, and asks about what it keeps', async (question, answer) => {
  withTools(...fileTools);
  for (const name of [lake, harbour, desk]) putFile(`Videos/${name}`);
  const bin = (name: string): [string, UnknownRecord] => ['files.delete', { path: inHome(`Videos/${name}`) }];
  const confirm = { title: 'Delete them?', detail: '' };
  const both = [bin(harbour), bin(desk)].map(([tool, args]) => ({ tool, args }));
  api().provider.chat.next(
    ask(question),
    { json: { confirm, steps: both } },
    step(...bin(lake)),
    done('Done.'),
  );

  await runTyped('Ask me which of my videos I still need, and delete the others', { approval: 'sends' });
  const { id } = await runOnDesk(({ question }) => question);
  const answered = answerQuestion(id, answer, { approval: 'sends' });
  expect((await answerNextCard(false)).detail).toContain(lake);
  await answered;
  const told = toldToModel(api().provider);
  for (const name of [harbour, desk])
    expect(told).toContain(`moved ${inHome(`Videos/${name}`)} to the Recycle Bin`);
});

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
    step('files.delete', { path: old }),
    done('Done.'),
  );
  const running = runTyped('see to the papers', { approval: 'sends' });
  expect((await answerNextCard(false)).detail).toContain('old.txt');
  await running;
  expect(existsSync(inHome('Desktop/scratch.txt'))).toBe(false);
});
