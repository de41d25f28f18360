import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { describe, expect, it } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { useHelperPeer } from '../../../../../test/support/helper-peer/use-helper-peer.ts';
import { NOTEPAD } from '../../../../../test/support/helper-peer/usual-replies.ts';
import { desktopAdapters } from './desktop-adapters.ts';
import { focusFreeVerdict } from './focus-free.ts';
import { Kernel } from './kernel.ts';
import { replay } from './replay.ts';

const IN_WINDOW = { hasUiaTree: true };

it('replays steps to the proof that each earned', async () => {
  const step = { action: { kind: 'activate' }, context: IN_WINDOW, before: { window: 'a' } } as const;
  const timeline = await replay(
    [
      { ...step, result: { execution: 'accepted' }, after: { window: 'b' } },
      { ...step, result: { execution: 'timed_out' } },
    ],
    ['windows-uia'],
  );
  expect(timeline.filter(({ kind }) => kind === 'acted')).toMatchObject([
    { at: 1000, proof: 'changed', changed: ['window'] },
    { at: 1010, proof: 'none' },
  ]);
});

it('knows an app by its alias', () => {
  expect([focusFreeVerdict(' Calc.EXE')?.application, focusFreeVerdict('')]).toEqual(['calculatorapp', null]);
});

describe('on the desktop', () => {
  const host = useFakeHost();
  const peer = useHelperPeer();

  it('looks again after a quick action, and reuses that look before the next', async () => {
    const kernel = new Kernel({ adapters: desktopAdapters(), now: () => 0 });
    peer().next('fg', { ...NOTEPAD, title: 'Before' });
    const context = { ...IN_WINDOW, inBrowser: true };
    expect((await kernel.perform({ kind: 'activate', target: '12' }, context)).evidence).toEqual([
      { level: 'changed', how: 'window changed, which is what operating a control should change' },
    ]);
    expect((await kernel.perform({ kind: 'activate', target: 'Notepad' }, context)).recovery).toMatchObject([
      { kind: 'reobserve' },
      { kind: 'switch-adapter', adapter: 'keyboard' },
    ]);
    expect([peer().sent('uiact'), peer().sent('fg').length]).toEqual([['12|invoke|'], 3]);
    expect((await kernel.perform({ kind: 'navigate' }, context)).recovery[0]?.why).toContain(
      'refused that — the accessibility tree does not do "navigate". Doing it',
    );
  });

  it('proves a written file, and does nothing once cancelled', async () => {
    const kernel = new Kernel({ adapters: desktopAdapters(undefined, { confirmFile: async () => true }) });
    const target = join(host().app.paths.desktop, 'a.txt');
    await kernel.perform({ kind: 'write-file', target, text: 'first' });
    expect(kernel.timeline().at(-1)?.proof).toBe('proved');
    await kernel.cancel();
    expect((await kernel.perform({ kind: 'write-file', target, text: 'second' })).recovery).toEqual([
      { kind: 'give-up', why: 'the run was cancelled' },
    ]);
    expect(readFileSync(target, 'utf8')).toBe('first');
  });
});
