import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import type { ChatCall } from '../../../../../test/support/local-api/scripted-provider.ts';
import { setServerVariables } from '../../../../../test/support/local-api/data-folder.ts';
import { useLocalApi } from '../../../../../test/support/local-api/use-local-api.ts';
import {
  cleanAtRelease,
  DICTATED,
  SPOILED_ANSWERS,
  STALLED,
} from '../../../../../test/support/dictation/spoiled-cleanups.ts';
import { sleep } from '../../../../shared/basics/time.ts';
import { forgetCredentials } from '../../../core/account/credentials.ts';
import { correctionRoutes } from '../../../core/routes/correction-routes.ts';
import { MINIMAL_CLEANUP_BRIEF } from '../../../core/routes/fallback-brief.ts';
import { resetPromptCompat } from '../../../core/routes/prompt-compat.ts';
import { promptPlaceholder } from '../../../core/routes/server-prompts.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { getSettings } from '../../../core/store/settings.ts';
import type { CleanupContext } from '../../transcription/clip.ts';
import { cleanOnce, type CleanupTiming } from './clean-once.ts';
import { type CleanupSettings, streamCorrection } from './stream-correction.ts';
import { cleanupWindows } from './windows.ts';

const api = useLocalApi();
const chat = () => api().provider.chat;
afterEach(resetPromptCompat);

const CLEANED = 'So we should not ship on Friday. And what is the capital of France, anyway?';
const NEVER = new AbortController().signal;
const settings = (): CleanupSettings => ({ ...getSettings(), correctionMode: 'fast' });
const sentText = ({ user }: ChatCall) => user.slice(3, -3);

async function clean(clip: CleanupContext = {}, text = DICTATED, using = settings()) {
  const pieces: string[] = [];
  const timings: CleanupTiming[] = [];
  const result = await streamCorrection(
    using,
    [{ term: 'Unused' }],
    clip,
    text,
    NEVER,
    (piece) => pieces.push(piece),
    (timing) => timings.push(timing),
  );
  return { result, pieces, timings };
}

describe('a clean-up', () => {
  it('streams the answer to a brief that knows the speaker and the place', async () => {
    chat().always(CLEANED);
    const hints = { terms: [' Nadia ', 'bad\nline'], rules: ['fry day → Friday'] };
    const { result, pieces, timings } = await clean({
      hints,
      contextInstructions: '\n\nContext:\n- Slack',
      continuation: 'Before.',
    });
    expect([result, pieces.join('')]).toEqual([CLEANED, CLEANED]);
    expect(timings).toHaveLength(1);
    const [call] = chat().calls;
    expect(call).toMatchObject({ user: `<<<${DICTATED}>>>`, body: { temperature: 0, max_tokens: 256 } });
    expect(call?.system).toContain(api().prompts.get('cleanup-compact@3'));
    expect(call?.system).toMatch(
      /capitalization\): Nadia\.\n.*: fry day → Friday\.\n\nContext:\n- Slack\n\nThis text continues.*…Before\.$/s,
    );
  });

  it.each(Object.entries(SPOILED_ANSWERS))('gives the spoken words after %s', async (_, answer) => {
    chat().always(answer);
    const { result, pieces } = await clean();
    expect(result).toBe(DICTATED);
    expect(pieces.join('')).not.toBe(DICTATED);
  });

  it('keeps the answer that lost a word, with the word put back', async () => {
    chat().always(CLEANED.replace('should not', 'should'));
    expect((await clean()).result).toBe(CLEANED);
  });

  it('gives the spoken words when a stream stalls past the budget, and hangs up', async () => {
    chat().always(STALLED);
    expect((await cleanAtRelease(settings())).text).toBe(DICTATED);
    await expect.poll(() => chat().calls.every(({ aborted }) => aborted)).toBe(true);
  });

  it('gives up on a stalled stream by itself, without starting a second answer behind the first', async () => {
    chat().always(STALLED);
    expect(await clean()).toMatchObject({ result: DICTATED, pieces: ['So we should '], timings: [] });
  });

  it.each(['fast', 'deep'] as const)(
    'hedges a silent stream in %s mode, and closes the loser',
    async (correctionMode) => {
      const lines = consoleLines();
      chat().next({ ending: 'stall' }, CLEANED);
      const { result, timings } = await clean({}, DICTATED, { ...settings(), correctionMode });
      expect(result).toBe(CLEANED);
      expect(timings).toMatchObject([{ provider: 'groq', hedged: true, backupWon: true }]);
      expect(lines.join('\n')).toContain(', hedged — the second request won)');
      await expect.poll(() => chat().calls.map(({ aborted }) => aborted)).toEqual([true, false]);
    },
  );

  it('shows and gives the spoken words when every model refuses', async () => {
    expect(await clean({}, 'hello new line there')).toMatchObject({
      result: expect.stringMatching(/^hello\nthere$/i),
      pieces: { length: 1 },
    });
    expect(new Set(chat().calls.map(({ model }) => model)).size).toBe(3);
  });

  it('asks no model for code, or when signed out', async () => {
    expect((await clean({ formatMode: 'code' }, 'let x')).pieces).toEqual(['let x']);
    forgetCredentials();
    expect(await clean()).toMatchObject({ result: DICTATED, pieces: [] });
    expect(chat().calls).toEqual([]);
  });

  it('fails at once when the caller cancels', async () => {
    chat().always(STALLED);
    const cancel = new AbortController();
    const cleanup = streamCorrection(settings(), [], {}, DICTATED, cancel.signal, () =>
      cancel.abort(new Error('why')),
    );
    await expect(cleanup).rejects.toMatchObject({ name: 'AbortError' });
  });
});

