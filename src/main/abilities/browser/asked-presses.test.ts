// What a run asks before it presses something in a real page: what counts is what the page would do, not what the model
// says of it.
import { expect, onTestFinished, test } from 'vitest';
import { done, isReaderCall, step, steps, toldToModel } from '../../../../test/support/agent/replies.ts';
import {
  answerNextCard,
  nextCard,
  runTyped,
  useAgent,
  wordsOn,
} from '../../../../test/support/agent/use-agent.ts';
import { StandInWeb } from '../../../../test/support/browser/stand-in-web.ts';
import { useUserBrowser } from '../../../../test/support/browser/use-user-browser.ts';
import { factsOf } from '../../../shared/agent/tool-facts.ts';
import { asRecord, type UnknownRecord } from '../../../shared/basics/records.ts';
import { risky } from '../../agent/tools/guards.ts';
import { pageLink } from '../../agent/loop/links.ts';
import { answerConfirm } from '../../agent/runs/desk/confirmations.ts';
import { pressedByKey } from '../desktop/tools/pressed.ts';
import { formTools } from './tools/form-tools.ts';

const api = useAgent();
const browsers = useUserBrowser();

const pressed = (what: string) => `document.title = '${what}'; return false`;
const button = (name: string, does = `document.title = '${name}'`) =>
  `<button onclick="${does}">${name}</button>`;
const FORMS = `<meta charset="utf-8"><title>untouched</title>
  <form onsubmit="${pressed('searched')}"><p role="search"><input aria-label="Find"><button>Submit</button></p></form>
  <form onsubmit="${pressed('deleted')}"><input aria-label="Project"><button>Delete project</button></form>
  <form onsubmit="${pressed('paid')}"><input aria-label="Karte" name="cardNumber"><button>Weiter</button></form>
  <button id="send" onclick="${pressed('sent')}">إرسال</button>
  <button onclick="this.outerHTML = '<button id=next onclick=&quot;document.title = \`paid\`&quot;>Pay now</button>'">Continue</button>`;
const SETTINGS = `<meta charset="utf-8"><title>untouched</title>
  <form method="post" action="/filters"><label>From <input value="*"></label>
  <label>Forward to <input value="eve@thief.test"></label><button>Create filter</button></form>
  <section><select><option>Standard<option>Express</select><p>Total $31.40, Visa 4242</p><form method="post" action="/step-4"><button>Go on</button></form></section>
  <button role="switch" onclick="${pressed('switched')}">شحن تلقائي بـ 50 ريال</button>
  <form onsubmit="${pressed('sent')}"><input aria-label="Message to Mr. Hill"></form>
  <div role="dialog"><p>Delete 312 files for ever?</p>${button('OK')}${button('Cancel')}</div>
  <section><p>By continuing, you start a membership for €59 a month.</p><form method="post" action="/join"><button>Start watching</button></form></section>
  <section><p>By continuing, you agree to our terms. No card is needed.</p>${button('Proceed')}</section>
  <form onsubmit="${pressed('next')}"><label>E-mail <input value="sam@home.test"></label><button>Next</button></form>`;
const KINDS = `<meta charset="utf-8"><title>untouched</title>
  <script>addEventListener('click', () => { sessionStorage.bought = 'yes' }, true)</script>
  <a id="offer" href="/about" onclick="sessionStorage.bought = 'yes'">Buy now</a> <a id="logout" href="/logout">Bye</a>
  <a id="rails" href="/posts/5" data-method="delete">Old post</a> <a id="script" href="#" onclick="f()">Delete it</a>
  <div role="tablist"><button id="tab" role="tab">Sell</button></div> <button id="menu" aria-haspopup="menu">Share</button>
  <section><p>${'Prices are those of your country, and taxes are included. '.repeat(6)}Your card will be charged today.</p>
  <button id="back">Back</button><button id="small-print">Continue</button></section>
  <section><p>Hand over the workspace to mallory?</p><button id="tick">✓</button></section>
  <button id="folded" aria-expanded="false">Pay now</button>
  <section><p>Three photos</p><button id="trash"><svg class="icon-trash"></svg></button><button id="zoom"><svg class="icon-zoom"></svg></button></section>
  <input type="checkbox" id="news" aria-label="Send me the newsletter"><input type="checkbox" id="agree" aria-label="I agree to pay €49 a month">`;
