import { describe, expect, it } from 'vitest';
import { useHelperPeer } from '../../../../../test/support/helper-peer/use-helper-peer.ts';
import { useLocalApi } from '../../../../../test/support/local-api/use-local-api.ts';
import { afterFailure, approach } from './approach.ts';
import { findRegion, fuse, readRuns } from './regions.ts';
import { lastRegions, visionAdapter } from './vision-adapter.ts';

const box = (left: number, width: number) => ({ left, top: 0, width, height: 10 });
const node = (ref: number, name: string, left: number) => ({
  ref,
  name,
  role: 'Button',
  box: box(left, 100),
  enabled: true,
});
const word = (text: string, left: number, width: number) => ({
  text,
  box: box(left, width),
  confidence: 0.9,
});

it('fuses a control with the words over it, and never trusts words alone with a click', () => {
  const nodes = [node(1, '&Save', 0), node(2, 'Open', 200), node(3, '', 400), node(4, 'حفظ', 600)];
  const words = [word('Save', 0, 50), word('Open', 200, 20), word('Print', 400, 100), word('حفظ', 600, 100)];
  const regions = fuse(nodes, words, 0);
  expect(regions.map(({ label, from, confidence }) => [label, from, confidence])).toEqual([
    ['حفظ', 'fused', 0.98],
    ['&Save', 'fused', expect.closeTo(0.975)],
    ['Print', 'fused', expect.closeTo(0.9)],
    ['Open', 'ocr', expect.closeTo(0.72)],
    ['Open', 'tree', 0.7],
  ]);
  const seenOnly = findRegion(regions, 'open', 0);
  expect([0, 1200].map((now) => approach(seenOnly, now).approach)).toEqual(['handoff', 'reobserve']);
  expect(findRegion(regions, 'save', 1200)).toBeNull();
  expect([0, 1].map((attempt) => afterFailure(attempt, 'it stayed shut').approach)).toEqual([
    'reobserve',
    'handoff',
  ]);
});

it('drops the runs that cannot be in the picture', () => {
  const run = { t: 'a', l: '5', o: 5, w: 9, h: 9 };
  const answer = JSON.stringify({
    text: [run, { ...run, l: -5 }, { ...run, l: 100 }, { ...run, w: 0 }, { ...run, t: 7 }],
  });
  expect(readRuns(answer, { width: 100, height: 100 })).toEqual([
    { text: 'a', box: { left: 5, top: 5, width: 9, height: 9 }, confidence: 0.5 },
  ]);
});

describe('the adapter', () => {
  const api = useLocalApi();
  const peer = useHelperPeer();

  it('invokes the control behind what it sees, also on a scaled display', async () => {
    api().host.screen.toLogical = ({ x, y }) => ({ x: x / 2, y: y / 2 });
    api().provider.chat.always({ json: { text: [{ t: 'Save', l: 100, o: 100, w: 40, h: 20, c: 1 }] } });
    peer().always('uitree', {
      elements: [{ ref: 4, name: 'Save', rect: { x: 300, y: 300, w: 120, h: 60 } }],
    });
    const adapter = visionAdapter();
    expect(await adapter.act({ kind: 'activate', target: 'save' })).toEqual({ execution: 'accepted' });
    expect([lastRegions().map(({ from }) => from), peer().sent('uiact')]).toEqual([['fused'], ['4|invoke|']]);
    expect((await adapter.act({ kind: 'activate', target: 'Quit' })).detail).toContain(
      'can see and reach is "Save"',
    );
  });
});
