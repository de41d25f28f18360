// What the model must read before it can begin a plain task on files, with every feature's tools in the index. Each turn
// sends this again; most providers keep it from the turn before.
import { startRun } from '../../src/main/agent/runs/start/start-run.ts';
import { REGISTRATIONS } from '../../src/main/app/features.ts';
import { setSettings } from '../../src/main/core/store/settings.ts';
import { sum } from '../../src/shared/basics/numbers.ts';
import { answerSideCalls, done, SCRIPTED_RUN_SETTINGS, turnCalls } from '../../test/support/agent/replies.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { installLocalApi } from '../../test/support/local-api/install.ts';
import type { Figure } from '../measure.ts';

const TASK = 'write the shopping list into list.txt in my documents';
/** Of English prose. A real tokenizer differs from model to model. */
const CHARS_PER_TOKEN = 4;
const INDEX = /^# Tools\n[^]*?(?=^# |(?![^]))/m;

const tokensIn = (...texts: string[]) => sum(texts.map(({ length }) => length)) / CHARS_PER_TOKEN;

export default async function measure(): Promise<Figure[]> {
  const { host, remove } = installFakeHost();
  host.app.os = 'win32';
  const { provider, stop } = await installLocalApi(host);
  try {
    for (const register of REGISTRATIONS) register();
    setSettings(SCRIPTED_RUN_SETTINGS);
    answerSideCalls(provider);
    provider.chat.always(done());
    await startRun(TASK, {}, { trigger: 'typed' });
    const [first] = turnCalls(provider);
    const index = INDEX.exec(first?.system ?? '')?.[0];
    if (!first || !index) throw new Error('The first turn has no index of tools.');
    return [
      { name: 'first prompt', value: tokensIn(...first.messages.map(({ text }) => text)), unit: 'tokens' },
      { name: 'of these, the index of tools', value: tokensIn(index), unit: 'tokens' },
    ];
  } finally {
    await stop();
    remove();
  }
}
