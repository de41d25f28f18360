// The built-in server with a real Chromium.
import { once } from 'node:events';
import { createServer } from 'node:http';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { chromiumAtHand } from '../../../../../test/support/browser/chromium-at-hand.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { asNumber, asRecord } from '../../../../shared/basics/records.ts';
import { callMcpTool } from '../servers/call.ts';
import { startMcpServers, stopMcpServers } from '../servers/servers.ts';
import { seedBuiltins } from './builtins.ts';

useFakeHost();
afterEach(() => stopMcpServers());

const PAGE = `<title>Sign in</title><script>
  document.cookie = 'sid=cookie-secret';
  console.log('using api_key=console-secret');
  fetch('/login', {
    method: 'POST',
    headers: { 'x-csrf-token': 'header-secret', 'content-type': 'application/json' },
    body: JSON.stringify({ user: 'sam', password: 'posted-secret' }),
  });
</script>`;

test('what is sent and logged reaches the model without its cookies, tokens and passwords', async () => {
  chromiumAtHand();
  const site = createServer((request, response) => {
    const isLogin = request.url === '/login';
    response.setHeader('content-type', isLogin ? 'application/json' : 'text/html');
    response.end(isLogin ? '{"user":"sam","access_token":"answered-secret"}' : PAGE);
  });
  await once(site.listen(0, '127.0.0.1'), 'listening');
  onTestFinished(() => void site.close());
  const url = `http://127.0.0.1:${asNumber(asRecord(site.address()).port)}/`;
  const use = async (tool: string, args = {}) =>
    (await callMcpTool(`mcp.chrome_devtools.${tool}`, args)).text;

  const [config] = seedBuiltins();
  await startMcpServers([{ ...config!, args: [...config!.args, '--headless', '--isolated'], enabled: true }]);
  const opened = await use('new_page', { url });
  const pageId = Number(/(\d+): .*\[selected\]/.exec(opened)?.[1]);
  const posts = async () => /reqid=(\d+) POST .*\[200\]/.exec(await use('list_network_requests', { pageId }));
  const [, reqid] = await vi.waitFor(async () => (await posts()) ?? expect.fail('nothing was posted'));
  const request = await use('get_network_request', { pageId, reqid: Number(reqid) });
  const told = `${request}\n${await use('list_console_messages', { pageId })}`;
  expect(told).toContain('"user":"sam"');
  expect(told).toContain('using api_key=');
  expect(told).not.toMatch(/\w+-secret/);
});
