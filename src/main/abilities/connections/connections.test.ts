// Connecting services from the page, through the real local API and an OAuth server that stands in for Google.
import { channel } from 'node:diagnostics_channel';
import { readdirSync, readFileSync, statSync } from 'node:fs';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { testTool, withTools } from '../../../../test/support/agent/tools.ts';
import { googleAccountOf } from '../../../../test/support/connections/google-stand-in.ts';
import { startRecorder } from '../../../../test/support/connections/service-recorder.ts';
import { agreeAtGoogle, installGoogle } from '../../../../test/support/connections/use-google.ts';
import { setServerVariables } from '../../../../test/support/local-api/data-folder.ts';
import { useLocalApi } from '../../../../test/support/local-api/use-local-api.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { DAY_MS } from '../../../shared/basics/time.ts';
import type { IntegrationsView } from '../../../shared/connections/view.ts';
import { said } from '../../../shared/language/said.ts';
import { translateFor } from '../../../ui/kit/language/ui-language.ts';
import { connectedBlock } from '../../agent/loop/prompt/capability/connected.ts';
import { removeAllHandlers } from '../../core/bridge/handle.ts';
import { call } from '../../core/account/api-call.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { heedNetworkDate } from '../../core/net/network-date.ts';
import { serviceCall } from './calls/service-call.ts';
import { isConnected } from './connected-set.ts';
import { registerConnections, stopConnections } from './register.ts';
import { freshIntegrationStatus, googleAccounts } from './status/status.ts';

const api = useLocalApi();

beforeEach(() => {
  const undo = registerConnections();
  return () => {
    stopConnections();
    undo();
    removeAllHandlers();
  };
});

/** The page, and the views that are pushed to it. */
function openPage() {
  const views: IntegrationsView[] = [];
  const { integrations } = api().host.openPage();
  integrations.onChanged((view) => void views.push(view));
  return { integrations, views };
}

/** The user's browser follows each address that is opened, and agrees. */
function browserThatAgrees(): Response[] {
  const pages: Response[] = [];
  api().host.shell.openExternal = async (url) => void pages.push(await fetch(url));
  return pages;
}

test('several Google accounts: each call carries the token of its own, also after a restart', async () => {
  const google = await installGoogle(api());
  const pages = browserThatAgrees();
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  const { integrations, views } = openPage();

  const started = await integrations.connect('google:gmail,calendar');
  expect(started).toMatchObject({ ok: true, message: said('Finish connecting in your browser.') });
  expect(await pages[0]?.text()).toContain('Google is connected');
  vi.advanceTimersByTime(3000);
  await vi.waitFor(() => expect(views).toHaveLength(1));
  expect(views[0]?.google).toMatchObject({ account: 'nora@home.test', canAdd: true });

  google.user = 'nora@work.test';
  await integrations.connect('google:gmail,calendar', { addAccount: true });
  vi.advanceTimersByTime(3000);
  await vi.waitFor(() => expect(views).toHaveLength(2));
  const view = views[1]!;
  expect(view.google.accounts).toMatchObject([
    { id: 'google', account: 'nora@home.test', primary: true, products: ['calendar', 'gmail'] },
    { id: 'google:2', account: 'nora@work.test', primary: false },
  ]);
  expect(view.google.products.filter(({ connected }) => connected).map(({ id }) => id)).toEqual([
    'calendar',
    'gmail',
  ]);

  await api().restart();
  const mail = await startRecorder(['googleMail']);
  const accounts = ['nora@work.test', undefined, 'google:2', 'nora@home.test', undefined];
  await Promise.all(
    accounts.map((account, id) => serviceCall('google', { api: 'gmail', path: `/${id}`, account })),
  );
  const used = mail.requests.map(({ url, authorization }) => [url.at(-1), googleAccountOf(authorization)]);
  expect(Object.fromEntries(used)).toEqual({
    0: 'nora@work.test',
    1: 'nora@home.test',
    2: 'nora@work.test',
    3: 'nora@home.test',
    4: 'nora@home.test',
  });
  expect(google.renewals).toBe(2);
  expect(await serviceCall('google', { api: 'gmail', path: '/x', account: 'other@home.test' })).toMatchObject(
    { ok: false, notConnected: false, message: 'other@home.test is not a connected Google account.' },
  );
  expect(await serviceCall('google', { api: 'drive', path: '/files' })).toMatchObject({ notConnected: true });

  const exported = await (await call('/api/me/export')).text();
  const seen = [...filesBelow(dataPath()), exported, JSON.stringify([views, started])];
  const shown = google.tokens.filter((token) => token && seen.some((text) => text.includes(token)));
  expect([google.tokens.length > 6, shown]).toEqual([true, []]);

  // Whoever signs in next is told of none of them.
  expect(googleAccounts()).toHaveLength(2);
  stopConnections();
  expect(googleAccounts()).toEqual([]);
});

