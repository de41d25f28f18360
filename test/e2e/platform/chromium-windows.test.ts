// The Chromium host's windows on a real X desktop.
import { execFileSync } from 'node:child_process';
import { readlinkSync } from 'node:fs';
import path from 'node:path';
import { loadedWindow, nextEvent, test } from '../../support/e2e/hosts.ts';
import { expect } from '../../support/e2e/test.ts';

const MINT = '45D7A2';
const WHITE = 'FFFFFF';
const PANEL = { x: 200, y: 300, width: 196, height: 30 };
const PAINTED = { x: 220, y: 315 };
const UNPAINTED = { x: 380, y: 315 };
const PANEL_PAGE = {
  html: `<body style="margin:0"><input style="position:fixed;width:100px;height:100%;border:0;outline:0;text-align:right;background:#${MINT}">
    <script>window.seen = []; for (const type of ['mousemove', 'click']) addEventListener(type, (event) => seen.push(type + ' ' + event.screenX));</script>`,
};

test('a floating panel shows over another program and never takes its focus', async ({
  host,
  desktop,
  openEditor,
}) => {
  const editor = await openEditor();
  const panel = await loadedWindow(host, { name: 'panel', kind: 'floating', bounds: PANEL }, PANEL_PAGE);
  expect(await desktop.isShown('panel')).toBe(false);
  panel.bringForward();
  await expect.poll(() => desktop.colourAt(PAINTED)).toBe(MINT);
  expect(await desktop.windowBounds('panel')).toEqual(PANEL);
  await expect.poll(() => panel.evaluate('[innerWidth, innerHeight]')).toEqual([PANEL.width, PANEL.height]);
  await editor.page.evaluate('document.querySelector("textarea").style.background = "#ff4f8b"');
  await expect.poll(() => desktop.colourAt(UNPAINTED)).toBe('FF4F8B');
  await editor.page.evaluate('document.querySelector("textarea").style.background = "white"');

  await desktop.xdotool('mousemove', PAINTED.x, PAINTED.y, 'click', 1, 'type', 'still here');
  await expect.poll(() => panel.evaluate('seen')).toContain(`click ${PAINTED.x}`);
  await expect.poll(editor.text).toBe('still here');

  panel.setClickThrough(true);
  await panel.evaluate('seen.length = 0');
  await editor.page.evaluate('addEventListener("click", () => (window.clicked = true))');
  await desktop.xdotool('mousemove', PAINTED.x + 5, PAINTED.y, 'click', 1);
  await expect.poll(() => editor.page.evaluate('window.clicked')).toBe(true);
  await expect.poll(() => panel.evaluate('seen')).toContain(`mousemove ${PAINTED.x + 5}`);

  panel.setOpacity(0);
  await expect.poll(() => desktop.colourAt(PAINTED)).toBe(WHITE);
  panel.setOpacity(1);
  panel.setBounds({ y: 500 });
  await expect.poll(() => desktop.colourAt({ ...PAINTED, y: 515 })).toBe(MINT);
  expect(await editor.hasFocus()).toBe(true);
});

test('a panel that the window manager got hold of first is taken back, and so is the focus', async ({
  host,
  desktop,
  openEditor,
}) => {
  await loadedWindow(host, { name: 'first', kind: 'hidden' });
  const editor = await openEditor();
  // A main process this busy cannot catch the new window before Chromium shows it.
  const stalls = setInterval(() => Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 700), 1);
  const panel = await loadedWindow(
    host,
    { name: 'panel', kind: 'floating', bounds: PANEL },
    PANEL_PAGE,
  ).finally(() => clearInterval(stalls));
  panel.bringForward();
  await expect.poll(() => desktop.colourAt(PAINTED)).toBe(MINT);
  await expect.poll(editor.hasFocus).toBe(true);
  expect((await desktop.run('wmctrl', '-l')).trim().split('\n')).toHaveLength(1);
});

