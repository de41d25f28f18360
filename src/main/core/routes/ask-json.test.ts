import { setImmediate } from 'node:timers/promises';
import { expect, it, onTestFinished, vi } from 'vitest';
import { setServerVariables } from '../../../../test/support/local-api/data-folder.ts';
import { useLocalApi } from '../../../../test/support/local-api/use-local-api.ts';
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { fillPlaceholders, type Sayable } from '../../../shared/language/said.ts';
import { dataPath } from '../store/data-folder.ts';
import { askJson } from './ask-json.ts';

const api = useLocalApi();
const chat = () => api().provider.chat;

it('asks twice for an answer that can be read, and then does without', async () => {
  chat().next('Sure!', { json: { a: 1 } }, { status: 503 }, { status: 503 });
  expect([await askJson('Rules.', 'Go.'), await askJson('Rules.', 'Go.')]).toEqual([{ a: 1 }, null]);
  expect(chat().calls).toHaveLength(4);
});

it('says why the provider does not answer, also where another try might help', async () => {
  let problem = '';
  const onProblem = (sentence: Sayable) => void (problem = fillPlaceholders(sentence));
  const page = { body: '<html></html>', headers: { 'content-type': 'text/html' } };
  const credit = { status: 402, text: 'Top up.' };
  chat().next(page, page, credit);
  await askJson('Rules.', 'Go.', { onProblem });
  expect(problem).toContain('A web page answered');
  await askJson('Rules.', 'Go.', { onProblem });
  expect(problem).toContain('no credit left: “Top up.”');
});

it('gives the only model its time to begin, and then as long as words keep coming', async () => {
  setServerVariables(dataPath(), { DORVANE_LLM_MODEL: 'mine' });
  let heard = 0;
  async function* chunks() {
    vi.advanceTimersByTime(40 * SECOND_MS);
    for (const part of ['{"a"', ': ', '1', '}']) {
      const before = heard;
      yield part;
      while (heard === before) await setImmediate();
    }
  }
  chat().next({ chunks: chunks() });
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const onText = () => {
    vi.advanceTimersByTime(19 * SECOND_MS);
    heard++;
  };
  const policy = { tries: { usual: 1 }, deadlineMs: 45 * SECOND_MS };
  expect(await askJson('Rules.', 'Go.', { onText, policy })).toEqual({ a: 1 });
});

it('asks once with a key that is refused', async () => {
  const answer = () => Promise.resolve(new Response('', { status: 403 }));
  const requests = vi.spyOn(globalThis, 'fetch').mockImplementation(answer);
  expect(await askJson('Rules.', 'Go.')).toBeNull();
  expect(
    requests.mock.calls.filter(([url]) => typeof url === 'string' && url.endsWith('/api/agent')),
  ).toHaveLength(1);
});