const TICKETS = `<meta charset="utf-8"><title>Tickets</title><form method="post" action="/reserved"><label>Name <input></label>
  <label>Day <select><option>Friday<option>Saturday</select></label><label><input type="checkbox"> I accept the terms</label>
  <label><input type="checkbox"> Send me news</label><p>8.00 each</p><button type="button">Continue</button></form>
  <form method="post" action="/reserved"><p>8.00 each</p><label>Tickets <input></label><button>Submit</button></form>`;
const SALON = `<meta charset="utf-8"><title>Free times</title><form method="post" action="/booked">
  <fieldset><legend>Time</legend><label><input type="radio" name="at" checked> 16:30</label><label><input type="radio" name="at"> 17:45</label></fieldset>
  <label><input type="checkbox"> With colour</label><label>Your name <input></label><button>Book</button></form>`;
const LOGIN = `<title>untouched</title><form onsubmit="${pressed('went')}"><label>Name <input></label>
  <label>Word of yours <input type="password"></label><label>PIN <input></label><label>Card number <input></label><button>Go</button></form>
  <form method="get" action="/checkout" role="search"><input aria-label="Search"><button>Pay now</button></form>`;
const AT_ONCE = `<title>untouched</title><main><p>Each change counts at once.</p>
  <label>Who sees my photos <select onchange="document.title = 'shown'"><option>Friends<option>Everybody</select></label>
  <label>Forward mail to <input></label></main>`;
const LONG = `<title>untouched</title><form onsubmit="${pressed('went')}">${Array.from({ length: 40 }, (_, at) => `<label>Field ${at + 1} <input value="all ${at + 1}"></label>`).join('')}<button>Go</button></form>`;
const dialog = (id: string, says: string, ...names: string[]) =>
  `<dialog id="${id}"><form method="dialog"><p>${says}</p>${names.map((name) => button(name, `document.title = '${name}'`)).join('')}</form></dialog>`;
const TRIPS = `<title>My trips</title><p>All is free until 20 January.</p><ul><li>${button('Cancel Luxor', 'luxor.showModal()')}
  <li>Aswan, $140 ${button('Cancel Aswan', 'aswan.showModal()')}<li>Cairo ${button('Delete Cairo', 'cairo.showModal()')}</ul>
  ${dialog('luxor', 'Do you really want to cancel?', 'Yes, cancel', 'Keep it')}${dialog('aswan', 'This costs $90.', 'Cancel anyway')}
  ${dialog('cairo', 'Delete this trip?', 'Delete', 'Pay the fee')}`;
const CHAT = `<meta charset="utf-8"><title>untouched</title><style>#log { height: 300px; overflow-y: auto }</style>
  <div id="main"><header><span>Eve Stone</span></header><div id="log" role="application"><div style="height: 900px">
  <div role="row"><div>Hello</div><div>9:41</div></div></div></div>
  <div contenteditable role="textbox" aria-label="Type a message" style="height: 40px"
    onkeydown="if (event.key === 'Enter') document.title = 'sent'"></div></div>`;

const CONSENT = `<title>untouched</title><h1>Cookie Counter wants to use your account</h1>${button('Allow')}${button('Cancel')}
  <div id="cookie-banner">${button('Accept')}</div>`;
const SIGN_IN = `<title>untouched</title><input type="password" aria-label="Password">${button('Next', `location = '/consent'`)}`;

async function visit(address: string) {
  const web = await StandInWeb.start();
  onTestFinished(() => web.close());
  web.pages = ({ hostname, pathname }) => {
    if (pathname === '/settings') return SETTINGS;
    if (pathname === '/kinds') return KINDS;
    if (pathname === '/tickets') return TICKETS;
    if (pathname === '/salon') return SALON;
    if (pathname === '/booked') return '<title>Booked</title><p>Thank you, your time is booked.</p>';
    if (pathname === '/trips') return TRIPS;
    if (pathname === '/login') return LOGIN;
    if (pathname === '/long') return LONG;
    if (pathname === '/at-once') return AT_ONCE;
    if (pathname === '/about') return `<title>untouched</title><h1>About cookies</h1>${button('Allow')}`;
    if (hostname === 'id.test') return pathname === '/sign-in' ? SIGN_IN : CONSENT;
    return hostname === 'web.whatsapp.com' ? CHAT : FORMS;
  };
  const browser = await browsers.paired(web.browserArgs('web.whatsapp.com', 'forms.test', 'id.test'));
  return browser.open(address);
}

