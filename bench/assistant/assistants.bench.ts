// How soon an outside assistant's search through a long history is answered, and how long that holds the program up.
import { Client } from '@modelcontextprotocol/sdk/client/index.js';
import { StreamableHTTPClientTransport } from '@modelcontextprotocol/sdk/client/streamableHttp.js';
import { registerTeam, startTeam, stopTeam } from '../../src/main/assistant/team/register.ts';
import { readData, writeData } from '../../src/main/core/store/data/data-file.ts';
import { sleep } from '../../src/shared/basics/time.ts';
import { transcript } from '../../test/support/dictation/transcripts.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { installLocalApi } from '../../test/support/local-api/install.ts';
import { sentence } from '../fixtures/records.ts';
import { type Figure, longestHold, median, percentile } from '../measure.ts';

const DICTATIONS = 10_000;
const SEARCHES = 15;

export default async function measure(): Promise<Figure[]> {
  const { host, remove } = installFakeHost();
  const api = await installLocalApi(host);
  const unregister = registerTeam();
  startTeam();
  try {
    const transcripts = Array.from({ length: DICTATIONS }, (_, number) =>
      transcript(`t${number}`, { correctedText: `${sentence(number)} ${sentence(number * 7)}` }),
    );
    writeData({ ...readData(), transcripts });
    const made = await host.openPage().claudeAccess.createToken({ label: 'Bench', scopes: ['read'] });
    if (!made.ok) throw new Error(made.message);
    const client = new Client({ name: 'bench', version: '1.0.0' });
    await client.connect(new StreamableHTTPClientTransport(new URL(`${api.origin}/mcp/u/${made.token}`)));
    const search = (query: string) => client.callTool({ name: 'search_dictations', arguments: { query } });
    await search('warm up');

    const times: number[] = [];
    const hold = await longestHold(async () => {
      for (let round = 0; round < SEARCHES; round++) {
        const start = performance.now();
        await search(sentence(round * 631).slice(0, 24));
        times.push(performance.now() - start);
        await sleep(300);
      }
    });
    await client.close();
    return [
      { name: 'a search of 10,000 dictations, median', value: median(times), unit: 'ms', goal: 500 },
      { name: 'the slowest', value: percentile(times, 100), unit: 'ms', goal: 500 },
      { name: 'the longest hold of the event loop', value: hold, unit: 'ms', goal: 50 },
    ];
  } finally {
    stopTeam();
    unregister();
    await api.stop();
    remove();
  }
}
