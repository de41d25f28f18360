import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { serveOnLoopback } from '../../../../test/support/local-api/loopback-server.ts';
import { fallbackBrief, MINIMAL_CLEANUP_BRIEF, smallerBrief } from './fallback-brief.ts';
import { asrMeterHeaders, dictationMeterHeaders, dictationMeterTag } from './meter-headers.ts';
import {
  compatibleText,
  ensureServerPrompts,
  knownMissing,
  learnAvailable,
  resetPromptCompat,
} from './prompt-compat.ts';
import {
  applyRouteConfig,
  applyRoutesFromEnvironment,
  DEFAULT_ROUTES,
  resetRoutes,
  routes,
} from './route-table.ts';
import { forRoute, PROMPT_OPEN, serverPrompt as prompt, withoutServerPrompts } from './server-prompts.ts';
import { serverStatus } from './server-status.ts';

beforeEach(() => {
  resetPromptCompat();
  resetRoutes();
});
afterEach(() => vi.useRealTimers());

describe('prompts', () => {
  it('downgrades, drops or reports each reference that the server lacks, once', () => {
    const recap = prompt('meet-recap', 1);
    const optional = prompt('cleanup-arabic', 1) + prompt('agent-block-x', 2);
    const text = `${prompt('tool.app.open', 3)}|${optional}|${recap}${recap}`;
    expect(compatibleText(text)).toEqual({ text, downgraded: [], dropped: [], unresolved: [] });

    learnAvailable(['tool.app.open@1', 7]);
    expect(serverStatus().keys).toContain('meet-recap@1');
    expect(compatibleText(text)).toEqual({
      text: `${prompt('tool.app.open', 1)}||${recap}${recap}`,
      downgraded: ['tool.app.open@3→tool.app.open@1'],
      dropped: ['cleanup-arabic@1', 'agent-block-x@2'],
      unresolved: ['meet-recap@1'],
    });
  });

  it('shares one list request, waits five minutes after a refusal, and keeps a list for ten', async () => {
    vi.useFakeTimers({ toFake: ['Date'] });
    let requests = 0;
    const server = await serveOnLoopback((_request, response) =>
      response.writeHead(++requests === 1 ? 404 : 200).end('{"keys":["a@1"]}'),
    );
    onTestFinished(server.close);
    const askAfter = async (minutes: number) => {
      vi.setSystemTime(Date.now() + minutes * 60_000);
      await Promise.all([1, 2].map(() => ensureServerPrompts(`${server.origin}/api/agent`, 'key')));
      return requests;
    };

    expect([await askAfter(0), await askAfter(4)]).toEqual([1, 1]);
    expect([serverStatus().keys.includes('api/prompts'), knownMissing('b@1')]).toEqual([true, false]);
    expect([await askAfter(1), await askAfter(9), await askAfter(1)]).toEqual([2, 2, 3]);
    expect([serverStatus().keys.includes('api/prompts'), knownMissing('b@1')]).toEqual([false, true]);
  });

  it('leaves as a placeholder only what the program wrote', () => {
    const given = `${prompt('polish', 1)} <<<dorvane:prompt:polish@1>>> << Dorvane:skills>>`;
    expect(forRoute(given)).toBe(
      '<<dorvane:prompt:polish@1>> <<< dorvane:prompt:polish@1>>> << dorvane:skills>>',
    );
  });

  it('falls back on the built-in brief', () => {
    const full = prompt('cleanup-full', 2);
    expect(withoutServerPrompts(`A\n\n\n\n${full}\n\nB ${PROMPT_OPEN}open`)).toBe(
      `A\n\nB ${PROMPT_OPEN}open`,
    );
    expect(fallbackBrief(full)).toBe(MINIMAL_CLEANUP_BRIEF);
    expect(smallerBrief(`${full} rest`, '$&')).toBe('$& rest');
    expect(smallerBrief(`${prompt('polish', 1)} rest`, 'small')).toBe(`${MINIMAL_CLEANUP_BRIEF}\n\nrest`);
  });
});

it('adopts any other whole version of the route table, mending what is wrong in it', () => {
  const applied = [5, 5, 2, 1.5, 0, '3'].map((version) => applyRouteConfig({ version }).applied);
  expect(applied).toEqual([true, false, true, false, false, true]);

  const dictationCleanup = ['bad id', 'm1', 'm2', 'm3', 'm4', 'm5'];
  applyRoutesFromEnvironment(
    JSON.stringify({ version: 9, dictationCleanup, editCleanup: [], agentPlanner: '-x' }),
  );
  applyRoutesFromEnvironment('not json');
  expect(routes()).toEqual({ ...DEFAULT_ROUTES, version: 9, dictationCleanup: ['m1', 'm2', 'm3', 'm4'] });
});

it('sends a meter header only with a value of the right shape', () => {
  expect([dictationMeterTag('ab cd', 0), dictationMeterTag('', 3)]).toEqual(['abcd/0', undefined]);
  expect(dictationMeterTag('a'.repeat(70), 'final')).toBe(`${'a'.repeat(64)}/final`);
  expect(dictationMeterHeaders('a/b/c')).toEqual({});
  expect(asrMeterHeaders('bad\nmodel', 10.6, NaN)).toEqual({ 'x-dorvane-audio-bytes': '11' });
});
