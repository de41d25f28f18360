import { once } from 'node:events';
import { connect, createServer, type AddressInfo } from 'node:net';
import { expect, test, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { standInProgram } from '../../../../../test/support/processes/stand-in-program.ts';
import { detectDefaultBrowser, detectInstalledBrowsers, programOfPeer } from './detect.ts';

const host = useFakeHost({ os: 'win32' });

test('asks the registry for the default browser once a minute', async () => {
  const calls = standInProgram(
    'reg.exe',
    String.raw`printf '\r\nHKEY_CURRENT_USER\r\n    ProgId    REG_SZ    BraveHTML \r\n'`,
  );
  expect([await detectDefaultBrowser(), await detectDefaultBrowser()]).toEqual(['brave', 'brave']);
  expect(calls()).toHaveLength(1);
});

test("finds a helper's browser by the process at the far end of its connection", async () => {
  standInProgram(
    'netstat',
    `echo '  TCP  127.0.0.1:39217  127.0.0.1:50123  ESTABLISHED  11'; echo '  TCP  127.0.0.1:50123  127.0.0.1:39217  ESTABLISHED  22'`,
  );
  standInProgram('powershell.exe', `echo 'C:/Users/r/AppData/Local/Vivaldi/Application/vivaldi.exe'`);
  expect(await programOfPeer(50123, 39217)).toMatchObject({ browser: 'vivaldi' });
  expect(await programOfPeer(123, 39217)).toBeNull();
});

test.runIf(process.platform === 'linux')('finds it on Linux too', async () => {
  host().app.os = 'linux';
  const server = createServer().listen(0, '127.0.0.1');
  await once(server, 'listening');
  const { port } = server.address() as AddressInfo;
  const client = connect(port, '127.0.0.1');
  await once(client, 'connect');
  expect(await programOfPeer(client.localPort, port)).toEqual({ path: process.execPath, browser: null });
  client.destroy();
  server.close();
});

test.runIf(process.platform === 'linux')(
  'finds the browsers of a Linux computer by their programs',
  async () => {
    host().app.os = 'linux';
    vi.stubEnv('PATH', '');
    expect(await detectInstalledBrowsers()).toEqual([]);
    standInProgram('microsoft-edge-stable', 'true');
    standInProgram('chromium', 'true');
    expect(await detectInstalledBrowsers()).toEqual(['msedge', 'chromium']);
  },
);
