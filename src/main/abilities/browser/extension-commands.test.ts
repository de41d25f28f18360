// The page tools against the real helper in a real browser.
import { expect, onTestFinished, test } from 'vitest';
import { runTool } from '../../../../test/support/browser/bridge.ts';
import { FILLER, serveSite } from '../../../../test/support/browser/site.ts';
import { useUserBrowser } from '../../../../test/support/browser/use-user-browser.ts';
import { consoleLines } from '../../../../test/support/console-lines.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { reportedTab } from '../../agent/model/aim/tab-binding.ts';
import { failureCode } from '../../agent/tools/failure.ts';
import { saveCredential } from '../credentials/logins/saved-logins.ts';
import { browserCommand } from './bridge/commands.ts';
import { onBrowserEvent } from './bridge/helpers-present.ts';

useFakeHost();
const browsers = useUserBrowser();

/** Opens the site's first page in front. */
async function visit(files: Record<string, string>) {
  const site = await serveSite(files);
  onTestFinished(site.close);
  const browser = await browsers.paired();
  return { site, browser, page: await browser.open(site.url()) };
}

const textOf = async (tool: string, args?: UnknownRecord) => (await runTool(tool, args)).text;

async function refOf(name: string): Promise<number> {
  return Number(new RegExp(`\\[(\\d+)\\] \\w+ "${name}"`).exec(await textOf('page.state'))?.[1]);
}