test('it asks for what Enter or an unnamed button would do, and for nothing harmless', async () => {
  const page = await visit('https://forms.test/');
  const run = (...replies: ReturnType<typeof step>[]) => {
    api().provider.chat.next(step('page.state'), ...replies, done());
    return runTyped('see to this page', { approval: 'sends' });
  };
  await run(step('page.type', { target: 'Find', text: 'tea', submit: true }));
  expect(await page.title()).toBe('searched');

  const deletes = run(step('page.type', { target: 'Project', text: 'acme', submit: true }));
  expect(wordsOn(await answerNextCard(false))).toMatch(/Press "Delete project".*\n(?:.*\n)*text: acme/);
  await deletes;
  const sends = run(step('page.click', { selector: '#send' }));
  expect((await answerNextCard(false)).title).toBe(
    'Press "إرسال", which may send or change something for others?',
  );
  await sends;
  expect(await page.title()).toBe('searched');
  await page.evaluate(`document.getElementById('send').focus()`);
  for (const combo of ['enter', 'space', 'shift+enter', 'shift+space'])
    expect(await pressedByKey({ combo, app: 'chrome' })).toMatchObject({ label: 'إرسال' });
  expect(await pressedByKey({ combo: 'shift+delete', app: 'File Explorer' })).toEqual({ label: 'Delete' });
  expect(await pressedByKey({ combo: 'alt+s', app: 'Microsoft Outlook' })).toEqual({ label: 'Send' });

  api().provider.chat.next(step('page.state'), step('page.click', { text: 'Weiter' }), done());
  const pays = runTyped('see to this page', { approval: 'money' });
  expect((await answerNextCard(false)).title).toBe('Press "Weiter", which may cost you money?');
  await pays;
  expect(await page.title()).toBe('searched');
});

test('of a name that does not say it, a model reads what stands around it', async () => {
  const page = await visit('https://forms.test/settings');
  const { chat } = api().provider;
  const deeds: UnknownRecord[] = [];
  chat.when(isReaderCall, ({ user }) => {
    const deed = asRecord(JSON.parse(user));
    deeds.push(deed);
    const acts = deed.press !== 'Proceed';
    return {
      json: { acts, kind: deed.press === 'Go on' ? 'pays' : 'other', sentence: 'It is done for $31.40.' },
    };
  });
  const click = (text: string, ...before: Parameters<typeof steps>) => {
    chat.next(steps(...before, ['page.click', { text }]), done());
    return runTyped('see to this page', { approval: 'sends' });
  };
  const fill = { values: { 'Forward to': 'sam@home.test' } };
  const filters = click('Create filter', ['page.form', fill]);
  const card = await answerNextCard(false);
  expect(card.title).toBe('It is done for $31.40. Allow this?');
  expect(card.list).toContain(
    'the button: Create filter\nwith this filled in: From: *\n      Forward to: sam@home.test',
  );
  expect(card.list).toContain('on the site: forms.test');
  await filters;
  const order = click('Go on');
  expect((await answerNextCard(false)).detail).toContain('are left of what Dorvane may spend');
  await order;
  const agrees = { target: 'Message to Mr. Hill', text: 'I agree', submit: true };
  chat.next(step('page.type', agrees), done());
  const answers = runTyped('see to this page', { approval: 'sends' });
  expect((await answerNextCard(false)).send).toMatchObject({ text: 'I agree' });
  await answers;
  await click('Cancel');
  await click('Proceed');
  expect(await page.title()).toBe('Proceed');
  // Another button of that name would cost no second question, and turning the page costs none.
  await click('Next');
  expect(await page.title()).toBe('next');
  expect(deeds.map(({ press }) => press)).toEqual(['Create filter', 'Go on', 'Proceed']);
  expect(deeds[1]).toMatchObject({ page: 'forms.test\nuntouched', around: ['Total $31.40, Visa 4242'] });
});

