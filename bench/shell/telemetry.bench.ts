// What reporting costs a feature, and what sending costs the event loop.
import { emit } from '../../src/main/core/telemetry/events.ts';
import { BATCH, closedBatches } from '../../src/main/core/telemetry/outbox/batches.ts';
import { drain } from '../../src/main/core/telemetry/outbox/drain.ts';
import { registerTelemetry } from '../../src/main/core/telemetry/register.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { seedSignIn } from '../../test/support/local-api/data-folder.ts';
import { serveOnLoopback } from '../../test/support/local-api/loopback-server.ts';
import { longestHold, median, percentile, timeRuns, type Benchmark } from '../measure.ts';

const TEXT = 'please send the quarterly report to the whole team '.repeat(6);
const DICTATION = {
  transcript: TEXT,
  cleaned: TEXT,
  mode: 'prose',
  language: 'en',
  appContext: 'work',
  durationMs: 21_000,
  wordCount: 54,
};

const benchmark: Benchmark = async () => {
  const { host, remove } = installFakeHost();
  const server = await serveOnLoopback((request, response) =>
    request.resume().on('end', () => response.end('{}')),
  );
  process.env.DORVANE_API_ORIGIN = server.origin;
  seedSignIn(host.app.paths.userData, host.encryption);
  registerTelemetry();
  // The first request of a process loads the HTTP client.
  await fetch(server.origin);

  const times = await timeRuns(BATCH * 20, () => emit('dictation.completed', DICTATION));
  const hold = await longestHold(drain);
  if (closedBatches().length > 0) throw new Error('The batches were not sent.');

  await server.close();
  delete process.env.DORVANE_API_ORIGIN;
  remove();
  return [
    { name: 'emit, median', value: median(times) * 1000, unit: 'µs', goal: 50 },
    { name: 'emit of the line that fills a batch', value: percentile(times, 99.75), unit: 'ms' },
    { name: 'longest hold of the event loop while 20 full batches are sent', value: hold, unit: 'ms' },
  ];
};

export default benchmark;