test('a focusable panel takes the keyboard and gives it back', async ({ host, desktop, openEditor }) => {
  const editor = await openEditor();
  const panel = await loadedWindow(
    host,
    { name: 'panel', kind: 'floating', bounds: PANEL, focusable: true },
    PANEL_PAGE,
  );
  panel.show();
  await expect.poll(() => desktop.colourAt(PAINTED)).toBe(MINT);
  await Promise.all([
    nextEvent(panel, 'focus'),
    desktop.xdotool('mousemove', PAINTED.x, PAINTED.y, 'click', 1),
  ]);
  await desktop.xdotool('type', 'mine');
  await expect.poll(() => panel.evaluate('document.querySelector("input").value')).toBe('mine');
  panel.hide();
  await expect.poll(editor.hasFocus).toBe(true);
  expect(await editor.text()).toBe('');
});

test('a panel keeps the keyboard from windows that open meanwhile, and gives it back to the program before', async ({
  host,
  desktop,
  openEditor,
}) => {
  await loadedWindow(host, { name: 'first', kind: 'hidden' });
  const editor = await openEditor();
  const options = { name: 'panel', kind: 'floating', bounds: PANEL, focusable: true } as const;
  const panel = await loadedWindow(host, options, PANEL_PAGE);
  const focused = () =>
    execFileSync('xdotool', ['getwindowfocus', '-f'], { env: desktop.env }).toString().trim();
  /** Opens a window that the window manager focuses before this busy process can catch it. */
  async function openLate(name: string, whileFocused = () => {}): Promise<void> {
    const before = focused();
    let wasFocused = false;
    const stalls = setInterval(() => {
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 700);
      if (wasFocused || focused() === before) return;
      wasFocused = true;
      whileFocused();
    }, 1);
    await loadedWindow(host, { name, kind: 'hidden' }).finally(() => clearInterval(stalls));
    expect(wasFocused).toBe(true);
  }

  await panel.evaluate('document.querySelector("input").focus()');
  await openLate('second', () => panel.bringForward());
  await expect.poll(() => panel.isFocused()).toBe(true);
  await openLate('third');
  await desktop.xdotool('type', 'mine');
  await expect.poll(() => panel.evaluate('document.querySelector("input").value')).toBe('mine');
  panel.hide();
  await expect.poll(editor.hasFocus).toBe(true);
  expect(await editor.text()).toBe('');
});

test('a framed window is placed, covered, minimised, maximised and closed by the window manager', async ({
  host,
  desktop,
  openEditor,
}) => {
  const bounds = { x: 150, y: 100, width: 700, height: 500 };
  const window = await loadedWindow(host, { name: 'framed', kind: 'framed', bounds });
  expect(await desktop.run('wmctrl', '-l')).toBe('');
  window.bringForward();
  await expect.poll(() => desktop.windowBounds('framed')).toEqual(bounds);
  await expect.poll(() => window.evaluate('[innerWidth, innerHeight]')).toEqual([700, 500]);
  const id = (await desktop.windowId('framed'))!;
  const covered = () => Promise.all([300, 845].map(async (x) => window.isCoveredAt?.({ x, y: 300 })));
  expect(await covered()).toEqual([false, false]);
  const editor = await openEditor();
  await expect.poll(covered).toEqual([true, false]);
  await editor.close();
  const states = () => desktop.run('xprop', '-id', id, '_NET_WM_STATE');
  window.setOnTop(true);
  await expect.poll(states).toContain('ABOVE');
  window.setOnTop(false);
  await expect.poll(states).not.toContain('ABOVE');
  await desktop.xdotool('windowminimize', id);
  await expect.poll(() => window.isVisible()).toBe(false);
  window.bringForward();
  window.maximize();
  await expect.poll(() => window.bounds().width).toBe(host.screen.primaryDisplay().workArea.width);
  window.hide();
  await expect.poll(() => desktop.run('wmctrl', '-l')).toBe('');
  window.bringForward();
  await expect
    .poll(() => desktop.windowBounds('framed'))
    .toMatchObject({ width: host.screen.primaryDisplay().workArea.width });
  await Promise.all([nextEvent(window, 'closed'), desktop.run('wmctrl', '-i', '-c', id)]);
});

