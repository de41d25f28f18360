// The tools in real runs of the agent: what is asked, what is held back, and what counts as done.
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { beforeEach, expect, it } from 'vitest';
import { putFile } from '../../../../test/support/agent/files.ts';
import { done, step, toldToModel } from '../../../../test/support/agent/replies.ts';
import { withTools } from '../../../../test/support/agent/tools.ts';
import { answerNextCard, runTyped, useAgent } from '../../../../test/support/agent/use-agent.ts';
import { standInOffice } from '../../../../test/support/processes/office.ts';
import { backupFolder } from '../../core/files/backup-folder.ts';
import { setOfficeRunner } from './probe.ts';
import { officeToolSpecs } from './tools.ts';

const api = useAgent({ os: 'win32' });
const told = () => toldToModel(api().provider);
beforeEach(() => {
  setOfficeRunner();
  withTools(...officeToolSpecs);
});

it('reads without a question, and asks before it writes into what the person did not speak of', async () => {
  const office = standInOffice();
  const path = putFile('budget.xlsx', 'old bytes');
  office.answer({ ok: true, sheet: 'S', address: 'A1', values: [[5]], formulas: [[null]], saved: true });
  api().provider.chat.next(step('office.excel', { action: 'read', path }), done('It says 5.'));
  await runTyped('what does my budget say', { approval: 'sends' });
  expect(told()).toContain('budget.xlsx — sheet "S"');

  api().provider.chat.next(
    step('office.excel', { action: 'write', path, values: [[5]] }),
    done('It is 5 now.'),
  );
  const writing = runTyped('set the total to 5', { approval: 'sends' });
  const card = await answerNextCard(true);
  expect(card.title).toMatch(/change .*budget\.xlsx/i);
  await writing;
  expect(told()).toContain('every cell matches');
  const [day = ''] = readdirSync(backupFolder());
  const [copy = ''] = readdirSync(join(backupFolder(), day));
  expect(readFileSync(join(backupFolder(), day, copy), 'utf8')).toBe('old bytes');
});

it('holds a reply to a message that was not read, and starts nothing for a mail that is declined', async () => {
  const office = standInOffice();
  office.answer({ ok: true, action: 'sent', sentSeen: true, subject: 'Re: Bill', to: 'Sara' });
  const reply = step('outlook.mail', { action: 'reply', id: 'X1', text: 'I paid it.' });
  api().provider.chat.next(reply, done('I have not read it yet.'));
  await runTyped('answer the mail about the bill', { approval: 'sends' });
  expect(told()).toContain('NOT SENT — this reply was about to go into a conversation this run has not read');
  expect(office.started()).toBe(0);

  const mail = {
    action: 'send',
    to: 'Sara <sara@example.com>',
    subject: 'Bill',
    body: 'I paid it.',
    attach: [putFile('bill.pdf')],
  };
  api().provider.chat.next(step('outlook.mail', mail), done('I did not send it.'));
  const declined = runTyped('tell Sara that I paid', { approval: 'sends' });
  const card = await answerNextCard(false);
  expect(card.send).toMatchObject({
    appName: 'Outlook',
    to: 'Sara',
    text: 'I paid it.',
  });
  // What has no place in the preview is listed beside it.
  expect(card.list).toMatch(/^attach: .*bill\.pdf/);
  await declined;
  expect(office.scripts()).toEqual([]);
});

it('says on the card whom a reply reaches as Outlook has it, and not as the model does', async () => {
  const office = standInOffice();
  const people = { to: 'sara@example.com', cc: 'lena@example.com', subject: 'RE: Bill' };
  office.answer({ ok: true, message: { id: 'X1' }, action: 'sent', sentSeen: true, ...people });
  const reply = { action: 'reply', id: 'X1', text: 'I paid it.', all: true, to: 'my boss' };
  api().provider.chat.next(
    step('outlook.mail', { action: 'read', id: 'X1' }),
    step('outlook.mail', reply),
    done('I answered.'),
  );
  const answering = runTyped('answer the mail about the bill', { approval: 'sends' });
  const card = await answerNextCard(true);
  expect(card.send).toMatchObject({ to: people.to, subject: people.subject, text: 'I paid it.' });
  expect(card.list).toContain(`copy to: ${people.cc}`);
  await answering;
  expect(office.scripts().map((script) => script.includes('$mail.Send()'))).toEqual([false, false, true]);
});
