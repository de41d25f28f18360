import { describe, expect, it, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { input, useFakeInput } from '../../../../../test/support/fake-host/fake-input.ts';
import { useHelperPeer } from '../../../../../test/support/helper-peer/use-helper-peer.ts';
import { createFloatingWindow } from '../../../shell/panels/floating/floating-window.ts';
import { createNativeInput } from './native-input.ts';
import { measureAcquisition, measureUiRender } from './timing.ts';

vi.mock(
  '../../../core/input/input-library.ts',
  () => import('../../../../../test/support/fake-host/fake-input.ts'),
);

const host = useFakeHost();
useFakeInput();

function onSite(allowed: boolean) {
  const lines: string[] = [];
  const native = createNativeInput('run', 'https://a.example', 'starting', {
    getSitePolicy: () => ({ domain: 'a.example', mode: 'native' }),
    shouldUseNativeInput: () => allowed,
    startAction: ({ action, target }) => `${action} ${target}`,
    endAction: (token, success, _error, recoveries) => void lines.push(`${token} ${success} ${recoveries}`),
  });
  return { native, lines };
}

it('does nothing on a site that forbids it, but still waits there', async () => {
  const { native, lines } = onSite(false);
  expect(await native.type('a')).toEqual({
    ok: false,
    error: 'Native input disabled by site policy',
    durationMs: 0,
  });
  expect((await native.waitFor(async () => true, 0)).error).toBe('Timeout waiting for condition');
  expect([input.events, lines]).toEqual([[], ['waitFor condition false 1']]);
});

it('fails on a key that it does not know, and counts failures until a success', async () => {
  const { native, lines } = onSite(true);
  expect((await native.press('ctrl+pageup')).error).toBe('Error: "pageup" is not a key that can be pressed');
  for (const keys of ['f25', 'Control+Shift+Tab', 'ctrl+a', 'F01', 'A']) await native.press(keys);
  await native.type('Hi');
  expect(input.events).toEqual([
    'keys control+shift+tab',
    'keys control+a',
    'keys f1',
    'type a',
    'type H',
    'type i',
  ]);
  expect(lines.slice(1, 4)).toEqual([
    'press f25 false 2',
    'press Control+Shift+Tab true 2',
    'press ctrl+a true 0',
  ]);
  expect(lines.at(-1)).toBe('type 2 true 0');
});

it('pastes Arabic, which the library would type as other letters', async () => {
  const { native } = onSite(true);
  expect(await native.type('مرحبا Sara')).toMatchObject({ ok: true });
  expect([input.events, await host().clipboard.readText()]).toEqual([['keys control+v'], 'مرحبا Sara']);
});

describe('on Windows', () => {
  const peer = useHelperPeer();

  it('has the helper type it, and says when that fails', async () => {
    const { native } = onSite(true);
    await native.type('aم');
    expect([input.events, peer().typed()]).toEqual([['type a'], ['م']]);
    peer().always('type', { ok: false });
    expect((await native.type('é')).error).toContain('could not be typed');
  });
});

it('does not report a move or a held modifier that could not happen', async () => {
  const { native } = onSite(true);
  const action = vi.fn(async () => {});
  expect((await native.withModifiers(['ctrl'], action)).error).toBe('Error: Could not hold modifiers: ctrl');
  expect(action).not.toHaveBeenCalled();
  input.present = false;
  expect([(await native.moveTo({ x: 1, y: 1 })).ok, (await native.scroll(1)).error]).toEqual([
    false,
    'Scroll failed',
  ]);
});

it('gives up measuring at the time-out', async () => {
  expect(await measureUiRender(() => false, 20)).toBe(20);
  await expect(measureAcquisition(() => Promise.reject(new Error('no')), 20)).rejects.toThrow(
    'timed out after 20ms',
  );
});

it('clicks through a floating window of ours that lies over the page, and then gives it the mouse back', async () => {
  const bounds = { x: 0, y: 0, width: 200, height: 200 };
  const card = createFloatingWindow({ name: 'card', route: '/notch', bounds, focusable: true });
  card.showInactive();
  vi.spyOn(card, 'setClickThrough').mockImplementation(
    (ignore) => void input.events.push(`through ${ignore}`),
  );
  const { native } = onSite(true);

  await native.click({ x: 50, y: 50 });
  await native.clickRect({ x: 50, y: 50, w: 0, h: 0 });
  const oneClick = ['through true', 'click left 50,50', 'through false'];
  expect(input.events).toEqual([...oneClick, ...oneClick]);
});
