import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useHelperPeer } from '../../../../../test/support/helper-peer/use-helper-peer.ts';
import { NOTEPAD } from '../../../../../test/support/helper-peer/usual-replies.ts';
import { useLocalApi } from '../../../../../test/support/local-api/use-local-api.ts';
import { asRecord } from '../../../../shared/basics/records.ts';
import { fillPlaceholders, readSayable } from '../../../../shared/language/said.ts';
import { centreOf } from '../../../../shared/geometry/rect.ts';
import { GroqAuthError } from '../../../core/routes/retry-rules.ts';
import { stopTranscription } from '../../../speech/transcription/register.ts';
import { getFixChipWindow, isFixChipVisible } from './chip-window.ts';
import { correctLongSelection, splitForFix } from './pieces.ts';
import { dismissFixChip, dismissUnlessOnChip, fixFromHotkey, offerFix, runFix } from './selection-fix.ts';

const api = useLocalApi();
const peer = useHelperPeer();

const SENTENCE = 'The reports was sent to the office.';
const corrected = (text: string) => text.replaceAll('reports was', 'reports were');
const sentText = (user: string) => /<<<([^]*)>>>/.exec(user)![1]!;

/** About 20,000 characters, with no paragraph like another. */
const LONG = Array.from(
  { length: 290 },
  (_, index) => `The reports was sent to office ${index + 100}, and ${index + 500} people read them there.`,
).join('\n\n');

let selected: string;
let pasted: string[];

beforeEach(() => {
  pasted = [];
  selected = SENTENCE;
  peer().always('seltext', () => ({ ok: true, ...NOTEPAD, text: selected }));
  peer().always('pasteinto', async () => {
    pasted.push(await api().host.clipboard.readText());
    selected = '';
    return { ok: true };
  });
  api().provider.chat.always(({ user }) => corrected(sentText(user)));
});
afterEach(async () => {
  dismissFixChip();
  await stopTranscription();
});

const states = () => api().host.windows.named('fix')?.payloads('fix:state') ?? [];
const lastState = () => vi.waitUntil(() => states().at(-1));
const lastWords = async () => fillPlaceholders(readSayable(asRecord(await lastState()).message));

it('offers the chip on a right-click, and fixes the selection when it is clicked', async () => {
  selected = 'too short';
  await offerFix({ x: 800, y: 300 });
  expect(isFixChipVisible()).toBe(false);

  selected = ` ${SENTENCE}\n`;
  await offerFix({ x: 800, y: 300 });
  const bounds = getFixChipWindow()!.bounds();
  expect(bounds).toEqual({ x: 440, y: 312, width: 264, height: 56 });
  dismissUnlessOnChip(centreOf(bounds));
  await runFix();
  expect(pasted).toEqual([` ${corrected(SENTENCE)}\n`]);
  expect(peer().sent('keys')).toEqual([expect.stringContaining('escape')]);
  expect(await lastWords()).toBe('Fixed');

  // The old selection is gone: the key must not paste its correction again.
  await fixFromHotkey();
  expect([pasted.length, await lastWords()]).toEqual([1, 'Nothing selected']);
});

it('goes to the right of the menu at the left edge, and hides at a click elsewhere', async () => {
  await offerFix({ x: 100, y: 300 });
  expect(getFixChipWindow()!.bounds().x).toBe(400);
  dismissUnlessOnChip({ x: 100, y: 300 });
  await runFix();
  expect([isFixChipVisible(), pasted]).toEqual([false, []]);
});

it('keeps every piece of a long text, and its breaks, in order when one piece fails', async () => {
  const pieces = splitForFix(LONG);
  expect([LONG.length > 20_000, pieces.length]).toEqual([true, 4]);
  selected = LONG;
  api().provider.chat.always(({ user }) => {
    const text = sentText(user);
    // The first piece is the last to answer.
    return text === pieces[1]!.trim()
      ? { status: 400 }
      : { text: corrected(text), delayMs: LONG.startsWith(text) ? 200 : 0 };
  });
  await fixFromHotkey();
  expect(pasted).toEqual([pieces.map((piece, index) => (index === 1 ? piece : corrected(piece))).join('')]);
  expect(states()).toContainEqual({ phase: 'working', chars: LONG.length, progress: { done: 4, total: 4 } });
  expect(peer().sent('keys')).toEqual([]);
});

it.each<[string, () => unknown]>([
  ['Only 5 characters', () => (selected = 'short')],
  ['Too long — 200,001 characters', () => (selected = 'x'.repeat(200_001))],
  ['Already fine', () => (selected = corrected(SENTENCE))],
  ['Could not fix that', () => ((selected = LONG), api().provider.chat.always({ status: 400 }))],
  ['Not replaced — copied', () => peer().always('pasteinto', { ok: true })],
])('says "%s"', async (message, arrange) => {
  arrange();
  await fixFromHotkey();
  expect([await lastWords(), pasted]).toEqual([message, []]);
});

it('ends a long fix as soon as the sign-in is refused', async () => {
  const correct = vi.fn(() => Promise.reject(new GroqAuthError('signed out')));
  await expect(correctLongSelection(LONG, correct, () => {})).rejects.toThrow('signed out');
  expect(correct).toHaveBeenCalledTimes(3);
});

it('cuts one long paragraph at its sentences', () => {
  const paragraph = `${SENTENCE} `.repeat(280);
  expect(splitForFix(paragraph.slice(0, 7000))).toHaveLength(1);
  expect(splitForFix(paragraph)).toHaveLength(2);
  expect(splitForFix(paragraph).join('')).toBe(paragraph);
});