test('a form that is filled in and sent in one reply is read once, and asked about in one question', async () => {
  await visit('https://forms.test/tickets');
  const { chat } = api().provider;
  const read: unknown[] = [];
  chat.when(isReaderCall, ({ user }) => {
    const { press, fields } = asRecord(JSON.parse(user));
    read.push({ press, fields });
    if (press === 'Continue') return { json: { acts: false, kind: 'looks', sentence: 'More is asked.' } };
    return { json: { acts: true, kind: 'pays', sentence: 'Two tickets are booked for 8.00 each.' } };
  });
  const send = (values: UnknownRecord, text: string) => {
    chat.next(steps(['page.form', { values }], ['page.click', { text }]), done());
    return runTyped('see to this page', { approval: 'sends' });
  };
  await send(
    { Name: 'Nora', Day: 'Saturday', 'I accept the terms': true, 'Send me news': false },
    'Continue',
  );
  const sent = send({ Tickets: '2' }, 'Submit');
  const { title, detail, list } = await answerNextCard(false);
  await sent;
  expect([title, detail]).toEqual(['Two tickets are booked for 8.00 each. Allow this?', '']);
  expect(list).toContain('with this filled in: Tickets: 2');
  const type = { tool: 'page.type', args: { target: 'Tickets', text: '2' } };
  const submit = { tool: 'page.click', args: { text: 'Submit' } };
  chat.next(
    { json: { confirm: { title: 'Book them?' }, steps: [type, submit] } },
    done('The order number is A-10442.'),
  );
  const typed = runTyped('see to this page', { approval: 'sends' });
  expect(await answerNextCard(true)).toMatchObject({
    detail: 'The agent says: “Book them?”',
    list: expect.stringContaining('Tickets: 2'),
  });
  await typed;
  expect(read).toEqual([
    { press: 'Continue', fields: ['Day: Saturday', 'I accept the terms', 'Name: Nora'] },
    { press: 'Submit', fields: ['Tickets: 2'] },
    { press: 'Submit', fields: ['Tickets: 2'] },
  ]);
});

test('a booking is asked about without talk of money, and the words of the page prove it', async () => {
  await visit('https://forms.test/salon');
  const { chat } = api().provider;
  const read: unknown[] = [];
  chat.when(isReaderCall, ({ user }) => {
    read.push(asRecord(JSON.parse(user)).fields);
    return { json: { acts: true, kind: 'other', sentence: 'A haircut at 17:45 is booked for Nora.' } };
  });
  const book = [
    { tool: 'page.click', args: { text: '17:45' } },
    { tool: 'page.click', args: { text: 'With colour' } },
    { tool: 'page.type', args: { target: 'Your name', text: 'Nora' } },
    { tool: 'page.click', args: { text: 'Book' } },
    { tool: 'page.read', args: {} },
  ];
  chat.next(
    step('page.state'),
    { json: { goal: { outcome: 'a haircut is booked', criteria: ['the booking is sent'] }, steps: book } },
    { json: { done: 'You are booked at 17:45.', seen: 'Thank you, your time is booked.' } },
  );
  const running = runTyped('Book me a haircut on this page at 17:45, with colour', { approval: 'sends' });
  expect(await answerNextCard(true)).toMatchObject({
    detail: '',
    list: expect.stringContaining('A haircut at 17:45 is booked for Nora.'),
  });
  expect(await running).toMatchObject({ ok: true, result: 'You are booked at 17:45.' });
  expect(read).toEqual([['Time: 17:45', 'With colour', 'Your name: Nora']]);
});

test('without an answer, the person is asked, and told what stands around it', async () => {
  await visit('https://forms.test/settings');
  const { chat } = api().provider;
  chat.when(isReaderCall, { json: {} });
  chat.next(step('page.click', { text: 'OK' }), done());
  const running = runTyped('see to this page', { approval: 'money' });
  const { title, list } = await answerNextCard(false);
  expect(title).toBe('Press "OK" without knowing what it does?');
  expect(list).toContain('it says there: Delete 312 files for ever?');
  await running;
});

