// The built program's documents worker, with the libraries that it loads by itself.
import { copyFileSync } from 'node:fs';
import { join } from 'node:path';
import { answerSideCalls, done, SCRIPTED_RUN_SETTINGS, step } from '../../support/agent/replies.ts';
import { SETTLED_IN } from '../../support/e2e/routes.ts';
import { expect, test } from '../../support/e2e/test.ts';

test('a run reads a PDF and looks for its form fields', async ({ launch, provider, desktop }) => {
  answerSideCalls(provider);
  const app = await launch({
    signedIn: true,
    settings: { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS },
  });
  const path = join(desktop.home, 'report.pdf');
  copyFileSync(join(import.meta.dirname, '../../../src/main/abilities/documents/fixtures/report.pdf'), path);
  provider.chat.next(
    step('files.read', { path }),
    step('pdf.fields', { path }),
    done('It is the annual report.'),
  );

  await (await app.page()).evaluate('dorvane.agent.start("what is in my report")');
  const told = () => provider.chat.calls.map(({ user }) => user).join('\n');
  await expect.poll(told, { timeout: 60_000 }).toContain('has no fillable fields');
  expect(told()).toContain('وقعت الشركة عقد الإيجار');
});
