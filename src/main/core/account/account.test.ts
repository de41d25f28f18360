import { existsSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { serveOnLoopback } from '../../../../test/support/local-api/loopback-server.ts';
import { useLocalApi } from '../../../../test/support/local-api/use-local-api.ts';
import type { Account } from '../../../shared/account/account.ts';
import { type PrivacyFacts, sendCategories } from '../../../shared/account/send-categories.ts';
import { onMinimumAppVersion } from '../routes/server-status.ts';
import { dataPath } from '../store/data-folder.ts';
import { writeStoredJson } from '../store/stored-json.ts';
import { createMainWindow } from '../windows/main-window.ts';
import { authHeader, call, collectingNow, unreachable } from './api-call.ts';
import { avatarDataUrl } from './avatar.ts';
import { account, credentials, save } from './credentials.ts';
import { notifyPracticeLanded } from './handlers/onboarding.ts';
import { refreshAccount } from './operations.ts';
import { registerAccount } from './register.ts';
import { accountEvents, feedbackOutbox, waitingUploads } from './slots.ts';

const api = useLocalApi();
const page = () => api().host.openPage();

beforeEach(registerAccount);

/** Plays whatever `variable` points at. */
async function peer(
  variable: string,
  handler: (request: IncomingMessage, response: ServerResponse) => unknown,
) {
  const server = await serveOnLoopback(handler);
  onTestFinished(server.close);
  vi.stubEnv(variable, server.origin);
}

function recordTelemetry(): string[] {
  const heard: string[] = [];
  onTestFinished(accountEvents.fill(({ type }) => void heard.push(type)));
  onTestFinished(
    waitingUploads.fill({
      discardQueue: () => void heard.push('discard queue'),
      discardQueuedAudio: () => void heard.push('discard audio'),
      discardDataset: () => void heard.push('discard dataset'),
    }),
  );
  return heard;
}

describe('calls and the refresh', () => {
  it("lays the token over the caller's own, never sends it to another host, and times out", async () => {
    const seen: unknown[] = [];
    await peer('DORVANE_API_ORIGIN', ({ url, headers }, response) => {
      if (url !== '/silent') response.end(void seen.push(headers.authorization));
    });
    await call('/x', { headers: { Authorization: 'mine' } });
    expect(seen).toEqual([authHeader().authorization]);
    await expect(call('@127.0.0.2/')).rejects.toThrow('begins with a slash');
    expect(await call('/silent', {}, 20).catch(unreachable)).toContain('took too long');
  });

  it.each([
    [500, true],
    [200, true],
    [404, false],
    [401, false],
  ])('after %i with no JSON from /api/me, signed in is %s', async (status, isSignedIn) => {
    await peer('DORVANE_API_ORIGIN', (_request, response) => response.writeHead(status).end('<html>'));
    expect((await refreshAccount()) !== null).toBe(isSignedIn);
  });

  it("merges the server's record, and names a Store install's package", async () => {
    const { app } = api().host;
    app.os = 'win32';
    app.paths.exe = String.raw`C:\Program Files\WindowsApps\Dorvane_1.2.0.0_x64__abc\Dorvane.exe`;
    await peer('DORVANE_API_ORIGIN', ({ headers }, response) => {
      const user = { channel: headers['x-dorvane-channel'], package: headers['x-dorvane-package'] };
      response.end(JSON.stringify({ user, minAppVersion: ' 2.0.0 ' }));
    });
    const minimum = vi.fn();
    onTestFinished(onMinimumAppVersion(minimum));
    expect(await refreshAccount()).toMatchObject({ name: 'Nora', channel: 'store', package: '1.2.0.0' });
    expect(minimum).toHaveBeenCalledWith('2.0.0');
  });

  it("does not sign the next user out for the last one's late refusal", async () => {
    const next = { ...credentials()!, token: 'next' };
    await peer('DORVANE_API_ORIGIN', (_request, response) => {
      save(next);
      response.writeHead(401).end();
    });
    await refreshAccount();
    expect(credentials()).toBe(next);
  });

  it('asks once a minute, yet never pushes a consent that has changed since', async () => {
    const dorvane = page();
    const pushed: (Account | null)[] = [];
    dorvane.account.onChanged((record) => pushed.push(record));
    await dorvane.account.refresh();
    await dorvane.privacy.setDataset(true);
    const fetched = vi.spyOn(globalThis, 'fetch');
    await dorvane.account.refresh();
    expect(fetched).not.toHaveBeenCalled();
    expect(pushed.map((record) => record?.datasetConsent)).toEqual([false, true, true]);
  });
});

describe('consent and leaving', () => {
  it('drops what was queued as each consent is withdrawn', async () => {
    const heard = recordTelemetry();
    const dorvane = page();
    const sent = async () =>
      (await dorvane.privacy.sends()).filter(({ active }) => active).map(({ id }) => id);

    expect(await dorvane.privacy.setDataset(true)).toEqual({ ok: true, on: true });
    expect(collectingNow()).toEqual({ events: true, audio: true });
    // Without a service it stays on this computer.
    expect(await sent()).not.toContain('dataset');
    await dorvane.account.consent({ audio: false });
    await dorvane.account.consent({ policy: true });
    await dorvane.privacy.setDataset(false);
    expect(await dorvane.account.deleteRecordings()).toEqual({
      ok: true,
      message: { text: 'Deleted {n} recordings.', values: { n: 0 } },
    });
    await dorvane.account.signOut();

    expect(heard).toEqual([
      'discard audio',
      'app.launched',
      'discard dataset',
      'discard audio',
      'discard queue',
    ]);
    // Songs and books can be looked up without an account.
    expect(await sent()).toEqual(['songs', 'books']);
    expect(await dorvane.account.consent({ policy: true })).toEqual({ ok: false, message: 'Sign in first.' });
  });

  it('says of a provider on this computer only that it gets the words', () => {
    const facts: PrivacyFacts = {
      signedIn: true,
      agreed: true,
      datasetOptIn: false,
      transcription: 'auto',
      speech: 'here',
      language: 'elsewhere',
      wakeWord: true,
      connectedServices: 0,
      toolServers: false,
      telegramLinked: false,
      codingAgent: false,
      assistants: false,
      awayAnswers: false,
      songLookups: false,
      improvement: true,
      hosted: false,
    };
    const stateOf = (id: string, changed: Partial<PrivacyFacts> = {}) => {
      const row = sendCategories({ ...facts, ...changed }).find((category) => category.id === id);
      return row?.toProgramHere ? 'here' : row?.active;
    };
    expect([stateOf('voice'), stateOf('wake-word'), stateOf('agent')]).toEqual(['here', 'here', true]);
    const voiceStays = { transcription: 'local' };
    expect([stateOf('voice', voiceStays), stateOf('recordings', voiceStays)]).toEqual([false, 'here']);
    const hosted = { speech: 'elsewhere' } as const;
    expect([stateOf('wake-word', hosted), stateOf('wake-word', { ...hosted, wakeWord: false })]).toEqual([
      true,
      false,
    ]);
    expect(stateOf('voice', { speech: 'none' })).toBe(false);
    expect([stateOf('coding'), stateOf('coding', { codingAgent: true })]).toEqual([false, true]);
  });

  it('changes nothing when the server cannot be reached', async () => {
    const heard = recordTelemetry();
    await api().stop();
    const refusal = { ok: false, message: expect.stringContaining('could not reach its server') };
    expect(await page().privacy.setDataset(false)).toEqual({ ...refusal, on: false });
    expect(await page().account.deleteAccount()).toEqual(refusal);
    expect(await page().account.workspace()).toEqual(refusal);
    expect(await page().account.refresh()).toMatchObject({ name: 'Nora' });
    expect(heard).toEqual([]);
  });

  it("deletes nothing on the word of a company's filter", async () => {
    recordTelemetry();
    await peer('DORVANE_API_ORIGIN', (_request, response) => response.end('<html>Blocked</html>'));
    const refusal = { ok: false, message: expect.stringContaining('could not reach its server') };
    expect(await page().account.deleteRecordings()).toEqual(refusal);
    expect(await page().account.deleteAccount()).toEqual(refusal);
    expect(account()).toMatchObject({ name: 'Nora' });
  });

  it('deletes the account with all that the server held', async () => {
    recordTelemetry();
    const record = dataPath('local-api', 'records', 'feedback.json');
    writeStoredJson(record, {});
    const headers = authHeader();
    expect(await page().account.deleteAccount()).toMatchObject({ ok: true });
    expect([account(), existsSync(record)]).toEqual([null, false]);
    expect((await call('/api/me', { headers })).status).toBe(401);
  });

  it('has no workspace, and does not pretend to invite', async () => {
    expect(await page().account.workspace()).toEqual({ ok: true, view: { org: null } });
    expect(await page().account.workspaceChange('invite', 'a@b.example')).toEqual({
      ok: false,
      message: expect.stringContaining('needs a hosted Dorvane service'),
    });
  });
});

describe('onboarding', () => {
  it('holds forty events until the user agrees', async () => {
    const dorvane = page();
    await dorvane.account.consent({ policy: false });
    const heard = recordTelemetry();
    for (let count = 0; count < 41; count++) {
      await dorvane.onboarding.event({ type: 'onboarding.started', payload: { run: 'first' } });
    }
    expect(heard).toEqual([]);
    await dorvane.account.consent({ policy: true });
    const payload = { slide: 'nonsense', index: 0, outcome: 'shown', ms: 0, run: 'first' };
    expect(await Reflect.apply(dorvane.onboarding.event, null, [{ type: 'onboarding.slide', payload }])).toBe(
      false,
    );
    await dorvane.onboarding.event({ type: 'onboarding.started', payload: { run: 'rerun' } });
    expect(heard.filter((type) => type === 'onboarding.started')).toHaveLength(41);
  });

  it('reports a landing only while the practice field is open', async () => {
    const { host } = api();
    createMainWindow();
    const dorvane = host.openPage(host.windows.named('main-window'));
    const landed: string[] = [];
    dorvane.onboarding.onLanded(({ heard }) => landed.push(heard));
    for (const isOpen of [true, false]) {
      await dorvane.onboarding.practiceField(isOpen);
      notifyPracticeLanded({ heard: String(isOpen), cleaned: '', delivered: true });
    }
    expect(landed).toEqual(['true']);
  });

  it('sends feedback at once, or keeps it while signed out', async () => {
    recordTelemetry();
    const outbox = { queueFeedback: vi.fn(() => true), noteFeedbackSent: vi.fn(), sendNow: vi.fn() };
    onTestFinished(feedbackOutbox.fill({ ...outbox, feedbackPayload: () => ({ fields: { text: 'Hi' } }) }));
    const send = async () => (await page().feedback.send({ kind: 'idea', text: 'Hi' })).message;

    expect(await send()).toBe('Sent. Thank you.');
    await page().account.signOut();
    expect(await send()).toBe('Saved. It will send when you sign in.');
    outbox.queueFeedback.mockReturnValue(false);
    expect(await send()).toBe('That did not send. Try again in a moment.');
    expect(outbox.sendNow).toHaveBeenCalledTimes(1);
    expect(outbox.queueFeedback).toHaveBeenCalledWith(
      expect.objectContaining({ text: 'Hi', trigger: 'help' }),
    );
  });
});

it('fetches only a small raster picture from Google, and asks for each once', async () => {
  const asked: string[] = [];
  await peer('DORVANE_OUTSIDE_ORIGIN', ({ url = '' }, response) => {
    asked.push(url.replace('/lh3.googleusercontent.com/', ''));
    response.setHeader('content-type', url.includes('svg') ? 'image/svg+xml' : 'Image/PNG; x=1');
    response.end(url.includes('big') ? Buffer.alloc(262_145) : 'png');
  });
  const picture = (name: string) => avatarDataUrl(`https://lh3.googleusercontent.com/${name}`);

  for (const name of ['a=s400-c', 'a=s400-c']) expect(await picture(name)).toBe('data:image/png;base64,cG5n');
  for (const name of ['svg', 'svg', 'big']) expect(await picture(name)).toBeNull();
  expect(await avatarDataUrl('https://lh3.googleusercontent.com.other.example/a')).toBeNull();
  expect(asked).toEqual(['a=s96-c', 'svg=s96-c', 'big=s96-c']);
});
