// Research in real runs: what is looked up before them, and what they are held to. The browser is a script.
import { beforeEach, expect, it, onTestFinished, test } from 'vitest';
import { done, steps, toldToModel, turnCalls } from '../../../../../test/support/agent/replies.ts';
import { testTool, withTools } from '../../../../../test/support/agent/tools.ts';
import { runTyped, useAgent } from '../../../../../test/support/agent/use-agent.ts';
import { withScriptedHelper } from '../../../../../test/support/browser/bridge.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { setUsageSink } from '../../../core/telemetry/usage.ts';
import { registerResearch } from '../register.ts';

const api = useAgent();
const PROCEDURE = 'Open my Acme account, set up a new workflow there, and then invite Sara to the board';
const ANSWER = `Open Workflows and press New. ${'Then follow the steps that it shows. '.repeat(5)}`;

beforeEach(() => {
  const undo = registerResearch();
  return () => undo();
});

/** A browser in which AI Mode answers at once. */
async function browserThatAnswers(
  text = ANSWER,
  links = [{ href: 'https://acme.test/help', text: 'Acme help' }],
) {
  const helper = await withScriptedHelper();
  return helper
    .on('tabs.open', () => ({ tabId: 7 }))
    .on('page.read', () => ({ text: `${text}\nAI responses may include mistakes` }))
    .on('page.links', () => ({ links }));
}

test('nothing is looked up before the model has read the request', async () => {
  const helper = await browserThatAnswers();
  api().provider.chat.always(done());
  for (const task of [PROCEDURE, "Don't publish it yet"]) await runTyped(task);
  expect(helper.sent('tabs.open')).toEqual([]);
});

test('the eleventh search is refused with what was found, and the rest of its batch runs', async () => {
  const helper = await browserThatAnswers();
  let page = 0;
  helper.on('page.links', () => ({
    links: [{ href: `https://acme.test/${++page}`, text: `Teapot number ${page}` }],
  }));
  withTools(testTool('sums.add'));
  const search = (query: string): [string, UnknownRecord] => ['web.search', { query, ai: false }];
  const queries = Array.from('abcdefghi', search);
  api().provider.chat.next(...queries.map((call) => steps(call)));
  api().provider.chat.next(steps(search('j'), search('k'), ['sums.add']));
  api().provider.chat.always({ text: 'This is no reply.' });
  const run = await runTyped('which teapots are there');
  const told = toldToModel(api().provider);
  expect(told).toMatch(
    /web\.search -> FAILED \[SEARCH_BUDGET\]: .* searched the web 10 times.*- Teapot number 1 — https:\/\/acme\.test\/1\n.*sums\.add/s,
  );
  expect(told).toContain('CHECK BEFORE SEARCHING AGAIN (4 searches so far)');
  expect(run.steps.filter(({ tool }) => tool === 'web.search')).toHaveLength(10);
  expect(run.steps.at(-1)).toMatchObject({ tool: 'sums.add', ok: true });
  expect(run.result).toContain('Here is what I found before that:\n- Teapot number 1 — https://acme.test/1');
});

it.each([
  [
    'Help me promote my bakery on Instagram',
    'They gave a free loaf to the first fifty people who came to the shop each morning',
    'outcome: social (Instagram); business: bakery; answer in: English',
  ],
  [
    'عايز حملة لمطعمي على انستجرام',
    'قدموا وجبة مجانية لأول خمسين شخص يدخلون المطعم كل صباح ثم نشروا صورهم على الصفحة',
    'market: Egypt and the Middle East; answer in: Arabic',
  ],
])(
  'a replication is sent back for copied words, then for a link never seen: %s',
  async (task, source, brief) => {
    const used: unknown[] = [];
    setUsageSink(({ feature, kind }) => used.push(feature === 'replicate' && kind));
    onTestFinished(() => setUsageSink(undefined));
    const helper = await browserThatAnswers(`${source}. ${'x'.repeat(160)}`);
    api().provider.chat.next(
      done(`${source}\nhttps://acme.test/help`),
      done('See https://guessed.test/story'),
      done('See https://guessed.test/again'),
    );
    const run = await runTyped(task);

    expect(helper.sent('tabs.open')).toHaveLength(1);
    const told = toldToModel(api().provider);
    for (const text of [brief, 'PRECEDENT LEADS', 'copied word for word', '- https://guessed.test/story'])
      expect(told).toContain(text);
    expect(turnCalls(api().provider)).toHaveLength(3);
    expect(run.result).toContain('https://guessed.test/again');
    expect(used.filter(Boolean)).toEqual([expect.stringMatching(/^start:/), 'end:cited_1:copi_unop']);
  },
);
