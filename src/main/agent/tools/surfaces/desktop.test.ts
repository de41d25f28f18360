import { describe, expect, onTestFinished, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { useHelperPeer } from '../../../../../test/support/helper-peer/use-helper-peer.ts';
import { slowScanRefusal } from '../../safety/shell/slow-scan.ts';
import { appIndex } from './desktop-links.ts';
import { prepareDesktop, retryDesktop, warmDesktop } from './desktop.ts';
import { canActOnAnything, isReady, readinessBlock, readinessSummary } from './readiness.ts';

useFakeHost({ os: 'linux' });

test('on Linux, with no browser and no pointer, nothing can act', async () => {
  const { readiness } = await prepareDesktop();
  expect([canActOnAnything(readiness), warmDesktop()]).toEqual([false, false]);
  expect(readinessBlock(readiness)).toMatch(
    /^Control surfaces.*:\n- Pointer and keyboard .*: NOT available — .* Do not plan around it\.$/,
  );
});

describe('on Windows', () => {
  const peer = useHelperPeer();

  test('what is plugged in is read anew for each run', async () => {
    const stick = { path: 'E:\\', label: 'FILM', removable: true };
    peer().next('owner', { user: 'Nora Hassan', drives: [stick] });
    expect((await prepareDesktop()).facts.owner).toEqual({ name: 'Nora Hassan', drives: [stick] });
    // A stick is walked in a moment, and nobody waits for a disk.
    expect(slowScanRefusal(String.raw`Get-ChildItem E:\ -Recurse`)).toBeNull();
    expect((await prepareDesktop()).facts.owner?.drives).toEqual([]);
    expect(slowScanRefusal(String.raw`Get-ChildItem E:\ -Recurse`)).toContain('SLOW_SCAN');
  });

  test('a slow surface is unknown at first, still delivers its facts, and is ready when asked again', async () => {
    const apps = Promise.withResolvers<{ name: string }[]>();
    onTestFinished(appIndex.fill({ cachedApps: () => [], refreshApps: () => apps.promise }));

    const { readiness, facts } = await prepareDesktop();
    expect(readinessSummary(readiness)).toMatch(
      /^chrome unavailable, windows unknown, pixels unavailable, files ready/,
    );
    expect(readinessBlock(readiness)).toContain(
      'media keys): unknown — did not answer within 900 ms. Check it',
    );
    expect(canActOnAnything(readiness)).toBe(true);

    apps.resolve([{ name: 'Word' }]);
    await expect.poll(() => facts.apps).toEqual(['Word']);
    await expect.poll(async () => isReady(await retryDesktop(readiness, facts), 'windows')).toBe(true);
    expect(facts.focus?.process).toMatch(/notepad/i);
  });

  test('the desktop is warmed at most every twenty seconds', () => {
    expect([50_000, 69_000, 70_000].map((now) => warmDesktop(now))).toEqual([true, false, true]);
  });
});