test('a hidden page animates, and records the microphone and the screen', async ({ host, desktop }) => {
  host.windows.setPolicy({ mayNavigate: () => false, mayUse: () => true, onWindowRequest: () => {} });
  const window = await loadedWindow(host, { name: 'recorder', kind: 'hidden' });
  window.bringForward();
  await window.evaluate('new Promise(requestAnimationFrame).then(() => new Promise(requestAnimationFrame))');
  const record = (constraints: object) =>
    window.evaluate(`navigator.mediaDevices.getUserMedia(${JSON.stringify(constraints)}).then((stream) => new Promise((resolve) => {
      const recorder = new MediaRecorder(stream);
      recorder.ondataavailable = ({ data }) => data.size > 0 && resolve(stream.getTracks()[0].getSettings());
      recorder.start(100);
    }))`);
  expect(await record({ audio: true })).toHaveProperty('sampleRate');
  const [source] = await host.screen.captureSources(['screen']);
  const video = {
    mandatory: {
      chromeMediaSource: 'desktop',
      chromeMediaSourceId: source?.id,
      maxWidth: 1440,
      maxHeight: 900,
    },
  };
  expect(await record({ video })).toMatchObject({
    width: 1440,
    height: 900,
    deviceId: expect.stringMatching(/^screen:\d/),
  });
  expect(await desktop.isShown('recorder')).toBe(false);
});

test('pages get only what the policy grants, and their errors are reported', async ({ host }) => {
  const requested: string[] = [];
  host.windows.setPolicy({
    mayNavigate: () => false,
    mayUse: (name) => name === 'clipboard-read',
    onWindowRequest: (url) => void requested.push(url),
  });
  const window = await loadedWindow(
    host,
    { name: 'page', kind: 'hidden' },
    { html: '<a href="https://example.com/a" target="_blank">a</a>' },
  );
  const stateOf = (name: string) =>
    window.evaluate(`navigator.permissions.query({ name: '${name}' }).then(({ state }) => state)`);
  expect([await stateOf('clipboard-read'), await stateOf('geolocation')]).toEqual(['granted', 'denied']);
  await window.evaluate('document.links[0].click()');
  await expect.poll(() => requested).toEqual(['https://example.com/a']);
  const [said] = await Promise.all([
    nextEvent(window, 'console'),
    window.evaluate('console.warn("careful", 1)'),
  ]);
  expect(said).toEqual(['warning', 'careful 1']);
});

test('a window that is closed while it loads leaves no page behind', async ({ host, pages }) => {
  await loadedWindow(host, { name: 'kept', kind: 'hidden' });
  const kept = await pages.named('kept');
  for (let round = 0; round < 8; round++) {
    const window = host.windows.create({ name: 'brief', kind: 'floating', bounds: PANEL });
    // As its window opens, or as its navigation begins.
    const moment =
      round % 2 === 0
        ? kept.context().waitForEvent('page')
        : kept.context().waitForEvent('request', (request) => request.url().includes('/index.html'));
    window.load({ route: '/overlay' });
    await moment;
    window.close();
  }
  await expect.poll(() => kept.context().pages().length).toBe(1);
});

test('a window loads again after its page, or the whole browser, has died', async ({
  host,
  desktop,
  pages,
}) => {
  const panel = await loadedWindow(host, { name: 'panel', kind: 'floating', bounds: PANEL }, PANEL_PAGE);
  panel.bringForward();
  const page = await pages.named('panel');
  const session = await page.context().newCDPSession(page);
  const browserPid = Number(
    readlinkSync(path.join(desktop.userData, 'chromium/SingletonLock')).split('-').at(-1),
  );
  const deaths = [
    () => void session.send('Page.crash').catch(() => {}),
    () => process.kill(browserPid, 'SIGKILL'),
  ];

  for (const [round, die] of deaths.entries()) {
    die();
    await nextEvent(panel, 'crashed');
    expect(panel.isCrashed()).toBe(true);
    panel.load({ html: PANEL_PAGE.html.replace(MINT, `11223${round}`) });
    await nextEvent(panel, 'loaded');
    await expect.poll(() => desktop.colourAt(PAINTED)).toBe(`11223${round}`);
  }
});
