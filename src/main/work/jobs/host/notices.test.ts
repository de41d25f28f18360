import { expect, it } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { budgetSentence } from '../../../../shared/jobs/budget.ts';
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
])('tells a reader of Arabic in Arabic: $text', (text) => {
  setSettings({ uiLanguage: 'ar' });
  notify({ job: { id: 'j1', status: 'paused', sentence: 'Sort it out' } } as JobRecord, text);
  const { title, body } = host().notifications.shown.at(-1)!;
  expect([title, body]).toEqual(['مهمة Dorvane', expect.stringMatching(/^[ء-ي][^a-z{]+$/)]);
});
