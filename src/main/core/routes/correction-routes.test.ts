import { describe, expect, it } from 'vitest';
import { useLocalApi } from '../../../../test/support/local-api/use-local-api.ts';
import { correctionRoute, correctionRoutes, correctionTuning } from './correction-routes.ts';

describe('signed in', () => {
  useLocalApi();

  it.each([
    ['fast', 'dictation', ['groq', 'deepseek']],
    ['deep', 'dictation', ['deepseek', 'groq']],
    ['instant', 'fix', ['groq', 'deepseek']],
    ['fast', 'edit', ['deepseek']],
  ] as const)('orders the routes in mode %s for %s', (correctionMode, purpose, providers) => {
    expect(correctionRoutes({ correctionMode }, purpose).map(({ provider }) => provider)).toEqual(providers);
  });
});

describe('signed out', () => {
  useLocalApi({ signedIn: false });

  it('has only a route without a key', () => {
    expect(correctionRoutes({ correctionMode: 'fast' }, 'fix')).toEqual([]);
    expect(correctionRoute({ correctionMode: 'fast' })).toMatchObject({ provider: 'groq', key: '' });
  });
});

it.each([
  ['deepseek', 'deepseek-flash', 'medium', { max_tokens: 500, thinking: { type: 'disabled' } }],
  ['deepseek', 'openai/gpt-oss-120b', 'medium', { max_tokens: 2548, reasoning_effort: 'medium' }],
  ['groq', 'openai/gpt-oss-120b', 'high', { max_tokens: 1524, reasoning_effort: 'high' }],
  ['groq', 'qwen/qwen3.8-27b', 'low', { max_tokens: 500, reasoning_effort: 'none' }],
  ['groq', 'plain', 'low', { max_tokens: 500 }],
] as const)('tunes %s %s at effort %s', (provider, model, effort, fields) => {
  expect(correctionTuning(provider, model, 500, effort)).toEqual(fields);
});
