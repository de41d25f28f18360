import { expect, onTestFinished, test } from 'vitest';
import { useDictation } from '../../../../../test/support/dictation/use-dictation.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { listJobs, updateJob } from '../../../dictation/pending/jobs.ts';
import { stopOfflineRecovery, sweep } from '../../../dictation/pending/sweep.ts';
import { noteKeyPressed } from '../../../dictation/session/purpose-keys.ts';
import { registerNotes } from '../register.ts';
import { listNotes } from '../store/notes.ts';
import { createReminder, listReminders } from '../store/reminders.ts';

const road = useDictation();

test('a note that was spoken while speech-to-text was down becomes a note, with its times as they were meant', async () => {
  onTestFinished(registerNotes());
  await road().dictate({ status: 404 }, () => noteKeyPressed('quick'));
  stopOfflineRecovery();
  const [job] = listJobs().jobs;
  const savedAt = Date.now() - 5 * MINUTE_MS;
  updateJob({ ...job!, savedAt });
  road().api.provider.speech.always('The plumber comes Friday. Remind me in 20 minutes to call the bank.');
  await sweep();
  expect(listNotes()).toContainEqual(
    expect.objectContaining({ text: 'The plumber comes Friday.', createdAt: savedAt }),
  );
  expect(listReminders()).toMatchObject([{ dueAt: savedAt + 20 * MINUTE_MS }]);
  expect(road().history()).toMatchObject([{ tag: 'noted' }]);
  expect([road().pasted, await road().api.host.clipboard.readText()]).toEqual([[], '']);
  const status = Object(road().bar.payloads('transcript:status').at(-1));
  expect(status.phase).toBe('done');
  expect(fillPlaceholders(status.text)).toMatch(
    /^Saved a note\. Reminder: call the bank, .+ — from what you said 5 minutes ago\.$/,
  );
});

test('"cancel my alarm" is a note only while there is none', async () => {
  onTestFinished(registerNotes());
  createReminder({ text: '', dueAt: Date.now() + 60 * MINUTE_MS, alarm: true });
  await road().dictate('Cancel my alarm.', () => noteKeyPressed('quick'));
  expect([listReminders(), listNotes()]).toEqual([[], []]);
  await road().dictate('Cancel my alarm.', () => noteKeyPressed('quick'));
  expect(listNotes()).toHaveLength(1);
});
