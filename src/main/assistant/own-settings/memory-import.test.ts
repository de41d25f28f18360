// A request to import what another assistant knows, as a whole run in a real browser with a scripted model.
import { expect, onTestFinished, test, vi } from 'vitest';
import { done, step, toldToModel } from '../../../../test/support/agent/replies.ts';
import { runTyped, useAgent } from '../../../../test/support/agent/use-agent.ts';
import { serveAssistants } from '../../../../test/support/browser/assistants.ts';
import { useUserBrowser } from '../../../../test/support/browser/use-user-browser.ts';
import { registerMemory, startMemory } from '../../agent/memory/register.ts';
import { memoryFacts } from '../../agent/memory/service/page-facts.ts';
import { registerOwnSettings } from './register.ts';

const api = useAgent();
const browsers = useUserBrowser();

test('a run imports from the assistant that was named, and from no other', async () => {
  startMemory();
  onTestFinished(registerMemory());
  onTestFinished(registerOwnSettings());
  const answer = '<h2>People</h2><ul><li><strong>Sara Adel</strong>: runs the shop in Cairo</li></ul>';
  const { close, env } = await serveAssistants({
    chatgpt: { answers: [] },
    claude: { answers: [answer] },
    gemini: { answers: [] },
  });
  onTestFinished(close);
  for (const [name, address] of Object.entries(env)) vi.stubEnv(name, address);
  const browser = await browsers.paired();

  api().provider.chat.next(step('memory.import', { from: 'claude' }), done('Imported.'));
  const run = await runTyped('import my memory from Claude');
  expect(run.steps).toMatchObject([{ ok: true }]);
  expect(toldToModel(api().provider)).toContain('1 new or updated fact saved to memory');
  expect(memoryFacts().map(({ text }) => text)).toEqual([expect.stringContaining('runs the shop in Cairo')]);
  const opened = await Promise.all(browser.context.pages().map((page) => page.title()));
  expect(opened.filter((title) => ['chatgpt', 'claude', 'gemini'].includes(title))).toEqual(['claude']);
}, 120_000);
