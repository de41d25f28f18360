// What the local API, running as its own process, adds to the first streamed byte of a chat call.
import { authHeader } from '../../src/main/core/account/api-call.ts';
import { startLocalApi, stopLocalApi } from '../../src/main/core/account/local-api/process.ts';
import { jsonRequest } from '../../src/main/core/net/answers.ts';
import { installApiPool } from '../../src/main/core/net/pool.ts';
import { bridgeUrl } from '../../src/main/core/routes/model-routes.ts';
import { readReference, promptPlaceholder } from '../../src/main/core/routes/server-prompts.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { seedProviders, seedSignIn } from '../../test/support/local-api/data-folder.ts';
import { startScriptedProvider } from '../../test/support/local-api/scripted-provider.ts';
import { shippedPrompts } from '../../test/support/prompts.ts';
import { type Figure, median, percentile } from '../measure.ts';

const RUNS = 200;
const PROMPTS_PER_CALL = 40;

async function firstByteMs(url: string, system: string): Promise<number> {
  const messages = [
    { role: 'system', content: system },
    { role: 'user', content: 'Some words of a conversation. '.repeat(600) },
  ];
  const request = jsonRequest({ model: 'any', stream: true, messages });
  const start = performance.now();
  const response = await fetch(url, { ...request, headers: { ...request.headers, ...authHeader() } });
  if (!response.ok) throw new Error(await response.text());
  const stream = response.body!.values();
  await stream.next();
  const elapsed = performance.now() - start;
  await Array.fromAsync(stream);
  return elapsed;
}

export default async function measure(): Promise<Figure[]> {
  const { host, remove } = installFakeHost();
  const provider = await startScriptedProvider();
  provider.chat.always('One short answer.');
  seedProviders(host.app.paths.userData, provider);
  seedSignIn(host.app.paths.userData, host.encryption);
  await installApiPool();
  await startLocalApi();

  const prompts = [...shippedPrompts()].slice(0, PROMPTS_PER_CALL);
  const expanded = prompts.map(([, text]) => text).join('\n');
  const referred = prompts.map(([name]) => promptPlaceholder(readReference(name)!)).join('\n');
  const added: number[] = [];
  for (let run = 0; run < RUNS; run++) {
    const direct = await firstByteMs(`${provider.url}/chat/completions`, expanded);
    added.push((await firstByteMs(bridgeUrl('agent'), referred)) - direct);
  }

  stopLocalApi();
  await provider.close();
  remove();
  return [
    { name: 'added to the first streamed byte, median', value: median(added), unit: 'ms', goal: 5 },
    { name: 'added to the first streamed byte, 95th percentile', value: percentile(added, 95), unit: 'ms' },
  ];
}