describe('a polish', () => {
  it('may reword, but gives way to a clean-up when it adds a fact', async () => {
    const reworded = "Let's avoid a Friday release. Also, which city is the capital of France?";
    chat().next(reworded, 'We should ship on Tuesday instead.');
    chat().always(CLEANED);
    expect((await clean({ polish: true })).result).toBe(reworded);
    expect((await clean({ polish: true })).result).toBe(CLEANED);
    expect(chat().calls[0]).toMatchObject({
      model: 'openai/gpt-oss-120b',
      system: expect.stringContaining('polished'),
    });
  });
});

describe('a long text', () => {
  const paragraph = (name: string) =>
    `${`um the ${name} team reviews every open ticket. `.repeat(45)}That is all.`;

  it('is cut at the best break, and only from 3640 characters', () => {
    const lengths = (text: string) => cleanupWindows(text).map((window) => window.text.length);
    expect([lengths('x'.repeat(3639)), lengths('x'.repeat(3640))]).toEqual([[3639], [2600, 1040]]);
    expect(lengths(`${'x'.repeat(1400)}\n\n${'Word. '.repeat(400)}`)[0]).toBe(1400);
    expect(lengths(`${'x'.repeat(1200)}\n\n${'Word. '.repeat(500)}`)[0]).toBeGreaterThan(2590);
  });

  it('keeps its paragraphs and lines, and the raw words of a window that failed', async () => {
    const [red, green, blue] = [paragraph('red'), paragraph('green'), paragraph('blue')];
    const tidy = (text: string) => text.replaceAll('um the', 'The');
    chat().always((call) =>
      call.user.includes('green') ? { status: 400 } : { chunks: [tidy(sentText(call))] },
    );
    const { result, pieces } = await clean({}, `${red}\n\n${green}\n${blue}`, {
      ...settings(),
      voiceCommandsEnabled: false,
    });
    expect(result).toBe(`${tidy(red)}\n\n${green}\n${tidy(blue)}`);
    expect(pieces).toEqual([result]);
    expect(chat().calls.find(({ user }) => user.includes('blue'))?.system).toMatch(
      /….*green.*That is all\.$/,
    );
  });
});

describe("the user's own model", () => {
  beforeEach(() => setServerVariables(dataPath(), { DORVANE_LLM_MODEL: 'mine' }));

  it('is tried twice when it is busy, whatever ids are asked for', async () => {
    chat().always({ status: 503, headers: { 'retry-after': '0' } });
    await clean();
    expect(chat().calls.map(({ model }) => model)).toEqual(['mine', 'mine']);
  });

  it('is not asked a second time because it thinks for a moment', async () => {
    chat().always({ text: CLEANED, after: sleep(1200) });
    expect((await clean()).result).toBe(CLEANED);
    expect(chat().calls).toHaveLength(1);
  });
});

describe('one call', () => {
  // The agent route alone has no hedge, so the provider sees exactly the attempts.
  const once = (prompt: string, routes = correctionRoutes(settings(), 'edit')) =>
    cleanOnce({ routes, prompt, text: 'hi', polish: false, signal: NEVER, onToken: vi.fn() });
  const reference = (key: string, version: number) => promptPlaceholder({ key, version });

  it('retries a busy or empty answer once, and drops the thinking', async () => {
    chat().next({ status: 503, headers: { 'retry-after': '0' } }, 'plan</think> Hi.', '', '');
    expect(await once('P')).toEqual({ text: 'Hi.', complete: true, emitted: true });
    expect(await once('P')).toEqual({ text: '', complete: false, emitted: false });
    expect(chat().calls).toHaveLength(4);
  });

  it('steps down to an older prompt, or to the built-in brief', async () => {
    chat().always('Hi.');
    await once(reference('cleanup-compact', 4));
    await once(`${reference('unknown', 1)}\nTerms.`);
    expect(chat().calls.map(({ system }) => system)).toEqual([
      api().prompts.get('cleanup-compact@3'),
      `${MINIMAL_CLEANUP_BRIEF}\n\nTerms.`,
    ]);
  });

  it('stops when the server misses a prompt for the second time', async () => {
    expect((await once(reference('unknown', 2))).complete).toBe(false);
    expect(chat().calls).toEqual([]);
  });

  it('shrinks the brief once for a request that is too large', async () => {
    chat().always({ status: 413 });
    expect((await once(reference('cleanup-full', 2))).complete).toBe(false);
    expect(chat().calls.map(({ system }) => system)).toEqual(
      ['cleanup-full@2', 'cleanup-compact@3'].map((name) => api().prompts.get(name)),
    );
  });

  it('leaves a route whose key is refused', async () => {
    const lines = consoleLines();
    chat().always('Hi.');
    const routes = correctionRoutes(settings(), 'dictation').map((route) =>
      route.provider === 'groq' ? { ...route, key: 'wrong' } : route,
    );
    expect((await once('P', routes)).text).toBe('Hi.');
    expect(lines.filter((line) => line.includes('the key was rejected (401)'))).toHaveLength(1);
  });
});
