// What every host promises. The fake is held to the same tests as real Chromium, so that unit tests can rely on it.
import { statSync } from 'node:fs';
import { createCanvas } from '@napi-rs/canvas';
import type { Platform } from '../../../src/platform/platform.ts';
import { containsPoint } from '../../../src/shared/geometry/rect.ts';
import type { Desktop } from '../../support/e2e/desktop.ts';
import { loadedWindow, nextEvent, startChromiumHost, type StartedHost } from '../../support/e2e/hosts.ts';
import { expect, test as base } from '../../support/e2e/test.ts';
import { FakeHost } from '../../support/fake-host/fake-host.ts';

const HOSTS: Record<string, (desktop: Desktop) => Promise<StartedHost>> = {
  fake: async ({ folder }) => {
    const host = new FakeHost(folder);
    return { host, stop: async () => host.dispose() };
  },
  chromium: (desktop) => startChromiumHost(desktop),
  'chromium without a display': (desktop) => startChromiumHost(desktop, { DISPLAY: '' }),
};

for (const [name, start] of Object.entries(HOSTS)) {
  const test = base.extend<{ host: Platform }>({
    async host({ desktop }, use) {
      const { host, stop } = await start(desktop);
      await use(host);
      await stop();
    },
  });

  test.describe(name, () => {
    test('a window starts hidden, loads, shows, moves and closes', async ({ host }) => {
      const bounds = { x: 100, y: 120, width: 640, height: 480 };
      const window = host.windows.create({ name: 'one', kind: 'framed', bounds });
      expect([window.isVisible(), window.isLoading(), window.bounds()]).toEqual([false, false, bounds]);
      expect(host.windows.all()).toEqual([window]);

      for (let load = 0; load < 2; load++) {
        window.load({ route: '/nowhere' });
        expect(window.isLoading()).toBe(true);
        await nextEvent(window, 'loaded');
        expect([window.isLoading(), window.isCrashed()]).toEqual([false, false]);
      }

      window.bringForward();
      expect(window.isVisible()).toBe(true);
      await expect.poll(() => window.isFocused()).toBe(true);
      window.setBounds({ x: 200, width: 700 });
      await expect.poll(() => window.bounds()).toEqual({ ...bounds, x: 200, width: 700 });
      await expect.poll(async () => (await window.capture()).size).toEqual({ width: 700, height: 480 });
      window.hide();
      await expect.poll(() => [window.isVisible(), window.isFocused()]).toEqual([false, false]);

      let closings = 0;
      window.on('closed', () => closings++);
      window.close();
      window.close();
      window.bringForward();
      window.load({ route: '/' });
      expect([closings, window.isClosed(), window.isVisible(), window.isLoading()]).toEqual([
        1,
        true,
        false,
        false,
      ]);
      expect(host.windows.all()).toEqual([]);
    });

    test('a floating window takes the focus only when it may', async ({ host }) => {
      const window = await loadedWindow(host, { name: 'panel', kind: 'floating' });
      window.bringForward();
      await window.capture();
      expect([window.isVisible(), window.isFocused()]).toEqual([true, false]);
      window.setFocusable(true);
      window.bringForward();
      await expect.poll(() => window.isFocused()).toBe(true);
    });

    test('the clipboard holds all formats of one write, and nothing of the one before', async ({
      host: { clipboard },
    }) => {
      const png = new Uint8Array(await createCanvas(3, 2).encode('png'));
      const content = { text: 'نص ✓', html: '<b>نص</b>', rtf: '{\\rtf1 text}', png };
      await clipboard.write(content);
      expect(await clipboard.read()).toEqual(content);
      expect(await clipboard.formats()).toEqual(
        expect.arrayContaining(['text/plain', 'text/html', 'text/rtf', 'image/png']),
      );
      await clipboard.writeText('plain');
      expect([await clipboard.read(), await clipboard.formats()]).toEqual([
        { text: 'plain' },
        ['text/plain'],
      ]);
      await clipboard.write({});
      expect([await clipboard.readText(), await clipboard.formats()]).toEqual(['', []]);
    });

    test('encryption hides a text, and refuses changed bytes', ({ host: { encryption } }) => {
      expect(encryption.isAvailable()).toBe(true);
      const sealed = encryption.encrypt('كلمة secret');
      expect(sealed.includes('secret')).toBe(false);
      expect(encryption.decrypt(sealed)).toBe('كلمة secret');
      for (const at of [0, 20, sealed.length - 1]) {
        expect(() =>
          encryption.decrypt(Buffer.from(sealed.map((byte, index) => (index === at ? ~byte : byte)))),
        ).toThrow();
      }
    });

    test('there is a display to place windows on, and a data folder', ({ host: { screen, app } }) => {
      const primary = screen.primaryDisplay();
      expect(screen.displays()).toContainEqual(primary);
      expect(containsPoint(primary.bounds, primary.workArea)).toBe(true);
      expect(screen.displayNearest({ x: -5000, y: -5000 })).toEqual(primary);
      expect(containsPoint(primary.bounds, screen.pointer())).toBe(true);
      expect(statSync(app.paths.userData).isDirectory()).toBe(true);
    });

    test('quitting awaits its listeners in order', async ({ host: { app } }) => {
      const steps: string[] = [];
      app.onQuit(() => new Promise(setImmediate).then(() => void steps.push('slow')));
      app.onQuit(() => void steps.push('removed'))();
      app.onQuit(() => void steps.push('last'));
      app.quit();
      await expect.poll(() => steps).toEqual(['slow', 'last']);
    });
  });
}