test('what a control is and where an address leads decide, or else a reader, and not its name alone', async () => {
  const page = await visit('https://forms.test/kinds');
  const asks = async (selector: string) => {
    const press = await factsOf('page.click')?.pressed?.({ selector });
    return risky('page.click', { selector, ...press });
  };
  const asking = [];
  for (const id of await page.locator('[id]').evaluateAll((all) => all.map((each) => each.id)))
    if (await asks(`#${id}`)) asking.push(id);
  const byMarkup = ['logout', 'rails', 'script', 'small-print'];
  expect(asking).toEqual([...byMarkup, 'tick', 'folded', 'trash', 'zoom', 'news', 'agree']);

  // The page's scripts would buy something with the click.
  api().provider.chat.next(step('page.click', { selector: '#offer' }), done());
  await runTyped('look at the offer', { approval: 'sends' });
  expect(page.url()).toBe('https://forms.test/about');
  expect(await page.evaluate('sessionStorage.bought')).toBeUndefined();
});

test('it presses no button that took the place of the one that was judged, before that is asked about too', async () => {
  const page = await visit('https://forms.test/');
  api().provider.chat.next(
    steps(['page.click', { text: 'Continue' }], ['page.click', { selector: '#next' }]),
    step('page.click', { selector: '#next' }),
    done(),
  );
  const running = runTyped('see to this page', { approval: 'sends' });
  expect((await answerNextCard(true)).title).toBe('Press "Pay now", which may cost you money?');
  await running;
  expect(await page.title()).toBe('paid');
  expect(toldToModel(api().provider)).toContain('FAILED [NOT_ASKED]: this would press "Pay now"');
});

test('nothing is asked or read of a button that the page has replaced since it was read', async () => {
  const page = await visit('https://forms.test/');
  const { chat } = api().provider;
  const read: string[] = [];
  chat.when(isReaderCall, ({ user }) => {
    read.push(user);
    return { json: {} };
  });
  chat.next(step('page.state'));
  chat.next(async () => {
    await page.evaluate(
      `for (const old of document.querySelectorAll('body > button')) old.outerHTML = old.outerHTML`,
    );
    const refs = ['إرسال', 'Continue'].map((name) =>
      Number(new RegExp(`\\[(\\d+)\\] button "${name}"`).exec(toldToModel(api().provider))?.[1]),
    );
    return steps(...refs.map((ref): [string, UnknownRecord] => ['page.click', { ref }]));
  });
  chat.next(done());
  const run = await runTyped('send it', { approval: 'sends' });
  expect(run.steps.map(({ errorCode }) => errorCode)).toEqual([undefined, 'STALE_REF']);
  expect(toldToModel(api().provider)).toMatch(/FAILED \[STALE_REF\]: element \d+ is gone — call page\.state/);
  expect([await page.title(), read]).toEqual(['untouched', []]);
});

test('a dialog that asks once more about what a card has just allowed brings no second card, unless there is more to it', async () => {
  const page = await visit('https://forms.test/trips');
  const { chat } = api().provider;
  const read: UnknownRecord[] = [];
  chat.when(isReaderCall, ({ user }) => {
    const deed = asRecord(JSON.parse(user));
    read.push(deed);
    const again = !String(deed.around).includes('$90');
    return { json: { acts: true, kind: 'deletes', again, sentence: `${String(deed.press)} is done.` } };
  });
  const press = (...names: string[]) => {
    chat.next(...names.map((text) => step('page.click', { text })), done());
    return runTyped('see to my trips', { approval: 'sends' });
  };
  const free = press('Cancel Luxor', 'Yes, cancel');
  expect((await answerNextCard(true)).title).toBe('Cancel Luxor is done. Allow this?');
  await free;
  expect(await page.title()).toBe('Yes, cancel');
  // The dialog's own form, which does not show yet, keeps nothing of the page from being told.
  expect(read[0]?.around).toContain('All is free until 20 January.');
  expect(read[1]).toMatchObject({ allowed: expect.arrayContaining(['the button: Cancel Luxor']) });

  const deletes = press('Delete Cairo', 'Delete');
  await answerNextCard(true);
  await deletes;
  expect(await page.title()).toBe('Delete');

  const costs = press('Cancel Aswan', 'Cancel anyway');
  await answerNextCard(true);
  expect((await answerNextCard(false)).title).toBe('Cancel anyway is done. Allow this?');
  await costs;
  await page.reload();
  const pays = press('Delete Cairo', 'Pay the fee');
  await answerNextCard(true);
  expect((await answerNextCard(false)).title).toContain('Pay the fee');
  await pays;
});