function filesBelow(folder: string): string[] {
  return readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .map((name) => `${folder}/${name}`)
    .filter((path) => statSync(path).isFile())
    .map((path) => readFileSync(path, 'latin1'));
}

test('a forged, replayed or refused consent connects nothing', async () => {
  const google = await installGoogle(api());
  const callback = `${api().origin}/api/integrations/google/callback`;
  expect((await fetch(`${callback}?state=forged&code=1`)).status).toBe(400);

  const agreed = await agreeAtGoogle('scope=calendar');
  google.user = 'mallory@evil.test';
  expect((await fetch(agreed.url)).status).toBe(400);

  const consent = await call('/api/integrations/google/start?scope=gmail');
  const state = new URL((await consent.json()).url).searchParams.get('state');
  expect(await (await fetch(`${callback}?state=${state}&error=access_denied`)).text()).toContain(
    'Nothing was connected',
  );
  google.user = 'nora@work.test';
  google.unticked = ['https://www.googleapis.com/auth/gmail.readonly'];
  expect(await (await agreeAtGoogle('scope=gmail&account=add')).text()).toContain('Nothing was connected');
  await vi.waitFor(() => expect(google.revoked).toEqual(['nora@work.test']));

  const { google: shown } = await openPage().integrations.status();
  expect(shown.accounts.map(({ account }) => account)).toEqual(['nora@home.test']);
});

test('a grant that Google ended asks to be renewed, and disconnecting revokes it', async () => {
  const google = await installGoogle(api());
  await agreeAtGoogle('scope=calendar,drive');
  const { integrations } = openPage();
  const drive = await startRecorder(['googleDrive', 'googleCalendar'], ({ url }) =>
    url.startsWith('/googleDrive') ? { status: 403, body: { error: { message: 'Drive API is off.' } } } : {},
  );
  expect(await integrations.check()).toMatchObject({
    ok: false,
    message: said('Some Google products need attention — see below.'),
    accounts: [
      {
        products: {
          calendar: { state: 'connected' },
          drive: { state: 'error', message: 'Drive API is off.' },
          gmail: { state: 'not_connected' },
        },
      },
    ],
  });
  expect(drive.requests).toHaveLength(2);

  google.end('nora@home.test');
  await api().restart();
  expect(await serviceCall('google', { api: 'drive', path: '/files' })).toMatchObject({ notConnected: true });
  const { google: ended } = await integrations.status();
  expect(ended.products.find(({ id }) => id === 'drive')).toMatchObject({
    connected: false,
    reconnect: true,
    detail: "Google ended Dorvane's access. Connect it again to keep using it.",
  });

  await agreeAtGoogle('scope=calendar');
  const gone = await integrations.disconnect('google', { account: 'nora@home.test' });
  expect(gone).toMatchObject({
    ok: true,
    message: said('{label} is disconnected.', { label: 'nora@home.test' }),
  });
  expect(gone.view.google.accounts).toEqual([]);
  await vi.waitFor(() => expect(google.revoked).toEqual(['nora@home.test']));

  await agreeAtGoogle('scope=calendar');
  await call('/api/me', { method: 'DELETE' });
  await vi.waitFor(() => expect(google.revoked).toHaveLength(2));
});

test('an account that is left unused for half a year is revoked', async () => {
  const google = await installGoogle(api());
  await agreeAtGoogle('scope=gmail');
  google.user = 'nora@work.test';
  await agreeAtGoogle('scope=gmail&account=add');
  await startRecorder(['googleMail']);
  const { integrations } = openPage();
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());

  vi.setSystemTime(Date.now() + 100 * DAY_MS);
  await serviceCall('google', { api: 'gmail', path: '/x', account: 'nora@work.test' });
  vi.setSystemTime(Date.now() + 100 * DAY_MS);
  // By a date that nobody else has, nothing is revoked.
  onTestFinished(heedNetworkDate());
  const headers = ['Date', new Date().toUTCString()].map((text) => Buffer.from(text));
  const request = { origin: 'https://mail.test' };
  channel('undici:request:headers').publish({ request, response: { headers } });
  await integrations.status();
  await vi.waitFor(async () => {
    const { accounts } = (await integrations.status()).google;
    expect(accounts.map(({ account }) => account)).toEqual(['nora@work.test']);
  });
  expect(google.revoked).toEqual(['nora@home.test']);
});

