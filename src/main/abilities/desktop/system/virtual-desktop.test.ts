import { beforeEach, expect, it, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { input, useFakeInput } from '../../../../../test/support/fake-host/fake-input.ts';
import { useHelperPeer } from '../../../../../test/support/helper-peer/use-helper-peer.ts';
import { leaveAgentDesktop, onOwnDesktop, openAgentDesktop, setDesktopPolicy } from './virtual-desktop.ts';

vi.mock(
  '../../../core/input/input-library.ts',
  () => import('../../../../../test/support/fake-host/fake-input.ts'),
);

useFakeHost();
const peer = useHelperPeer();
useFakeInput();

/** What Windows makes of the keys pressed so far, for a user on the first of their two desktops. */
function desktops() {
  const ids = ['work', 'play'];
  let shown = 0;
  for (const event of input.events) {
    if (event.endsWith('+d')) shown = ids.push(`made ${ids.length}`) - 1;
    else shown = Math.max(0, shown + (event.endsWith('+left') ? -1 : 1));
  }
  return { ids, current: ids[shown] };
}

beforeEach(() => {
  peer().always('desktops', desktops);
  setDesktopPolicy(() => true);
});

it('brings the user back to the desktop that they were on, run after run', async () => {
  for (const home of ['work', 'play']) {
    if (home === 'play') input.events.push('keys by the user+right');
    expect(await Promise.all([openAgentDesktop(), openAgentDesktop()])).toEqual([true, true]);
    await leaveAgentDesktop();
    expect([onOwnDesktop(), desktops().current]).toEqual([true, desktops().ids.at(-1)]);
    await leaveAgentDesktop();
    await leaveAgentDesktop();
    expect(desktops().current).toBe(home);
  }
  expect(desktops().ids).toHaveLength(4);
});

it('presses nothing unless the setting allows it', async () => {
  setDesktopPolicy(() => false);
  expect(await openAgentDesktop()).toBe(false);
  await leaveAgentDesktop();
  expect(input.events).toEqual([]);
});