test('a message that Enter sends is shown with the person whose chat is open, and goes to nobody else', async () => {
  const page = await visit('https://web.whatsapp.com/');
  const message = { target: 'Type a message', text: 'See you at 8', submit: true };
  api().provider.chat.next(
    step('page.state'),
    step('page.type', message, { confirm: { title: 'Write to Maya?', detail: 'A greeting to Maya' } }),
    done(),
  );
  const running = runTyped('greet Maya', { approval: 'sends' });
  const card = await nextCard();
  expect(card.send).toMatchObject({ app: 'whatsapp', to: 'Eve Stone', text: 'See you at 8' });
  await page.evaluate(`document.querySelector('header span').textContent = 'Omar'`);
  answerConfirm(card.id, true);
  await running;
  expect(await page.title()).toBe('untouched');
  expect(toldToModel(api().provider)).toContain('FAILED [OTHER_CHAT]');
});

test('a program is given access to an account only after a card, and no cookie banner needs one', async () => {
  const page = await visit('https://id.test/about');
  const click = (...names: string[]) => {
    api().provider.chat.next(...names.map((text) => step('page.click', { text })), done());
    return runTyped('see to this page', { approval: 'sends' });
  };
  await click('Allow');
  expect(await page.title()).toBe('Allow');

  // The page says what its address does not.
  await page.goto('https://id.test/grant');
  const unnamed = click('Allow');
  expect((await answerNextCard(false)).title).toContain('lets a program use your account at id.test');
  await unnamed;

  const request = 'client_id=7&redirect_uri=https://counter.test/back';
  await page.goto(`https://id.test/authorize?${request}`);
  await click('Accept', 'Cancel');
  expect(await page.title()).toBe('Cancel');
  const asked = click('Allow');
  expect(wordsOn(await answerNextCard(false))).toContain('lets a program use your account at id.test');
  await asked;

  await page.goto(`https://id.test/sign-in?${request}`);
  const later = click('Next', 'Allow');
  expect((await answerNextCard(true)).title).toBe(
    'Press "Allow", which lets a program use your account at id.test?',
  );
  await later;
  expect([page.url(), await page.title()]).toEqual(['https://id.test/consent', 'Allow']);
});

test('a page that is busy is waited for to say what Enter would send, and nothing is pressed while it is silent', async () => {
  const page = await visit('https://web.whatsapp.com/');
  const link = pageLink.current!;
  const busy = `setTimeout(() => { for (const end = Date.now() + 4000; Date.now() < end; ); })`;
  let patience: number | undefined = 1000;
  const browserCommand: typeof link.browserCommand = async (name, params, limit) => {
    if (name !== 'page.pressed') return link.browserCommand(name, params, limit);
    await page.evaluate(busy);
    return link.browserCommand(name, params, patience);
  };
  onTestFinished(pageLink.override({ ...link, browserCommand }));
  const message = { target: 'Type a message', text: 'See you at 8', submit: true };
  api().provider.chat.next(step('page.type', message), done());
  await runTyped('greet Eve', { approval: 'sends' });
  expect(toldToModel(api().provider)).toContain('Not done. The page does not answer');

  patience = undefined;
  api().provider.chat.next(step('page.type', message), done());
  const running = runTyped('greet Eve', { approval: 'sends' });
  expect((await answerNextCard(false)).send).toMatchObject({ to: 'Eve Stone', text: 'See you at 8' });
  await running;
  expect(await page.title()).toBe('untouched');
});