test('what is not set up says what to set, and a token connects it until it is taken away', async () => {
  withTools(testTool('slack.messages', { integration: true, summary: 'Slack.' }));
  const { integrations } = openPage();
  const before = await integrations.status();
  expect(before.google).toMatchObject({ available: false });
  expect(before.google.products[0]?.toSet).toEqual([
    'DORVANE_GOOGLE_CLIENT_ID',
    'DORVANE_GOOGLE_CLIENT_SECRET',
  ]);
  expect(before.services).toMatchObject([
    { id: 'slack', available: false, toSet: ['DORVANE_SLACK_KEY'] },
    { id: 'notion', toSet: ['DORVANE_NOTION_KEY'] },
    { id: 'obsidian', available: true },
    { id: 'telegram', available: false },
  ]);
  const { message } = await integrations.connect('slack');
  expect(translateFor('ar', message ?? '')).toBe('يجب إعداد Slack أولًا، في صفحة التكاملات.');
  expect(connectedBlock()).toBe('');

  expect(await integrations.setUp({ PATH: '/tmp' }).catch(errorMessage)).toMatch('not a setting');
  expect(await integrations.setUp({ DORVANE_SLACK_KEY: ' ' })).toMatchObject({ ok: false });
  const { ok, view } = await integrations.setUp({ DORVANE_SLACK_KEY: 'xoxp-1' });
  expect([ok, view.services[0]]).toMatchObject([true, { available: true, connected: true }]);
  await freshIntegrationStatus();
  expect(connectedBlock()).toContain('- Slack is connected: slack.messages');

  expect(await integrations.disconnect('slack')).toMatchObject({
    ok: true,
    view: { services: [{ id: 'slack', connected: false, toSet: ['DORVANE_SLACK_KEY'] }, {}, {}, {}] },
  });
  expect(isConnected('slack')).toBe(false);
});

test('a token that the service refuses is no connection, until there is a new one', async () => {
  const { integrations } = openPage();
  let answer: object = { status: 401, body: { message: 'unauthorized' } };
  await startRecorder(['slackApi', 'notionApi'], () => answer);
  const set = (value: string) =>
    setServerVariables(api().host.app.paths.userData, {
      DORVANE_SLACK_KEY: value,
      DORVANE_NOTION_KEY: value,
    });
  const connected = async () => (await integrations.status()).services.map((service) => service.connected);
  const ask = async () => {
    const answers = [
      serviceCall('slack', { path: '/users.list' }),
      serviceCall('notion', { path: '/search' }),
    ];
    return (await Promise.all(answers)).map(({ notConnected }) => notConnected);
  };

  set('revoked');
  expect((await connected()).slice(0, 2)).toEqual([true, true]);
  expect(await ask()).toEqual([true, true]);
  expect((await connected()).slice(0, 2)).toEqual([false, false]);
  expect((await integrations.connect('slack')).message).toEqual(
    said('{label} refused its credentials. Enter new ones on the Integrations page.', { label: 'Slack' }),
  );
  set('new');
  answer = { body: { ok: false, error: 'token_revoked' } };
  expect((await connected()).slice(0, 2)).toEqual([true, true]);
  expect((await serviceCall('slack', { path: '/users.list' })).notConnected).toBe(true);

  answer = { headers: { 'content-type': 'text/html' }, body: '<p>Sign in to the network</p>' };
  expect(await serviceCall('notion', { path: '/search' })).toMatchObject({ ok: false, notConnected: false });
  answer = { ...answer, status: 204, body: '' };
  expect(await serviceCall('notion', { path: '/old', method: 'DELETE' })).toMatchObject({ ok: true });
});

test.for([
  ['jira', 'There is nothing to connect for that. The agent uses it in your own browser or app.'],
  ['google:maps', 'Tick at least one Google product.'],
  ['github', 'GitHub is not set up for this copy of Dorvane yet.'],
])('connecting "%s" is refused', async ([id, message]) => {
  expect(await openPage().integrations.connect(id!)).toMatchObject({ ok: false, message: said(message!) });
});

test('the window comes back past the browser, for a moment', async () => {
  const window = api().host.windows.create({ name: 'main-window', kind: 'framed' });
  const { integrationsHub } = api().host.openPage(window);
  expect(await integrationsHub.comeBack()).toBe(true);
  expect([window.isVisible(), window.isFocused(), window.onTop]).toEqual([true, false, true]);
  await vi.waitFor(() => expect(window.onTop).toBe(false));

  expect(await integrationsHub.open('http://a.test')).toMatchObject({ ok: false });
  expect(await integrationsHub.openInBrowser('netscape', 'http://a.test')).toEqual({ ok: true });
  expect(await integrationsHub.openInBrowser('netscape', 'chrome://extensions')).toEqual({
    ok: false,
    error: 'That browser could not be started.',
  });
  expect(api().host.shell.openedUrls).toEqual(['http://a.test']);
});
