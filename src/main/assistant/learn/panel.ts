// The small window of a session: a bar while it records, and the whole review afterwards.
import { platform } from '../../../platform/current.ts';
import type { LearnState } from '../../../shared/agent/skills/learn-session.ts';
import type { Rect } from '../../../shared/geometry/rect.ts';
import { wordedBy } from '../../core/store/interface-words.ts';
import { createFloatingWindow, SingleWindow } from '../../shell/panels/floating/floating-window.ts';

const inWords = wordedBy({ 'Learn my job': 'تعلّم عملي' });

const BAR = { width: 248, height: 52 };
const REVIEW = { width: 680, height: 720 };
const MARGIN = 24;
/** Left free around the review on a small screen. */
const ROOM = 32;

function boundsFor(reviewing: boolean): Rect {
  const { workArea } = platform().screen.primaryDisplay();
  const { width, height } = reviewing
    ? {
        width: Math.min(REVIEW.width, workArea.width - ROOM),
        height: Math.min(REVIEW.height, workArea.height - ROOM),
      }
    : BAR;
  return { x: workArea.x + workArea.width - width - MARGIN, y: workArea.y + MARGIN, width, height };
}

const panel = new SingleWindow(() =>
  createFloatingWindow({
    name: 'learn',
    title: inWords('Learn my job'),
    route: '/learn',
    bounds: boundsFor(false),
    focusable: false,
    movable: true,
    excludeFromCapture: true,
  }),
);

/** It is there from the start of a session until its review ends. */
export function showLearnPanel({ running, reviewing }: LearnState): void {
  if (!running && !reviewing) return panel.get()?.close();
  const open = panel.ensure();
  open.setBounds(boundsFor(reviewing));
  // Only the review has something to type into.
  open.setFocusable(reviewing);
  if (!open.isVisible()) open.show();
}
