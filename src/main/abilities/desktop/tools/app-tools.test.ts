import { beforeEach, describe, expect, it, onTestFinished } from 'vitest';
import { runTool, toolText, useDesktopTools } from '../../../../../test/support/agent/desktop-tools.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { decodeHelperArg, GARBLED } from '../../../../../test/support/helper-peer/helper-peer.ts';
import { useHelperPeer } from '../../../../../test/support/helper-peer/use-helper-peer.ts';
import { pageLink } from '../../../agent/loop/links.ts';
import { describeStep } from '../../../agent/reasoning/reply/step-label.ts';
import { browserLink } from '../../../agent/tools/surfaces/desktop-links.ts';
import { forgetApps, refreshApps, warmApps } from '../apps/app-index.ts';

const host = useFakeHost({ os: 'linux' });
useDesktopTools();

it('withholds on Linux the tools that need Windows, and still opens addresses', async () => {
  const needWindows = `app.open app.focus app.close app.list media.control media.status keys.press text.type
    screen.state screen.click screen.fill screen.focus screen.set screen.pickfile`;
  for (const tool of needWindows.split(/\s+/)) {
    expect(await toolText(tool)).toMatch(/^FAILED: \[NOT_ON_THIS_SYSTEM\] .* is not on Linux yet/);
  }
  await runTool('url.open', { link: 'example.com/a' });
  await runTool('url.open', { url: '/bin/sh' });
  expect([host().shell.openedUrls, host().shell.openedPaths]).toEqual([['https://example.com/a'], []]);
});

it.each([
  ['tel:+43720123456', 'pay what that call costs'],
  ['tel:+43930123456', 'at a number that charges high fees'],
])('says of a call to %s what it costs', (url, said) => {
  expect(describeStep({ tool: 'url.open', args: { url } })).toContain(said);
});

