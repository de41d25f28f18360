import { expect, test } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { GARBLED } from '../../../../test/support/helper-peer/helper-peer.ts';
import { useHelperPeer } from '../../../../test/support/helper-peer/use-helper-peer.ts';
import { readSelectionForQuillet } from './quillet-selection.ts';

const host = useFakeHost();
const peer = useHelperPeer();

test.each([
  {
    name: 'read from the editor',
    read: { ok: true, text: 'sum(a, b)' },
    copied: 'other',
    selection: 'sum(a, b)',
  },
  { name: 'read as blank', read: { ok: true, text: ' ' }, copied: 'other', selection: '' },
  { name: 'copied', read: GARBLED, copied: 'one\ntwo\n', selection: 'one\ntwo\n' },
  { name: "the editor's copy of the current line", read: GARBLED, copied: 'one\r\n', selection: '' },
])('a selection that is $name', async ({ read, copied, selection }) => {
  peer().always('seltext', read);
  peer().always('copy', () =>
    host()
      .clipboard.writeText(copied)
      .then(() => ({ ok: true })),
  );
  expect(await readSelectionForQuillet()).toBe(selection);
});
