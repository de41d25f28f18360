import { beforeEach, expect, it, onTestFinished } from 'vitest';
import { done, step, toldToModel } from '../../../../test/support/agent/replies.ts';
import { runTyped, useAgent } from '../../../../test/support/agent/use-agent.ts';
import { withTools } from '../../../../test/support/agent/tools.ts';
import { setIncognito } from '../../core/store/incognito.ts';
import { registerNoteHandlers } from './handlers.ts';
import { listNotes } from './store/notes.ts';
import { listReminders } from './store/reminders.ts';
import { noteTools } from './tools.ts';

const api = useAgent();

beforeEach(() => withTools(...noteTools));

/** What the model was told after it saved these words. */
async function save(text: string, kind = 'note'): Promise<string> {
  api().provider.chat.next(step('notes.save', { text, kind }), done());
  await runTyped(`Note this down for me: ${text}`);
  return toldToModel(api().provider);
}

it('sets a reminder or an alarm in a run, by the words that the user said', async () => {
  expect(await save('remind me to call the bank tomorrow at 5', 'reminder')).toMatch(
    /Reminder: call the bank, tomorrow 5:00.PM\./,
  );
  expect(listReminders()).toMatchObject([{ text: 'call the bank' }]);
  // No rule knows these words, but the model does.
  expect(await save('make some noise tomorrow at half seven', 'alarm')).toMatch(
    /Alarm: make some noise, tomorrow 7:30.AM\./,
  );
  expect(listReminders()).toHaveLength(2);
  expect(listNotes()).toHaveLength(1);
});

it('keeps a thought that a page recorded, and an alarm in its place', async () => {
  const { provider, host } = api();
  for (const undo of registerNoteHandlers()) onTestFinished(undo);
  const page = host.openPage();
  const say = (words: string) => {
    provider.speech.next(words);
    return page.notes.captureSpeech(new Uint8Array(2000), 'audio/webm');
  };
  expect(await say('Call the plumber')).toMatchObject([{ text: 'Call the plumber', source: 'voice' }]);
  expect(await say('Wake me up at 7 tomorrow')).toHaveLength(1);
  expect(listReminders()).toMatchObject([{ alarm: true }]);
});

it('keeps a plain note, and sets nothing without a time or in incognito', async () => {
  expect(await save('The plumber is called Sam.')).toContain('Saved a note.');
  expect(await save('remind me to water the plants', 'reminder')).toContain('no time to come could be read');
  setIncognito(true);
  onTestFinished(() => void setIncognito(false));
  expect(await save('The door code is 4821.')).toContain('notes are read-only in Incognito');
  expect(listNotes()).toHaveLength(1);
});
