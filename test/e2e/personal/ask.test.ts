// The Ask page in the built program, and the index that it asks.
import type { Page } from '@playwright/test';
import { closeSync, openSync, readdirSync, writeSync } from 'node:fs';
import path from 'node:path';
import { SCRIPTED_RUN_SETTINGS } from '../../support/agent/replies.ts';
import { processesUsing } from '../../support/e2e/processes.ts';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import { expect, test } from '../../support/e2e/test.ts';
import { transcript } from '../../support/dictation/transcripts.ts';
import { lineAt, participant, wrapOf } from '../../support/meetings/wraps.ts';
import { upsertTranscript } from '../../../src/main/core/store/data/history.ts';
import { saveWrap } from '../../../src/main/personal/meetings/store/meetings.ts';
import { addNoteReturning } from '../../../src/main/personal/notes/store/notes.ts';

const QUESTION = 'When and where is the launch?';
const FROM_THE_INDEX = /best matches first:[^]*The rehearsal needs marble floors/;
const SOURCE = /\[((?:note|dict):[^\]\s]+|mtg_1@00:0\d)\]/g;

function recordTheLaunch(): void {
  const timestamp = new Date().toISOString();
  upsertTranscript(
    transcript('d1', { timestamp, rawText: '', correctedText: 'The launch needs velvet curtains' }),
  );
  addNoteReturning('The launch is in the old harbour');
  const segments = [lineAt(1000, 4000, 'The launch moves to the ninth of March', { speaker: 'Lina Haddad' })];
  saveWrap(wrapOf({ title: 'Planning', participants: [participant('Lina Haddad')], segments }));
}

test('answers as it is written, shows its sources, gives a stopped question back, and keeps the chat', async ({
  launch,
  provider,
}) => {
  test.slow();
  const settings = { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS };
  const app = await launch({ signedIn: true, settings, seed: recordTheLaunch });
  const page = await app.page();
  const thread = page.getByRole('region', { name: 'Ask' });
  const box = thread.getByRole('textbox');
  const shoot = (name: string) => page.screenshot({ path: `screenshots/ask-${name}.png` });
  await showRoute(page, 'ask');
  await shoot('empty');

  const isWritten = Promise.withResolvers<void>();
  provider.chat.next(({ user }) => {
    const keys = [...new Set(Array.from(user.matchAll(SOURCE), ([mark]) => mark))];
    async function* chunks() {
      yield `{"answer": "It is on **9 March at 3pm**, in the old harbour ${keys.join(' ')} [note:invent`;
      await isWritten.promise;
      yield 'ed].\\n\\n- Bring the velvet curtains\\n- You should call Lina tomorrow at 10", "found": true}';
    }
    return { chunks: chunks() };
  });
  await box.fill(QUESTION);
  await page.keyboard.press('Enter');
  await expect(thread).toContainText('It is on 9 March at 3pm, in the old harbour');
  await expect(thread).not.toContainText('[note');
  await shoot('writing');
  isWritten.resolve();
  await expect(thread.getByRole('button', { name: 'Make tasks' })).toBeVisible();
  await expect(thread).not.toContainText('invent');
  await shoot('answer');

  await thread.getByRole('button', { name: 'The launch is in the old harbour' }).first().click();
  await expect(page.getByRole('dialog')).toContainText('The launch is in the old harbour');
  await shoot('source');
  await page.keyboard.press('Escape');
  await thread.getByRole('button', { name: 'Make tasks' }).click();
  await expect(thread).toContainText('Saved 2 tasks to Notes, 1 with a reminder.');

  provider.chat.next({ chunks: ['{"answer": "Let me'], ending: 'stall' });
  await box.fill('And who is coming?');
  await page.keyboard.press('Enter');
  await expect(thread).toContainText('Let me');
  await thread.getByRole('button', { name: 'Stop' }).click();
  await expect(thread).toContainText('Stopped. Your question is back in the box.');
  await expect(box).toHaveValue('And who is coming?');
  await shoot('stopped');
  await expect.poll(() => provider.chat.calls.at(-1)?.aborted).toBe(true);

  const findsInIndex = async (shown: Page) => {
    await shown.evaluate(`dorvane.notes.add('The rehearsal needs marble floors')`);
    await expect(async () => {
      provider.chat.next({ json: { answer: 'Marble.', found: true } });
      await shown.evaluate(`dorvane.meet.askInChat(null, 'Which floor do rehearsals need?', 'r', false)`);
      expect(provider.chat.calls.at(-1)?.messages.at(-1)?.text).toMatch(FROM_THE_INDEX);
    }).toPass();
  };
  await findsInIndex(page);
  await app.quit('SIGKILL');
  // The index's process closes the file as it ends, which would write over the damage.
  await expect.poll(() => processesUsing(app.userData)).toEqual([]);
  const graph = path.join(app.userData, 'graph');
  const index = openSync(path.join(graph, 'graph.db'), 'r+');
  writeSync(index, 'not a database at all');
  closeSync(index);

  const again = await (await launch({ settings: { uiLanguage: 'ar' } })).page();
  await expect.poll(() => readdirSync(graph).join()).toContain('graph.corrupt-');
  await findsInIndex(again);
  await showRoute(again, 'ask');
  await again.screenshot({ path: 'screenshots/ask-arabic-empty.png' });
  await again.getByRole('button', { name: QUESTION }).click();
  await expect(again.getByRole('main')).toContainText('Bring the velvet curtains');
  await again.screenshot({ path: 'screenshots/ask-arabic.png' });
  await again.setViewportSize({ width: 760, height: 700 });
  await again.keyboard.press('Control+k');
  await expect(again.getByRole('dialog')).toContainText(QUESTION);
  await again.screenshot({ path: 'screenshots/ask-arabic-narrow-chats.png' });
  await again.keyboard.press('Escape');
  await again.screenshot({ path: 'screenshots/ask-arabic-narrow.png' });
});
