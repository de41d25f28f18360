import { expect, it } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { budgetSentence } from '../../../../shared/jobs/budget.ts';
import { saidTrigger } from '../../../../shared/jobs/trigger.ts';
import { actionsReadyLine } from '../../../../shared/jobs/views.ts';
import { setSettings } from '../../../core/store/settings.ts';
import type { JobRecord } from '../record/model.ts';
import { notify } from './notices.ts';

const host = useFakeHost();
const BUDGET = { workingHours: 2, costUsd: 2, externalActions: 10 };

it.each([
  budgetSentence('hours', BUDGET, { ...BUDGET, workingHours: 0.25 }),
  budgetSentence('hours', BUDGET, BUDGET),
  budgetSentence('cost', BUDGET, BUDGET),
  budgetSentence('external', BUDGET, BUDGET),
  actionsReadyLine(2),
  saidTrigger({ kind: 'time', at: Date.now() }),
])('tells a reader of Arabic in Arabic: $text', (text) => {
  setSettings({ uiLanguage: 'ar' });
  notify({ job: { id: 'j1', status: 'paused', sentence: '' } } as JobRecord, text);
  const { title, body } = host().notifications.shown.at(-1)!;
  expect([title, body]).toEqual(['مهمة Dorvane', expect.stringMatching(/^[ء-ي][^a-z{]+$/)]);
});

it('says which job has ended, and what came of it', () => {
  const milestones = [{ id: 'm1', title: 'Add it up' }];
  const facts = [
    { milestoneId: 'm1', text: 'Add it up: You spend most on travel.' },
    { milestoneId: 'm1', text: 'File produced: /advice.txt' },
  ];
  notify(
    { job: { status: 'proved', sentence: 'Where does my money go?', milestones }, facts } as JobRecord,
    'Finished.',
  );
  expect(host().notifications.shown.at(-1)).toMatchObject({
    title: 'Where does my money go?',
    body: 'You spend most on travel.\nFinished.',
  });
});

it('keeps quiet about the end of a job where its notifications are off, and tells what one needs', () => {
  setSettings({ agentNotify: false });
  const job = { id: 'j1', sentence: 'Sort my photos' };
  notify({ job: { ...job, status: 'stopped' } } as JobRecord, 'Stopped.');
  notify({ job: { ...job, status: 'needs-you' } } as JobRecord, 'Which folder?');
  expect(host().notifications.shown.map(({ body }) => body)).toEqual(['Which folder?']);
});