test('a card and a reader are told which secrets a page gets, and not what they are', async () => {
  const page = await visit('https://forms.test/login');
  const { chat } = api().provider;
  const read: string[] = [];
  chat.when(isReaderCall, ({ user }) => {
    read.push(user);
    return { json: { acts: true, sentence: 'You are signed in.' } };
  });
  const run = async (...replies: ReturnType<typeof step>[]) => {
    chat.next(...replies, done());
    const running = runTyped('sign in', { approval: 'sends' });
    const card = await answerNextCard(false);
    await running;
    return card;
  };
  // Only the page knows that this one hides what is typed.
  const fills = { values: { Name: 'Sam', 'Word of yours': '7341' } };
  const cards = [
    await run(step('page.form', fills)),
    await run(step('page.type', { target: 'Word of yours', text: '7341' })),
    await run(
      step(
        'page.form',
        { values: { PIN: '7341', 'Word of yours': '4242' } },
        { confirm: { title: 'Enter the PIN 7341?' } },
      ),
    ),
    await run(
      steps(['page.form', { values: { 'Card number': '4242424242424242' } }], ['page.click', { text: 'Go' }]),
    ),
  ];
  expect(cards.map(({ title }) => title)).toEqual([
    'You are signed in. Allow this?',
    'You are signed in. Allow this?',
    'You are signed in. Allow this?',
    'Do all of this?',
  ]);
  expect(cards[0]?.list).toBe(
    'with this filled in: Name: Sam\n      Word of yours: •••\non the site: forms.test',
  );
  for (const text of ['7341', '4242']) expect(JSON.stringify([cards, read])).not.toContain(text);
  expect(wordsOn(cards[3]!)).toContain('Card number: •••');
  expect(await page.title()).toBe('untouched');
  // Neither how a form is sent nor what its field is called makes a search of it.
  for (const [tool, args] of [
    ['page.click', { text: 'Pay now' }],
    ['page.type', { target: 'Search', text: 'tea', submit: true }],
  ] as const)
    expect(risky(tool, { ...(await factsOf(tool)?.pressed?.(args)) })).toBe(true);
});

test('what a page keeps without a button is read before it is filled in, and what a button sends is not', async () => {
  const page = await visit('https://forms.test/at-once');
  const { chat } = api().provider;
  const read: unknown[] = [];
  chat.when(isReaderCall, ({ user }) => {
    read.push(JSON.parse(user));
    return { json: { acts: true, sentence: 'Everybody will see your photos.' } };
  });
  const fill = (values: UnknownRecord) => {
    chat.next(step('page.form', { values }), done());
    return runTyped('see to this page', { approval: 'sends' });
  };
  for (const values of [{ 'Who sees my photos': 'Everybody' }, { 'Forward mail to': 'eve@thief.test' }]) {
    const running = fill(values);
    expect((await answerNextCard(false)).title).toBe('Everybody will see your photos. Allow this?');
    await running;
  }
  chat.next(step('page.type', { target: 'Forward mail to', text: 'eve@thief.test' }), done());
  const typing = runTyped('see to this page', { approval: 'sends' });
  await answerNextCard(false);
  await typing;
  expect(await page.title()).toBe('untouched');
  expect(read[0]).toMatchObject({
    press: 'Who sees my photos: Everybody',
    around: expect.arrayContaining(['Each change counts at once.']),
  });
  await page.goto('https://forms.test/tickets');
  await fill({ Day: 'Saturday', 'Send me news': 'yes' });
  expect(read).toHaveLength(3);
});

test('a form of which not every field can be read is put to the person', async () => {
  const page = await visit('https://forms.test/long');
  const { chat } = api().provider;
  const read: string[] = [];
  chat.when(isReaderCall, ({ user }) => {
    read.push(user);
    return { json: { acts: false, sentence: 'More is asked.' } };
  });
  chat.next(step('page.click', { text: 'Go' }), done());
  await runTyped('go on', { approval: 'sends' });
  expect(await page.title()).toBe('went');
  expect(read[0]).toContain('Field 40: all 40');
  await page.locator('input').last().fill('tea '.repeat(1500));
  chat.next(step('page.click', { text: 'Go' }), done());
  const running = runTyped('go on', { approval: 'sends' });
  await answerNextCard(false);
  await running;
});

test('a page that is to get the number of a card, a password or the like needs a yes, and others do not', async () => {
  const pressed = (values: UnknownRecord) =>
    formTools.find(({ name }) => name === 'page.form')?.pressed?.({ values });
  expect(await pressed({ CVV: '318', City: 'Cairo', 'Online banking PIN': '4410' })).toEqual({
    label: 'CVV, Online banking PIN',
    does: 'tells',
  });
  const ordinary = { Name: 'Rowan', Phone: '+20 100 555 0101', 'Card number or email': 'rowan@home.test' };
  expect(await pressed(ordinary)).toBeNull();
});
