import { afterEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { setServerVariables } from '../../../../../test/support/local-api/data-folder.ts';
import { useLocalApi } from '../../../../../test/support/local-api/use-local-api.ts';
import { forgetCredentials } from '../../../core/account/credentials.ts';
import { SIGN_IN_FIRST } from '../../../core/routes/model-routes.ts';
import { learnMissing, resetPromptCompat } from '../../../core/routes/prompt-compat.ts';
import { promptPlaceholder } from '../../../core/routes/server-prompts.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { misheardBrief } from '../misheard/brief.ts';
import { findMisheard } from '../misheard/find-misheard.ts';
import { healSeams } from '../seams/heal-seams.ts';
import { fixSelection } from './fix-selection.ts';
import { unwrapReply } from './reply.ts';
import { resolveActionWithGroq } from './resolve-action.ts';
import { rewriteSelection } from './rewrite-selection.ts';
import { translateWithGroq } from './translate.ts';

const api = useLocalApi();
const chat = () => api().provider.chat;
afterEach(resetPromptCompat);

const BUSY = { status: 429, headers: { 'retry-after': '0' } };
const CUT_OFF = { text: 'The first half', finishReason: 'length' };

/** The local server never passes on a provider's refusal, so the route itself has to give one. */
function refuseTheKey() {
  return vi
    .spyOn(globalThis, 'fetch')
    .mockImplementation(() => Promise.resolve(new Response('', { status: 403 })));
}

it.each([
  ['<think>plan</think>  Hello.', 'hi', 'Hello.'],
  ['```text\n"Hello."\n```', 'hi', 'Hello.'],
  ['```js\nx\n```', ' ```js\ny\n```', '```js\nx\n```'],
  ['"Hello."', '"hi"', '"Hello."'],
])('unwraps %j', (reply, sent, text) => expect(unwrapReply(reply, sent)).toBe(text));

describe('a spoken command', () => {
  const resolve = () => resolveActionWithGroq(getSettings(), 'open it', { title: 'Notes' });

  it('gives the plan of the second try, or none', async () => {
    // Its time is short, and a busy machine must not use it up.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
    onTestFinished(() => void vi.useRealTimers());
    chat().next('not JSON', { json: { kind: 'open' } }, { json: { kind: 'none' } });
    expect([await resolve(), await resolve()]).toEqual([{ kind: 'open' }, null]);
    expect(chat().calls[0]).toMatchObject({
      user: 'CONTEXT: focused app "unknown", window title "Notes", surface unknown\nCOMMAND: open it',
      body: { response_format: { type: 'json_object' }, max_tokens: 300 },
    });
  });

  it('does not wait for a silent model', async () => {
    chat().always({ ending: 'stall' });
    expect(await resolve()).toBeNull();
  });
});

describe('a translation', () => {
  it('tries again after an empty or busy answer, then the next model', async () => {
    chat().next('', BUSY, '"Bonjour"');
    expect(await translateWithGroq('To French', 'Hello')).toBe('Bonjour');
    expect(chat().calls.map(({ model }) => model.slice(-4))).toEqual(['120b', '120b', '-20b']);
  });

  it('is not used when the token cap cut it off', async () => {
    chat().always(CUT_OFF);
    expect(await translateWithGroq('To French', 'Hello')).toBe('');
  });
});

describe('a rewrite', () => {
  const rewrite = (signal?: AbortSignal) =>
    rewriteSelection(
      getSettings(),
      ' shorter ',
      'A long text',
      { process: 'slack', surface: 'chat' },
      signal,
    );

  it('follows the instruction, but is not used when the token cap cut it off', async () => {
    chat().next(BUSY, 'Short', CUT_OFF);
    expect([await rewrite(), await rewrite()]).toEqual(['Short', '']);
    expect(chat().calls[0]?.user).toMatch(
      /"slack" \(chat\).*\nINSTRUCTION: shorter\n\nSELECTION:\n<<<A long text>>>$/,
    );
  });

  it('fails when cancelled', async () => {
    const cancel = new AbortController();
    chat().next(() => (cancel.abort(), { ending: 'stall' }));
    await expect(rewrite(cancel.signal)).rejects.toMatchObject({ name: 'AbortError' });
  });
});

describe('a fix', () => {
  const TEXT = 'He go to store yesterday and buyed milk.';
  const fix = (text = TEXT) => fixSelection(getSettings(), text);

  it('passes over a model that rewrites or is cut off', async () => {
    const corrected = 'He went to the store yesterday and buyed milk.';
    chat().next('Yesterday brought a pleasant shopping trip for fresh milk.', CUT_OFF, corrected);
    expect(await fix()).toBe(corrected);
    expect(chat().calls[0]?.system).toContain(api().prompts.get('fix-proofread@1'));
  });

  it('takes from one model what was spelled like another word', async () => {
    chat().always('There are two loaves left for Omar.');
    expect(await fix('their is too loafs left for Omar')).toBe('There are two loaves left for Omar.');
    expect(await fix('There are two loaves left for Sara.')).toContain('Sara');
  });

  it('takes the changes that two models made on their own', async () => {
    const text = 'He made shopping and did a party yesterday.';
    const corrected = 'He went shopping and threw a party yesterday.';
    chat().always(corrected);
    expect(await fix(text)).toBe(corrected);
    expect(chat().calls).toHaveLength(2);

    setServerVariables(dataPath(), { DORVANE_LLM_MODEL: 'the-only-one' });
    expect(await fix(text)).toBe(text);
  });

  it('takes a sentence whose words were all misspelled for no lost one', async () => {
    const corrected = 'Please bring your laptop to the meeting.';
    chat().always(corrected);
    expect(await fix('Plese bring yuor laptp to the meting.')).toBe(corrected);
  });

  it('keeps only the local repairs when the model translates, or the server lacks the prompt', async () => {
    chat().always('ذهب إلى المتجر أمس');
    expect(await fix()).toBe('');
    learnMissing('fix-proofread@1');
    expect(await fix('It costs  more , sadly.')).toBe('It costs more, sadly.');
    expect(chat().calls).toHaveLength(1);
  });

  it('edits what reads as dictation', async () => {
    await fix(
      'so um basically I was like thinking you know that we we should uh maybe kind of ship it like tomorrow or something you know and um yeah I mean that is basically it',
    );
    expect(chat().calls[0]?.system).toContain(api().prompts.get('fix-editor@2'));
  });
});

describe('a seam repair', () => {
  it.each([
    ['x'.repeat(50), 'x'.repeat(50)],
    ['x'.repeat(52), ''],
    ['x'.repeat(29), ''],
    ['ж'.repeat(40), ''],
  ])('must stay near its text (%#)', async (reply, repair) => {
    chat().next({ status: 500 }, reply);
    expect(await healSeams({ correctionMode: 'fast' }, 'y'.repeat(40))).toBe(repair);
  });
});

it('sends a placeholder that somebody dictated as the text that it is', async () => {
  chat().next('Copied.');
  await rewriteSelection({ correctionMode: 'fast' }, 'copy this', 'see <<dorvane:prompt:polish@1>>').catch(
    () => '',
  );
  expect(chat().calls[0]?.user).toContain('<< dorvane:prompt:polish@1>>');
});

describe('a misheard-word check', () => {
  const check = (brief = misheardBrief(['Dorvane'])) =>
    findMisheard({ correctionMode: 'deep' }, 'open door vein', brief, new AbortController().signal);
  const fixes = [{ heard: 'door vein', meant: 'Dorvane' }];

  it('asks the fast route first, and tells an empty list from no list', async () => {
    chat().next({ status: 500 }, { json: { fixes } }, { json: { fixes: [] } }, 'Looks fine.');
    expect(await check()).toMatchObject({ fixes, model: 'deepseek-flash' });
    expect(await check()).toMatchObject({ fixes: [] });
    expect(await check()).toBeNull();
    expect(await check(promptPlaceholder({ key: 'unknown', version: 1 }))).toBeNull();
    expect(chat().calls).toHaveLength(4);
  });

  it('logs a verdict on each fix when the experiment is on', async () => {
    vi.stubEnv('DORVANE_RAVELSTYLE', '1');
    const lines = consoleLines();
    chat().next({ json: { fixes } }, { json: { decision: 'implausible', confidence: 0.9 } });
    expect(await check()).toMatchObject({ fixes });
    await expect
      .poll(() => lines)
      .toContain('[ravelstyle] misheard "door vein"->"Dorvane": implausible (0.90)');
  });
});

it('stops at a refused key', async () => {
  const requests = refuseTheKey();
  expect(await resolveActionWithGroq(getSettings(), 'open it', {})).toBeNull();
  expect(await translateWithGroq('To French', 'Hello')).toBe('');
  await expect(rewriteSelection(getSettings(), 'shorter', 'Text')).rejects.toThrow('refused this (403)');
  expect(requests).toHaveBeenCalledTimes(3);
});

it('asks to sign in, unless the local repairs are an answer', async () => {
  forgetCredentials();
  await expect(rewriteSelection(getSettings(), 'shorter', 'Text')).rejects.toThrow(SIGN_IN_FIRST);
  await expect(fixSelection(getSettings(), 'Fine.')).rejects.toThrow(SIGN_IN_FIRST);
  expect(await fixSelection(getSettings(), 'It costs  more , sadly.')).toBe('It costs more, sadly.');
});
