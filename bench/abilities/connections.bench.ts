// What the local API, running as its own process, adds to a call to a connected service; searching a large vault, and
// turning a long text into a Google Doc.
import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { serviceCall } from '../../src/main/abilities/connections/calls/service-call.ts';
import { searchNotes } from '../../src/main/abilities/connections/obsidian/notes.ts';
import { convertForDoc } from '../../src/main/personal/gdocs/convert.ts';
import { startLocalApi, stopLocalApi } from '../../src/main/core/account/local-api/process.ts';
import { installApiPool } from '../../src/main/core/net/pool.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { seedSignIn, setServerVariables } from '../../test/support/local-api/data-folder.ts';
import { serveOnLoopback } from '../../test/support/local-api/loopback-server.ts';
import { type Figure, longestHold, median, percentile, timeRuns } from '../measure.ts';

const RUNS = 200;
const NOTES = 5000;
const NOTE_BYTES = 4096;
const MARKDOWN_LENGTH = 150_000;

async function relayFigures(): Promise<Figure[]> {
  const { host, remove } = installFakeHost();
  const service = await serveOnLoopback((request, response) => {
    request.resume();
    response.writeHead(200, { 'content-type': 'application/json' }).end('{"ok":true}');
  });
  process.env.DORVANE_ADDRESS_SLACK_API = service.origin;
  seedSignIn(host.app.paths.userData, host.encryption);
  setServerVariables(host.app.paths.userData, { DORVANE_SLACK_KEY: 'xoxp-1' });
  await installApiPool();
  await startLocalApi();

  const call = async () => {
    const { ok, message } = await serviceCall('slack', { path: '/conversations.list' });
    if (!ok) throw new Error(message);
  };
  const direct = median(await timeRuns(RUNS, async () => (await fetch(service.origin)).text()));
  const relayed = await timeRuns(RUNS, call);

  stopLocalApi();
  await service.close();
  remove();
  return [
    { name: 'added by the relay, median', value: median(relayed) - direct, unit: 'ms', goal: 5 },
    { name: 'added by the relay, 95th percentile', value: percentile(relayed, 95) - direct, unit: 'ms' },
  ];
}

async function vaultFigures(): Promise<Figure[]> {
  const { host, remove } = installFakeHost();
  const vault = path.join(host.app.paths.home, 'Notes');
  const text = 'Some words of a note that says nothing of it.\n'.repeat(100).slice(0, NOTE_BYTES);
  for (let note = 0; note < NOTES; note++) {
    const folder = path.join(vault, `Folder ${note % 50}`);
    mkdirSync(folder, { recursive: true });
    writeFileSync(path.join(folder, `Note ${note}.md`), text);
  }
  const search = () => searchNotes(vault, 'budget review');
  const times = await timeRuns(5, search);
  const hold = await longestHold(search);
  remove();
  return [
    { name: `search of ${NOTES} notes of 4 KB`, value: median(times), unit: 'ms', goal: 1000 },
    { name: 'event loop held by the search, longest', value: hold, unit: 'ms', goal: 50 },
  ];
}

async function documentFigures(): Promise<Figure[]> {
  const { remove } = installFakeHost();
  const section = `## Heading\n\nSome **bold** text, a [link](https://a.test) and ==marks== عربي 😀.\n\n- item\n  - inner\n\n`;
  const markdown = section.repeat(MARKDOWN_LENGTH / section.length);
  const convert = () => convertForDoc(markdown, 1, false);
  const times = await timeRuns(5, convert);
  const hold = await longestHold(convert);
  remove();
  return [
    { name: '150,000 characters of Markdown as a Google Doc', value: median(times), unit: 'ms' },
    { name: 'event loop held by the conversion, longest', value: hold, unit: 'ms', goal: 50 },
  ];
}

export default async function measure(): Promise<Figure[]> {
  return [...(await relayFigures()), ...(await vaultFigures()), ...(await documentFigures())];
}
