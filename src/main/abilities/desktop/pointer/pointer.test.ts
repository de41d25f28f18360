import { describe, expect, it, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { input, useFakeInput } from '../../../../../test/support/fake-host/fake-input.ts';
import { useHelperPeer } from '../../../../../test/support/helper-peer/use-helper-peer.ts';
import { approachPath } from './approach.ts';
import { pointText } from './coordinates.ts';
import { clickAt, clickRect, dragAlong, mouseDown, NO_POINTER, scrollBy } from './cursor.ts';
import { planDrag } from './drag-plan.ts';
import { heldButtons, releaseAll } from './held-input.ts';
import { clampNotches, parseModifiers } from './input-words.ts';

vi.mock(
  '../../../core/input/input-library.ts',
  () => import('../../../../../test/support/fake-host/fake-input.ts'),
);

const ORIGIN = { x: 0, y: 0 };
const CENTRE = { x: 960, y: 540 };
const NEAR = { x: 970, y: 540 };

describe('paths', () => {
  it('sweeps into a far target, passes it and settles back', () => {
    const path = approachPath({ x: 100, y: 100 }, { x: 1000, y: 500 }, CENTRE).map(pointText);
    expect([path.length, path[0]]).toEqual([38, '990,510']);
    expect(path.slice(-5)).toEqual(['1000,500', '1008,492', '1005,495', '1003,497', '1000,500']);
    expect(approachPath({ x: 990, y: 540 }, { x: 1000, y: 540 }, CENTRE).map(({ x }) => x)).toEqual([
      986, 993, 1000,
    ]);
    expect(new Set(approachPath(ORIGIN, CENTRE, CENTRE).map(pointText))).toEqual(new Set(['960,540']));
  });

  it('plans a drag that breaks away first and ends on the drop point', () => {
    const xs = (to: number, steps?: number) =>
      planDrag(ORIGIN, { x: to, y: 0 }, { steps }).points.map(({ x }) => x);
    expect(xs(100)).toEqual([6, 8, 17, 25, 33, 42, 50, 58, 67, 75, 83, 92, 99, 100]);
    expect(xs(100, 1)).toEqual([6, 50, 99, 100]);
    expect(xs(5000, 500)).toHaveLength(202);
    expect(xs(1)).toEqual([0, 1]);
  });
});

it("reads the model's words for modifiers and notches", () => {
  expect(parseModifiers(['shift', 'CONTROL', 7])).toEqual({ modifiers: ['ctrl', 'shift'], refused: [] });
  expect(parseModifiers('win+c').refused).toEqual([
    expect.stringContaining('"win": the Windows key opens'),
    '"c" is not a key that can be held under a click (ctrl, shift or alt)',
  ]);
  expect([0, undefined, -5, '45'].map((value) => clampNotches(value))).toEqual([3, 3, 5, 30]);
});

describe('gestures', () => {
  const host = useFakeHost();
  const peer = useHelperPeer();
  useFakeInput();

  it('clicks within two pixels of its target, and never further off', async () => {
    input.landsAt = ({ x, y }) => ({ x: x + 2, y });
    expect(await clickAt(NEAR)).toEqual({ ok: true, landed: { x: 972, y: 540 } });
    input.landsAt = ({ x, y }) => ({ x: x + 3, y });
    expect((await clickAt(NEAR)).error).toContain('sent to 970,540 and is at 973,540');
    expect(input.events).toEqual(['click left 972,540']);
  });

  it('finds a control on a scaled display, and puts the pointer back', async () => {
    host().screen.toLogical = ({ x, y }) => ({ x: x / 2, y: y / 2 });
    host().screen.toPhysical = ({ x, y }) => ({ x: x * 2, y: y * 2 });
    expect((await clickRect({ x: 100, y: 5000, w: 20, h: 20 })).error).toContain('scrolled out of view');
    await clickRect({ x: 1900, y: 1100, w: 40, h: 40 });
    expect(input.events).toEqual(['click left 960,560']);
    await expect.poll(() => host().screen.pointerAt).toEqual(CENTRE);
  });

  it('sends nothing when its modifiers cannot be held, and lets go later of those that stuck', async () => {
    peer().next('mods', { ok: false }, { ok: true }, { ok: true }, { ok: false });
    expect((await clickAt(NEAR, { modifiers: ['ctrl'] })).error).toContain('ctrl could not be held down');
    expect(input.events).toEqual([]);
    await clickAt(NEAR, { modifiers: ['shift'] });
    await mouseDown(NEAR, 'right');
    await releaseAll();
    await releaseAll();
    expect(peer().sent('mods').slice(2)).toEqual(['down|shift', 'up|shift', 'up|shift']);
    expect(input.events.slice(1)).toEqual(['down right 970,540', 'up right 970,540']);
  });

  it('releases the button of a drag that breaks on its way', async () => {
    input.landsAt = (point) => {
      if (heldButtons().length > 0) throw new Error('unplugged');
      return point;
    };
    expect(await dragAlong(NEAR, planDrag(NEAR, ORIGIN))).toMatchObject({ ok: false, error: 'unplugged' });
    expect([input.events.at(-1), heldButtons()]).toEqual(['up left 970,540', []]);
  });

  it('turns the wheel by whole notches, and says when there is no pointer to drive', async () => {
    await scrollBy(0);
    await scrollBy(-50, 'left');
    expect(input.events).toEqual(['wheel 0,-120', 'wheel -3600,0']);
    input.present = false;
    expect([await scrollBy(1), (await clickAt(NEAR)).error]).toEqual([false, NO_POINTER]);
  });
});