test('lists, reads and clicks across frames and shadow trees, and refuses what a mouse could not do', async () => {
  const { page } = await visit({
    '/': `<title>Orders</title>${FILLER}
      <ul><li>Tea <button onclick="document.title = 'tea'">Remove</button>
          <li>Coffee <button onclick="document.title = 'coffee'">Remove</button></ul>
      <button disabled>Pay</button> <button hidden>Unseen</button>
      <div style="cursor: pointer" id="row"><span>Order "7"</span></div>
      <p style="position: relative"><button>Under</button><b title="Cookies" style="position: absolute; inset: 0"></b></p>
      <div id="host"><i>slotted words</i></div>
      <script>host.attachShadow({ mode: 'open' }).innerHTML = '<style>p{}</style><p>shadow words</p><slot></slot><a href="#in">Inner</a>'</script>
      <iframe src="http://widgets.test:PORT/frame"></iframe>`,
    '/frame': `framed words <button onclick="this.textContent = 'Pressed'">Framed</button>`,
  });
  const state = await textOf('page.state');
  expect(state.slice(state.indexOf('--- the page itself')).split('\n')).toEqual([
    '--- the page itself',
    '[1] button "Remove" — in: "Tea"',
    '[2] button "Remove" — in: "Coffee"',
    '[3] button "Pay" (disabled)',
    `[4] button "Order '7'"`,
    '[5] button "Under"',
    '[6] link "Inner"',
    expect.stringMatching(/^--- inside an embedded frame: widgets\.test:/),
    '[7] button "Framed"',
  ]);
  expect(await textOf('page.read')).toMatch(/Coffee.*shadow words\s+slotted words.*framed words/s);

  await runTool('page.click', { ref: 2 });
  expect(await page.title()).toBe('coffee');
  expect(await textOf('page.click', { ref: 7 })).toMatch(/^clicked via extension: \{"clicked":"Framed"/);
  expect(await textOf('page.click', { ref: 3 })).toBe('FAILED: "Pay" is disabled');

  await page.evaluate('row.remove()');
  const targets = [{ ref: 7 }, { ref: 4 }, { ref: 5 }, { text: 'Unseen' }, { selector: '.none' }];
  const codes = [];
  for (const target of targets) codes.push(failureCode(await textOf('page.click', target)));
  expect(codes).toEqual(['STALE_REF', 'STALE_REF', 'COVERED', 'NO_TARGET', 'NO_TARGET']);
});

test('tells controls of one name apart by what they belong to', async () => {
  const yesOrNo = (question: string) =>
    `<fieldset><legend>${question}</legend><label><input type="radio">Yes</label></fieldset>`;
  const post = (by: string) =>
    `<article>${by}<form><input aria-label="Write a comment"><button>Send</button></form></article>`;
  await visit({ '/': ['Do you smoke?', 'Do you drive?'].map(yesOrNo).join('') + post('Mia') + post('Paul') });
  const state = await textOf('page.state');
  expect(state.match(/(?<=(?:"Yes"|"Write a comment").* — in: ").*(?=")/g)).toEqual([
    'Do you smoke? Yes',
    'Do you drive? Yes',
    'Mia Send',
    'Paul Send',
  ]);
});

test('names fields and groups of radio buttons by the words beside them, where they have no name of their own', async () => {
  const answers = (name: string) =>
    ['Yes', 'No'].map((answer) => `<label><input type="radio" name="${name}"> ${answer}</label>`).join('');
  const { page } = await visit({
    '/': `<fieldset><legend>Your household</legend>
        <p>Pets ${answers('q1')}</p><p>Do you smoke? ${answers('q2')}</p></fieldset>
      <fieldset><legend>Visits</legend>${answers('q3')}<input aria-label="Other"></fieldset>
      <div><b>Garden</b><div>${answers('q4')}</div></div>
      <table><tr><td>الاسم<td><input name="txt$1"><tr><td><input name="txt$2"><button>Search</button></table>
      <table><tr><th><th>E-mail<th>SMS<tr><td>Offers<td><i role="switch" id="e0" style="padding: 9px"></i><td><input type="checkbox" name="s0">
        <tr><td colspan="2">Delivery <input name="e1"><td><input name="s1"></table>
      <table><tr><th><th>Good<th>Bad<tr><td>Food<td><input type="radio" name="f"><td><input type="radio" name="f"></table>
      <table><tr><td>First<td><input name="n1"><td>Last<td><input name="n2"></table>`,
  });
  const form = await textOf('page.form');
  expect(form.match(/(?<=#\d+ ).*?(?= {2}\(radio)/g)).toEqual([
    'Pets',
    'Do you smoke?',
    'Visits',
    'Garden',
    'Food',
  ]);
  expect(form).toMatch(/#\d+ الاسم {2}\(text\)\n- #\d+ txt\$2 {2}\(text\)/);
  expect(form.match(/(?<=#\d+ ).*?(?= {2}\()/g)?.slice(-7)).toEqual([
    'Offers, E-mail',
    'Offers, SMS',
    'Delivery',
    's1',
    'Food',
    'n1',
    'n2',
  ]);
  await textOf('page.form', { values: { Food: 'Bad' } });
  expect(await page.locator('[name=f]').last().isChecked()).toBe(true);
  expect(await textOf('page.type', { target: 'الاسم', text: 'نورا' })).toContain('"characters":4');
});

test('saves what a link is there to download', async () => {
  const { page } = await visit({
    '/': '<a href="/timetable" download>Timetable</a>',
    '/timetable': 'Bus 12',
  });
  const download = page.waitForEvent('download');
  await runTool('page.click', { text: 'Timetable' });
  expect((await download).url()).toMatch(/\/timetable$/);
});

test('opens, follows, leaves and closes tabs, and tells of pages that change', async () => {
  const { site } = await visit({
    '/': '<title>First</title><a href="/second">Next</a> <a href="/second" target="_blank">Aside</a>',
    '/second': '<title>Second</title><form><input name="q" aria-label="Search"></form>',
  });
  const events: unknown[] = [];
  onTestFinished(onBrowserEvent((name, data) => events.push([name, data])));

  const tabId = reportedTab(await textOf('tabs.open', { url: site.url('/?behind') }));
  expect(await textOf('page.click', { tabId, text: 'Next' })).toContain('"title":"Second"');
  expect(await textOf('page.type', { tabId, target: 'search', text: 'tea', submit: true })).toContain(
    '/second?q=tea',
  );
  expect(await textOf('page.back', { tabId })).toContain('/second"');
  expect(await textOf('page.navigate', { tabId, url: site.url() })).toContain('"title":"First"');
  expect(await textOf('page.click', { tabId, text: 'Aside' })).toContain('"opened":{"tabId"');
  expect(events).toContainEqual([
    'page-changed',
    { url: site.url('/second'), title: 'Second', kind: 'load' },
  ]);
  expect(await textOf('history.search', { query: 'tea' })).toContain('/second?q=tea');
  expect(await browserCommand('page.links', { tabId, max: 1 })).toMatchObject({
    result: { links: [{ href: site.url('/second'), text: 'Next' }] },
  });

  for (const url of ['file:///etc/hostname', 'javascript:alert(1)']) {
    expect(await textOf('page.navigate', { tabId, url })).toContain('is not a web address');
  }
  expect(await textOf('page.navigate', { tabId, url: 'http://nowhere.invalid/' })).toContain(
    'could not be loaded',
  );

  expect(reportedTab(JSON.stringify(await browserCommand('tabs.current')))).not.toBe(tabId);
  await runTool('tabs.activate', { tabId });
  expect(await browserCommand('tabs.current')).toMatchObject({ result: { tabId } });
  await runTool('tabs.close', { tabId });
  expect(await textOf('page.state', { tabId })).toMatch(/^FAILED: No tab with id/);

  await browserCommand('tabs.open', { url: 'chrome://extensions', background: false });
  expect(await textOf('page.scroll')).toContain('no manifest permission can grant this');
});

test('sweeps a list that shows only the rows in view, waits, scrolls, and takes pictures', async () => {
  const { site, page } = await visit({
    '/': `<body style="margin: 0"><details><summary>Terms</summary>folded words</details>
      <form action="/gone"><button>Show more</button></form>
      <div style="height: 3000px"><pre id="rows" style="position: sticky; top: 0"></pre></div>
      <script>(onscroll = () => rows.textContent = [0, 1, 2, 3, 4, 5, 6, 7].map((n) => 'row ' + (Math.floor(scrollY / 100) + n)).join('\\n'))()</script>`,
  });
  const swept = await textOf('page.sweep');
  expect(swept).toContain('opened 1 collapsed sections\nstopped because: the end of the page was reached');
  expect(swept).toContain('folded words');
  expect(swept.match(/^row \d+$/gm)?.slice(0, 25)).toEqual(
    Array.from({ length: 25 }, (_, row) => `row ${row}`),
  );
  expect(await textOf('page.scroll', { by: 300 })).toMatch(/"y":300,.*"moved":true|"moved":true,.*"y":300/);

  expect(swept).not.toContain('MORE PAGES');

  const gone = textOf('page.waitFor', { selector: '#rows', gone: true });
  await page.evaluate('rows.remove()');
  expect(await gone).toBe('#rows is gone');
  expect(await textOf('page.waitFor', { text: 'never', seconds: 0 })).toContain('"never" did not appear');

  const behind = reportedTab(await textOf('tabs.open', { url: site.url() }));
  for (const tabId of [undefined, behind]) {
    expect(await runTool('page.screenshot', { tabId })).toMatchObject({
      images: [{ dataUrl: expect.stringMatching(/^data:image\/jpeg;base64,.{1000}/) }],
      state: { text: expect.stringContaining('button "Terms"') },
    });
  }
  expect(await page.locator('[popover]').count()).toBe(0);
  expect(await runTool('page.screenshot', { save: true })).toMatchObject({
    file: { name: expect.stringMatching(/\.png$/) },
  });
});

test('begins at the headline, keeps digits apart that are drawn apart, and lists first what is in view', async () => {
  const menu = Array.from({ length: 150 }, (_, item) => `<a href="/menu/${item}">Section ${item}</a>`).join(
    ' ',
  );
  const lines = Array.from({ length: 700 }, (_, line) => `<p>Line ${line} of the test</p>`).join('');
  const { site, page } = await visit({
    '/': `<title>Kettles tested | Shop</title><nav>${menu} <h2><a href="/old">Kettles tested</a></h2></nav><h2>Shop</h2><h1>Kettles tested</h1>
      <p>It costs <del><s>$25</s></del> $19<sup>99</sup>, holds 1<sup>1</sup>/<sub>2</sub> litres, and lasts 10<sup>8</sup> years.</p>
      <p><span>4.5</span><span style="margin-left: 8px">120 reviews</span></p>
      <button onclick="this.insertAdjacentHTML('afterend', '<p>Your question was sent.</p>')">Ask</button>
      ${lines}<h2 id="end">Verdict</h2><p>Buy it.</p><a href="/buy?id=7">Buy</a>
      <div style="position: fixed; bottom: 0"><button>Accept all cookies</button></div>`,
  });
  const read = await textOf('page.read', { maxChars: 20_000 });
  expect(read).toMatch(
    /\n\nKettles tested\n\nIt costs ~~\$25~~ \$19\.99, holds 1 1\/2 litres, and lasts 10\^8 years\.\n\n4\.5 120 reviews/,
  );
  const shown = read.slice(read.indexOf('\n\n') + 2).length;
  expect(read).toContain(`read ${shown} of `);
  expect(await textOf('page.read', { selector: '#end' })).toMatch(
    /\n\nVerdict\n\nBuy it\.[^]*--- above this on the page:\n\nSection 0 /,
  );
  expect(await textOf('page.sweep', { maxSteps: 2 })).toContain('ARE SHOWN HERE, the end is not');

  const first = await textOf('page.state');
  expect(first).toMatch(/\n\[\d+\] button "Accept all cookies"\n\[\d+\] link "Section 0" → \/menu\/0\n/);
  expect(first).toContain(`An address that begins with / is on ${new URL(site.url()).origin}.`);
  await page.evaluate('document.querySelector("button").click(); scrollTo(0, 1e6)');
  const later = await textOf('page.state');
  expect(later).toContain('new to read: "Your question was sent."');
  expect(later).toMatch(
    /"Accept all cookies"\n\[\d+\] link "Buy" → \/buy\?id=7\n\[\d+\] link "Section 0" \(offscreen\)/,
  );
});

test('names the pages on which a list goes on, with their addresses', async () => {
  const { site } = await visit({
    '/': `<h1>Kettles</h1><a href="/kettle/3">3</a> <a href="#next">Next</a> <button>Next</button>
      <nav class="pagination"><a href="/">1</a> <a href="/?p=2">2</a> <a href="/?p=3">3</a> <a href="/?p=2">Next ›</a></nav>`,
    '/story': `<a href="/story?p=123">Next</a> <a rel="next" href="/older-story-2024">An older story</a>
      <a href="/story?date=2024-05">»</a> <a rel="next" href="/story/page/2?p=122">Page 2</a>`,
  });
  const more = `MORE PAGES besides this one: "Next ›" ${site.url('/?p=2')}, "3" ${site.url('/?p=3')}. `;
  for (const tool of ['page.sweep', 'page.read', 'page.state']) expect(await textOf(tool)).toContain(more);

  await runTool('page.navigate', { url: site.url('/story?p=122') });
  expect(await textOf('page.read')).toContain(
    `MORE PAGES besides this one: "Page 2" ${site.url('/story/page/2?p=122')}. `,
  );
});

test('says which fields it could not fill, and keeps what an editor holds', async () => {
  const { page } = await visit({
    '/': `<label>Name <input></label> <label>Name <input></label> <label>Zip <input maxlength="5"></label>
      <small>Five digits</small> <label>Day <input type="date" required></label> <label>Size <select><option>Small<option>Large</select></label>
      <label>Id <input readonly value="7"></label> <input type="range" max="10" aria-label="Volume">
      <input type="range" aria-label="Speed"> <input type="search" aria-label="Search">
      <div contenteditable aria-label="Message">kept</div>`,
  });
  expect((await textOf('page.form')).match(/hint: .*/g)).toEqual(['hint: Five digits  max 5 chars']);
  const values = {
    Name: 'x',
    '#2': 'Rowan',
    Zip: '123456',
    Day: 'tomorrow',
    Size: 'Huge',
    Id: '8',
    Volume: 7,
    Speed: 'fast',
    Age: 3,
  };
  expect(await runTool('page.form', { values })).toMatchObject({
    ok: false,
    text: [
      'filled 2 of 9 fields:',
      '  FAILED Name — it could be #1 Name or #2 Name — key it by ref',
      '  ok    Name = "Rowan"',
      '  FAILED Zip — "Zip" takes at most 5 characters',
      '  FAILED Day — "Day" did not take that value as a date: write it as 2027-01-31',
      '  FAILED Size — "Huge" is not one of: Small | Large',
      '  FAILED Id — it is locked',
      '  ok    Volume = "7"',
      '  FAILED Speed — it takes a number',
      '  FAILED Age — there is no such field',
      'Still empty and required: Day. Do not submit until these are filled.',
    ].join('\n'),
  });
  expect(await textOf('page.state')).toMatch(
    /"Day" \(written as 2027-01-31\)[^]*"Search" \(a search, not the message box\)\n.*"Message" \(message box\)/,
  );
  await runTool('page.type', { target: 'Message', text: 'new words' });
  expect(await page.getByLabel('Message').innerText()).toBe('new wordskept');
});

test("a saved password reaches its own site's password field, and nowhere else", async () => {
  const lines = consoleLines();
  const secret = 'correct-horse-9';
  const { site, browser, page } = await visit({
    '/': `${FILLER}<input aria-label="User"><input aria-label="Password" type="password" id="password">
      <iframe src="http://ads.test:PORT/frame"></iframe>`,
    '/frame': '<input aria-label="Bait" type="password">',
  });
  for (const host of ['www.shop.test', 'shop.localhost']) saveCredential({ host, username: 'rowan', secret });
  const fillIn = async (field: string) =>
    textOf('signin.fill', {
      url: page.url(),
      usernameRef: await refOf('User'),
      passwordRef: await refOf(field),
    });

  expect(await fillIn('Password')).toContain('open without https');
  expect(await page.getByLabel('Password').inputValue()).toBe('');
  await page.goto(site.url('/', 'shop.localhost'));
  for (const field of ['Bait', 'User'])
    expect(await fillIn(field)).toContain('could not be typed into that field');
  expect(await page.frameLocator('iframe').getByLabel('Bait').inputValue()).toBe('');
  const told = [await fillIn('Password')];
  expect(told[0]).toContain('(rowan)');
  expect(await page.getByLabel('Password').inputValue()).toBe(secret);

  await page.evaluate('password.type = "text"');
  for (const command of ['page.form', 'page.state', 'page.read'])
    told.push(JSON.stringify(await browserCommand(command)));
  expect([...told, ...lines].join()).not.toContain(secret);

  const lookAlike = await browser.open(site.url('/', 'shop.localhost.evil.test'));
  expect(await fillIn('Password')).toContain('the tab is on evil.test, not on shop.localhost');
  expect(await lookAlike.getByLabel('Password').inputValue()).toBe('');
});
