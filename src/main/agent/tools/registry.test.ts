import { expect, onTestFinished, test } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { testTool, toolContext, withTools } from '../../../../test/support/agent/tools.ts';
import { fillPlaceholders } from '../../../shared/language/said.ts';
import { promptPlaceholder } from '../../core/routes/server-prompts.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { runTools } from './core/run-tools.ts';
import { needsMachine, risky } from './guards.ts';
import { mcpSource } from './mcp-source.ts';
import { describeTools, isIndexed, toolIndex } from './prompt/catalogue.ts';
import { argNames, namesOf, toolLine } from './prompt/tool-index.ts';
import { allToolNames, findTool, registerTools, toolTimeout } from './registry.ts';

useFakeHost({ os: 'linux' });

const line = (tool: string) => promptPlaceholder({ key: `tool.line.${tool}`, version: 1 });

test('the index is sorted and grouped whatever the order of registration, and leaves out what cannot be used', async () => {
  withTools(
    testTool('pdf.fill'),
    testTool('pdf.fields'),
    testTool('page.waitFor', { args: '{ "text"?: "Done" }' }),
    testTool('keys.press', { needs: 'keyboard-injection' }),
  );
  withTools(testTool('gmail.messages', { integration: true }), testTool('page.read'), testTool('page.back'));

  expect(toolIndex().split('\n')).toEqual([
    "## The user's Chrome tab",
    `page.back {} — ${line('page.back')}`,
    `page.read {} — ${line('page.read')}`,
    `page.waitFor {text?} — ${line('page.waitfor')}`,
    '',
    '## Everything else',
    `pdf.* — ${line('pdf')}`,
  ]);
  const { text } = describeTools(namesOf({ names: ['pdf.*', 'page.back'] }));
  expect(text.match(/^\S+(?= \{)/gm)).toEqual(['pdf.fields', 'pdf.fill', 'page.back']);
  expect([isIndexed('gmail.messages'), findTool('gmail.messages')?.name]).toEqual([false, 'gmail.messages']);
  expect(await findTool('keys.press')?.run({}, toolContext())).toMatchObject({
    ok: false,
    text: expect.stringMatching(/^FAILED: \[NOT_ON_THIS_SYSTEM\] keys\.press/),
    error: { message: expect.stringMatching(/^[A-Z][\w ,]+ not on Linux yet/) },
  });
  expect(findTool('video.make')).toBeUndefined();
});

test('a name is taken once, and nothing is added after the first use', () => {
  withTools(testTool('a.one'));
  expect(() => registerTools([testTool('a.two'), testTool('a.one')])).toThrow('Two tools are called a.one');
  expect(allToolNames()).toEqual(['a.one']);
  expect(() => registerTools([testTool('a.three')])).toThrow('already in use');
});

test("the guards follow each tool's own record", () => {
  withTools(
    ...runTools,
    testTool('page.click', { lane: 'browser', tabScoped: true, sends: 'presses' }),
    testTool('screen.record', { asks: false, timeoutMs: 5 }),
  );
  const onTab = (tabId: number | null) => needsMachine('page.click', { tabId });
  expect([onTab(7), onTab(null), needsMachine('wait'), needsMachine('mcp.a.b')]).toEqual([
    false,
    true,
    false,
    true,
  ]);
  const asks = (name: string, text: string) => risky(name, { text });
  const buttons =
    'Send, Buy now, Donate 500 €, Delete page, Envoyer 500 €, تبرع الآن, Se\u00ADnd, إرســال, Ｓｅｎｄ, Weiter';
  expect(buttons.split(', ').filter((name) => !asks('page.click', name))).toEqual([]);
  expect(['Next', 'التالي', 'Cancel'].filter((name) => asks('page.click', name))).toEqual([]);
  expect(['screen.record', 'time.now', 'no.such'].some((name) => asks(name, 'delete'))).toBe(false);
  expect(['wait', 'screen.record', 'mcp.a.b'].map(toolTimeout)).toEqual([null, 5, 60_000]);
});

test('every place that a call names meets the file guard, whatever the tool does about it', async () => {
  withTools(
    testTool('a.copy', { paths: ['from', 'to'] }),
    testTool('a.watch', { paths: ({ when }) => [when] }),
    testTool('a.start', { paths: ['program'], launches: true }),
  );
  const answer = async (name: string, args: object) =>
    (await findTool(name)?.run({ ...args }, toolContext()))?.text;
  expect(await answer('a.copy', { from: '~/a.txt', to: ['~/b.txt', '~/.ssh/config'] })).toMatch(
    /^FAILED: .*config is a key or credential store/,
  );
  expect(await answer('a.copy', { from: 'https://a.example/.env', to: '' })).toBe('a.copy');
  expect(await answer('a.watch', { when: [[dataPath('server.env')]] })).toContain('off limits');
  expect(await answer('a.start', { program: '/usr/bin/gimp' })).toBe('a.start');
});

test('an argument that a tool does not know is refused before it does anything', async () => {
  withTools(testTool('a.edit', { takes: ['path', 'insertRows'] }));
  const answer = async (args: object) => (await findTool('a.edit')?.run({ ...args }, toolContext()))?.text;
  expect(await answer({ path: '~/a', insertRow: '3' })).toMatch(
    /^FAILED \[BAD_ARGS\]: a\.edit does not take "insertRow".*"insertRows"\? It takes: path, insertRows\.$/,
  );
  expect(await answer({ path: '~/a', colour: '' })).toBe('a.edit');
});

test('background and MCP tools are looked up as they come and go', async () => {
  let browserIsThere = false;
  withTools(...runTools, testTool('background.open', { available: () => browserIsThere }));
  expect([allToolNames().length, findTool('background.open')]).toEqual([runTools.length, undefined]);
  browserIsThere = true;
  const send = {
    name: 'mcp.mail.send',
    server: 'Mail',
    description: 'Sends mail.',
    args: '{to}',
    asks: false,
  };
  onTestFinished(
    mcpSource.fill({
      findMcpTool: (name) => (name === send.name ? send : undefined),
      mcpTools: () => [send],
      async callMcpTool(_name, _args, { onProgress }) {
        onProgress({ progress: 1, total: 3 });
        onProgress({ progress: 2, message: 'Say yes' });
        return { ok: true, text: 'sent' };
      },
    }),
  );
  expect(allToolNames().slice(-3)).toEqual(['wait', 'background.open', 'mcp.mail.send']);
  expect([risky(send.name), risky('mcp.gone.send')]).toEqual([false, true]);

  const statuses: string[] = [];
  await findTool(send.name)?.run(
    {},
    toolContext({ progress: (status) => statuses.push(fillPlaceholders(status)) }),
  );
  expect(statuses).toEqual(['Mail: 33%', 'Mail: Say yes']);
  expect(await findTool('tools.describe')?.run({ tools: 'nope, mcp.mail.send nope' }, toolContext())).toEqual(
    {
      ok: true,
      text: 'mcp.mail.send {to}\n    Sends mail.\nThere is no tool called nope. Every tool is in the index; use a name from it.',
    },
  );
  const known = toolContext({ described: new Set(['mcp.mail.send']) });
  expect((await findTool('tools.describe')?.run({ names: ['mcp.mail.send'] }, known))?.text).toMatch(
    /^mcp\.mail\.send: see above/,
  );
});

test.each([
  [
    '{ "action": "list" } | { "action": "create", "when": { "kind": "x" }, "then": "…" }',
    '{action, when, then}',
  ],
  ['{ "path"?: "a \\" {", "path": 1, "find" ?: "…" } — or "not": this', '{path?, find?}'],
  [`{ ${[...'abcdefghi'].map((key) => `"${key}": 1`).join(', ')} }`, '{a, b, c, d, e, f, g, h, …}'],
])('the argument names of %s', (example, names) => {
  expect(argNames(example)).toBe(names);
});

test('the index says which tools can work in any tab', () => {
  const line = (args: string) => toolLine({ name: 'page.read', args, tabScoped: true });
  expect(line('{}')).toMatch(/^page\.read {tabId\?} — /);
  expect(line('{ "max": 1 }')).toMatch(/^page\.read {max, tabId\?} — /);
  expect(line('{ "tabId": 1 }')).toMatch(/^page\.read {tabId} — /);
});
