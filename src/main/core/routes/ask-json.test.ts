import { expect, it, vi } from 'vitest';
import { useLocalApi } from '../../../../test/support/local-api/use-local-api.ts';
import { fillPlaceholders, type Sayable } from '../../../shared/language/said.ts';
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

it('asks once with a key that is refused', async () => {
  const answer = () => Promise.resolve(new Response('', { status: 403 }));
  const requests = vi.spyOn(globalThis, 'fetch').mockImplementation(answer);
  expect(await askJson('Rules.', 'Go.')).toBeNull();
  expect(
    requests.mock.calls.filter(([url]) => typeof url === 'string' && url.endsWith('/api/agent')),
  ).toHaveLength(1);
});