describe('on Windows', () => {
  const peer = useHelperPeer();
  const SPOTIFY = { hwnd: 7, process: 'Spotify', title: 'Spotify Free' };
  const NO_WINDOW = { found: false };
  const launched = () =>
    peer()
      .sent('launch')
      .map((argument) => decodeHelperArg(argument.split('|')[0]!));

  beforeEach(() => {
    forgetApps();
    const apps = [
      { name: 'Spotify', target: 'C:\\Spotify.lnk' },
      { name: 'Uninstall Spotify', target: 'C:\\u.lnk' },
      { name: 'الآلة الحاسبة', source: 'store' },
    ];
    peer().always('appsfull', { apps });
    peer().always('findwindow', NO_WINDOW);
  });

  it('opens, focuses and closes an app', async () => {
    peer().next('findwindow', NO_WINDOW);
    peer().next('launch', { ok: false, error: 'broken shortcut' });
    peer().always('findwindow', { found: true, ...SPOTIFY });
    expect(await toolText('app.open', { name: 'the spotify app' })).toBe(
      'opened Spotify — window "Spotify Free" is up and focused',
    );
    expect(launched()).toEqual(['C:\\Spotify.lnk', 'spotify:']);

    peer().next('focusapp', { ok: false, running: true });
    expect(await toolText('app.open', { app: 'Spotify' })).toContain('would not come forward');
    peer().always('focusapp', { ok: true, running: true, ...SPOTIFY });
    expect(await toolText('app.open', { app: 'Spotify' })).toContain('brought it to the front');
    expect(await toolText('app.focus', { name: 'spotify' })).toContain(
      '[VERIFY_FAILED]: "spotify" did not come',
    );
    peer().always('fg', SPOTIFY);
    expect(await toolText('app.focus', { name: 'spotify' })).toBe('focused Spotify — Spotify Free');

    peer().next('findwindow', { found: true, ...SPOTIFY }, NO_WINDOW, NO_WINDOW);
    expect(await toolText('app.close', { name: 'spotify' })).toBe('closed Spotify; its window is gone');
    await runTool('app.close', { name: 'spotify' });
    expect(peer().sent('appclose').map(decodeHelperArg)).toEqual(['Spotify']);
    peer().always('findwindow', { found: true, ...SPOTIFY });
    const elements = ['Text Save changes?', 'Button Save', 'Button Cancel'].map((each, index) => {
      const [role, ...name] = each.split(' ');
      return { ref: index + 1, role, name: name.join(' ') };
    });
    peer().next('uitree', { hwnd: 99, title: 'Spotify', elements });
    expect(await toolText('app.close', { name: 'spotify' })).toContain(
      'still there. It asks: Spotify Save changes? [Save] [Cancel]',
    );
    peer().next('findwindow', NO_WINDOW);
    expect((await runTool('app.close', { name: 'my account' })).error?.code).toBe('APP_NOT_RUNNING');
  });

  it('closes with Alt+F4 only once that app is in front', async () => {
    peer().always('findwindow', { found: true, ...SPOTIFY });
    peer().always('appclose', {});
    expect((await runTool('app.close', { name: 'Spotify' })).error?.code).toBe('VERIFY_FAILED');
    expect(peer().sent('keys')).toEqual([]);
  });

  it('finds a part of Windows by its process, and tells why an app cannot be focused', async () => {
    const notRunning = { ok: false, running: false };
    peer().next(
      'focusapp',
      notRunning,
      { ok: true, process: 'Taskmgr' },
      notRunning,
      { running: true },
      GARBLED,
    );
    peer().next('fg', { process: 'Taskmgr' });
    expect(await toolText('app.focus', { name: 'Task Manager' })).toBe('focused Taskmgr');
    for (const code of ['APP_NOT_RUNNING', 'WINDOW_NOT_FOUND', 'HELPER_UNAVAILABLE']) {
      expect((await runTool('app.focus', { name: 'Paint' })).error?.code).toBe(code);
    }
  });

  it('lists and starts an app with an Arabic name, reading the index once', async () => {
    await Promise.all([warmApps(), refreshApps(true)]);
    expect(await toolText('app.list')).toBe('2 of 2 installed apps:\n- Spotify\n- الآلة الحاسبة');
    peer().next('findwindow', NO_WINDOW, { found: true, title: 'الحاسبة' });
    expect(await toolText('app.open', { name: 'الحاسبة' })).toContain('opened الآلة الحاسبة');
    expect(peer().sent('appsfull')).toHaveLength(1);
  });

  it('does not take a folder for a missing app, and stops at once when the helper is down', async () => {
    peer().next('findwindow', { found: true, process: 'explorer', title: 'Blender' });
    expect(await toolText('app.open', { name: 'Blender' })).toMatch(
      /APP_NOT_FOUND.*not installed on this machine/,
    );
    peer().always('launch', GARBLED);
    expect((await runTool('app.open', { name: 'Spotify' })).error?.code).toBe('HELPER_UNAVAILABLE');
    expect(launched()).toHaveLength(1);
  });

  it('falls back on the web version, in its open tab when the browser is connected', async () => {
    expect(await toolText('app.open', { name: 'WhatsApp' })).toMatch(
      /so this is WhatsApp Web.*cannot be read from here/,
    );
    expect(launched()).toEqual(['https://web.whatsapp.com/']);

    const tabs = [
      { tabId: 3, url: 'https://www.facebook.com/feed' },
      { tabId: 4, url: 'https://www.messenger.com/t/1' },
    ];
    const connected = { isBrowserConnected: () => true, browserReconnectExpected: () => false };
    onTestFinished(
      browserLink.fill({ ...connected, waitForBrowser: async () => true, connectedExtension: () => null }),
    );
    const browserCommand = async (name: string) => ({
      ok: true,
      result: name === 'tabs.list' ? tabs : { tabId: 9 },
    });
    onTestFinished(pageLink.fill({ browserCommand }));
    expect(await toolText('app.open', { name: 'Messenger' })).toContain('switched to that tab {"tabId":4}');
    expect(await toolText('app.open', { name: 'Spotify web' })).toMatch(
      /^Spotify's web player, opened in Chrome {"tabId":9}/,
    );
  });

  it('opens addresses and app links with url.open, but no file or program', async () => {
    const local = [
      'C:\\x.exe',
      '"C:\\x.exe"',
      '\\\\host\\x',
      '%windir%\\x',
      'FILE:///C:/x',
      'shell:startup',
      'calc',
      'calc.exe',
    ];
    for (const url of local) expect((await runTool('url.open', { url })).error?.code, url).toBe('BAD_ARGS');
    for (const url of ['spotify:track:1', 'www.example.com', 'localhost:3000/a'])
      await runTool('url.open', { url });
    expect(launched()).toEqual(['spotify:track:1', 'https://www.example.com', 'http://localhost:3000/a']);
    expect(await toolText('app.open', { name: 'C:\\My papers' })).toMatch(/^opened C:\\My papers(?! in)/);
    peer().next('launch', { ok: false });
    expect(await toolText('url.open', { url: 'zoommtg://1' })).toContain(
      'Nothing on this machine handles "zoommtg:"',
    );
  });

  it('drives media through its session, and by key where there is none', async () => {
    const after = { app: 'Spotify', status: 'playing', title: 'Enta Omri', artist: 'Umm Kulthum' };
    const session = { supported: true, ok: true, after, volume: 60 };
    peer().next('media', session, session, session, { supported: true, ok: false }, {}, {});
    const control = (action: string) => toolText('media.control', { action });
    expect(await control('next')).toBe('Spotify is now playing — Enta Omri by Umm Kulthum');
    expect(await toolText('media.status')).toBe('Spotify is playing — Enta Omri by Umm Kulthum');
    expect(await control('Volume Up')).toBe('volume is now 60%');
    expect(await control('play')).toContain('[NO_MEDIA_SESSION]');
    expect(await control('volumedown')).toContain('could not be verified');
    expect(await control('unmute')).toContain('needs the Windows media session API');
    expect(await control('louder')).toContain('[BAD_ARGS]');
    expect([decodeHelperArg(peer().sent('media')[2]!), peer().sent('keys')]).toEqual([
      'volumeup:5',
      ['5|volumedown'],
    ]);
  });
});
