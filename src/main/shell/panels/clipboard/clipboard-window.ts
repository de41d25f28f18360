// The window that lists recent dictations, and remembers where the user was typing before it opened.
import { platform } from '../../../../platform/current.ts';
import type { Timer } from '../../../../shared/basics/time.ts';
import type { Rect } from '../../../../shared/geometry/rect.ts';
import type { ClipboardEntry } from '../../../../shared/panels/clipboard.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { push } from '../../../core/bridge/push.ts';
import { readData } from '../../../core/store/data/data-file.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { createFloatingWindow, SingleWindow } from '../floating/floating-window.ts';
import { fadeInWindow, revealInactive } from '../floating/opacity.ts';
import { panelHeight, workAreaNear } from '../floating/work-area.ts';

const ROUTE = '/clipboard';
const WIDTH = 420;
const LEAST_HEIGHT = 240;
const MOST_HEIGHT = 520;
const TOP_SHARE = 0.22;
const LEAST_TOP = 16;
const MOST_ENTRIES = 60;
const NOTICE_SHOW_MS = 4500;

type PasteTarget = { hwnd: number } | null;

let pasteTarget: PasteTarget = null;
let noticeTimer: Timer | undefined;

export function setClipboardTarget(target: PasteTarget): void {
  pasteTarget = target;
}

export function clipboardTarget(): PasteTarget {
  return pasteTarget;
}

function placement(wantedHeight: number): Rect {
  const area = workAreaNear(platform().screen.pointer());
  return {
    x: Math.round(area.x + (area.width - WIDTH) / 2),
    y: Math.round(area.y + Math.max(LEAST_TOP, area.height * TOP_SHARE)),
    width: WIDTH,
    height: panelHeight(wantedHeight, LEAST_HEIGHT, MOST_HEIGHT, area),
  };
}

const panel = new SingleWindow(() => {
  const bounds = placement(MOST_HEIGHT);
  const created = createFloatingWindow({ name: 'clipboard', route: ROUTE, bounds, focusable: true });
  created.on('blur', hideClipboard);
  return created;
});

const createClipboardWindow = panel.ensure;
const getClipboardWindow = panel.get;
export const isClipboardOpen = panel.isVisible;

export function showClipboard(): void {
  clearTimeout(noticeTimer);
  const target = createClipboardWindow();
  if (target.isCrashed()) target.load({ route: ROUTE });
  target.setBounds(placement(target.bounds().height));
  target.bringForward();
  fadeInWindow(target);
  push(target, 'clipboard:opened');
}

/**
 * Brings the window back for a moment, so that the notice of a failed paste is seen. The focus stays in the
 * user's program, where Ctrl+V is about to be pressed.
 */
export function showClipboardNotice(failedTarget: PasteTarget): void {
  const target = getClipboardWindow();
  if (!target || target.isVisible()) return;
  pasteTarget = failedTarget;
  revealInactive(target);
  clearTimeout(noticeTimer);
  noticeTimer = setTimeout(() => target.isFocused() || hideClipboard(), NOTICE_SHOW_MS).unref();
}

export function hideClipboard(): void {
  if (!isClipboardOpen()) return;
  pasteTarget = null;
  getClipboardWindow()?.hide();
}

export function setClipboardHeight(height: number): void {
  const target = getClipboardWindow();
  const wanted = placement(height);
  if (target && wanted.height !== target.bounds().height) target.setBounds(wanted);
}

export function clipboardEntries(): ClipboardEntry[] {
  if (!getSettings().transcriptClipboard) return [];
  return readData()
    .transcripts.slice(0, MOST_ENTRIES)
    .map(({ id, correctedText, rawText, timestamp }) => ({
      id,
      text: correctedText || rawText,
      timestamp,
      // A correction may have changed it.
      wordCount: splitWords(correctedText).length,
    }))
    .filter(({ text }) => text.trim());
}
