// The built program with the built helper, in a browser on the same desktop.
import { readArchive } from '../../../src/main/core/archive/read-zip.ts';
import {
  answerSideCalls,
  done,
  SCRIPTED_RUN_SETTINGS,
  step,
  toldToModel,
} from '../../support/agent/replies.ts';
import { StandInWeb } from '../../support/browser/stand-in-web.ts';
import { serveSite } from '../../support/browser/site.ts';
import { UserBrowser } from '../../support/browser/user-browser.ts';
import { bridgeOf } from '../../support/e2e/browser-bridge.ts';
import { until } from '../../support/e2e/processes.ts';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import { expect, test } from '../../support/e2e/test.ts';

const ownBrowser = test.extend<{ userBrowser: UserBrowser; web: StandInWeb }>({
  async web({ desktop: _ }, use) {
    const web = await StandInWeb.start();
    await use(web);
    web.close();
  },
  async userBrowser({ desktop, web }, use) {
    const browser = await UserBrowser.onDesktop(desktop, [
      '--window-position=60,30',
      ...web.browserArgs('www.google.com', 'mine.test'),
    ]);
    await use(browser);
    await browser.close();
  },
});

ownBrowser(
  'the Integrations page leads to a tested helper and back, and Settings to a download',
  async ({ userBrowser, launch }) => {
    const app = await launch({ signedIn: true, settings: SETTLED_IN });
    const page = await app.page('main-window');
    await showRoute(page, 'integrations');
    await expect(page.getByText('Nothing is connected.')).toBeVisible();
    await page.getByRole('button', { name: 'Chromium helper: Manage' }).click();
    const tasksWait = page.getByText('Most spoken tasks wait');
    await expect(tasksWait).toBeVisible();

    await page.getByRole('button', { name: 'Connect', exact: true }).click();
    await expect(page.getByText('Now click the Dorvane icon in Chromium')).toBeVisible();
    const popup = await userBrowser.popup((await bridgeOf(app)).port);
    await popup.getByRole('button', { name: 'Connect to Dorvane' }).click();
    await expect(page.getByText('Connected. Dorvane can use your Chromium now.')).toBeVisible();
    // The dialog's title, and what stands in it.
    await expect(page.getByRole('heading', { name: 'Chromium helper' })).toHaveCount(2);
    await page.getByRole('button', { name: 'Test it' }).click();
    await expect(page.getByText(/\d tabs? open — you are on/)).toBeVisible();
    await expect(page.getByText('Chromium is connected.')).toBeVisible();

    await page.getByRole('button', { name: 'Disconnect' }).click();
    await expect(page.getByText('1. Open the extensions page')).toBeVisible();
    await expect(tasksWait).toBeHidden();
    await expect(popup.getByText('Not connected.')).toBeVisible();

    await showRoute(page, 'settings/agent');
    await page.getByText('More settings').last().click();
    const download = await userBrowser.open(
      (await page.getByRole('link', { name: 'Download the helper' }).getAttribute('href'))!,
    );
    const archive = await fetch(
      new URL((await download.getByRole('link').getAttribute('href'))!, download.url()),
    );
    expect(readArchive(Buffer.from(await archive.arrayBuffer())).map(({ name }) => name)).toContain(
      'manifest.json',
    );

    await page.getByRole('button', { name: 'Use a pairing code instead' }).click();
    await expect(page.getByLabel('Pairing code')).toHaveValue((await bridgeOf(app)).code);
  },
);

ownBrowser(
  'a run searches the web in a tab behind the user’s own, and closes it',
  async ({ userBrowser, launch, provider, web }) => {
    web.pages = ({ hostname }) =>
      hostname === 'mine.test'
        ? '<title>Mine</title>'
        : `<p>AI Mode</p><p>${'Press Export in the menu of the board. '.repeat(8)}</p>
        <a href="https://www.google.com/url?q=https%3A%2F%2Facme.test%2Fhelp">How to export</a>
        AI responses may include mistakes`;
    const env = { DORVANE_ADDRESS_GOOGLE_SEARCH: 'https://www.google.com/search' };
    const app = await launch({ signedIn: true, settings: { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS }, env });
    const { port, code } = await bridgeOf(app);
    await userBrowser.pairByCode(port, code);
    await userBrowser.open('https://mine.test/');
    const tabs = userBrowser.context.pages().length;

    answerSideCalls(provider);
    provider.chat.next(step('web.search', { query: 'how to export a board' }), done());
    await (await app.page()).evaluate(`dorvane.agent.start('find out how to export a board')`);
    await expect.poll(() => toldToModel(provider)).toContain('Press Export in the menu of the board.');
    expect(toldToModel(provider)).toContain('https://acme.test/help');
    expect(web.visits.map(({ hostname }) => hostname)).toContain('www.google.com');
    await expect.poll(() => userBrowser.context.pages()).toHaveLength(tabs);
    expect(app.log()).not.toContain('export a board');
  },
);

ownBrowser(
  'in foreground work the real pointer hits a small button in a frame, and a cell of a board',
  async ({ userBrowser, launch, provider, desktop }) => {
    const site = await serveSite({
      '/': `<body style="margin: 40px"><canvas width="160" height="160" style="background: #ccc"
        onclick="document.title = [event.isTrusted, Math.floor(event.offsetX / 20), Math.floor(event.offsetY / 20)]"></canvas>
      <div style="height: 1200px"></div><iframe src="http://widgets.test:PORT/frame"></iframe>`,
      '/frame': `<button style="margin: 50px; height: 20px" onclick="this.textContent = 'trusted ' + event.isTrusted">Go</button>`,
    });
    const settings = {
      ...SETTLED_IN,
      ...SCRIPTED_RUN_SETTINGS,
      agentBackground: false,
      agentScreenPermission: 'always',
    } as const;
    const app = await launch({ signedIn: true, settings });
    const main = await app.page('main-window');
    const { port, code } = await bridgeOf(app);
    await userBrowser.pairByCode(port, code);
    const page = await userBrowser.open(site.url());

    answerSideCalls(provider);
    provider.chat.next(
      step('page.waitFor', { text: 'Your turn', seconds: 40 }),
      step('page.click', { text: 'Go' }),
      step('page.grid', { selector: 'canvas', column: 2, row: 1, bottomUp: true }),
    );
    provider.chat.always(done());
    await main.evaluate(`dorvane.agent.start('make my move in the game on this page', 'all')`);
    // On a busy machine this host shows a new window for a moment, and the overlay's would take a click.
    await until('the overlay', () => desktop.isShown('overlay'));
    await page.evaluate(`document.body.append('Your turn')`);
    await expect(page).toHaveTitle('true,2,6');
    await expect(page.frameLocator('iframe').getByRole('button')).toHaveText('trusted true');
    site.close();
  },
);
