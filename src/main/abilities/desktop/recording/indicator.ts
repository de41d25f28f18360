// The "Recording" pill at the top of the screen. It is left out of captures, and a click on it stops the recording.
import type { Display } from '../../../../platform/screen.ts';
import type { AppWindow } from '../../../../platform/windows.ts';
import { logger } from '../../../core/log/logger.ts';
import { createFloatingWindow, whenLoaded } from '../../../shell/panels/floating/floating-window.ts';

const SIZE = { width: 196, height: 30 };
const GAP_ABOVE_PX = 10;
const INDICATOR_COLOURS = { graphite: '#1d2023', chalk: '#eef0ea', dorvanePink: '#ff4f8b' };

/** The page has no bridge, so the click is awaited in it. */
const AWAIT_CLICK = `new Promise((resolve) => addEventListener('click', () => resolve(true)))`;

function indicatorHtml(startedAt: number): string {
  const { graphite, chalk, dorvanePink } = INDICATOR_COLOURS;
  return `<!doctype html><meta charset="utf-8"><title>Dorvane recording</title>
<style>
  html, body { margin: 0; height: 100%; background: transparent; overflow: hidden; }
  button {
    display: flex; align-items: center; gap: 8px; width: 100%; height: 100%; padding: 0 14px; border: 0;
    border-radius: 999px; background: ${graphite}; color: ${chalk}; cursor: pointer; user-select: none; outline: none;
    font: 600 12px Figtree, 'Segoe UI', system-ui, sans-serif; font-variant-numeric: tabular-nums;
  }
  .dot { flex: none; width: 8px; height: 8px; border-radius: 50%; background: ${dorvanePink}; animation: pulse 1.6s infinite; }
  .stop { margin-left: auto; opacity: 0.75; }
  button:hover .stop { opacity: 1; }
  @keyframes pulse { 50% { opacity: 0.35; } }
  @media (prefers-reduced-motion: reduce) { .dot { animation: none; } }
</style>
<button title="Stop recording and save the file">
  <span class="dot"></span>Recording<span id="elapsed">0:00</span><span class="stop">Stop</span>
</button>
<script>
  setInterval(() => {
    const seconds = Math.max(0, Math.floor((Date.now() - ${startedAt}) / 1000));
    document.getElementById('elapsed').textContent = Math.floor(seconds / 60) + ':' + String(seconds % 60).padStart(2, '0');
  }, 500);
</script>`;
}

/** Undefined when it cannot be shown; the recording goes on without it. */
export function showIndicator(
  { workArea }: Display,
  startedAt: number,
  onStop: () => void,
): AppWindow | undefined {
  try {
    const x = Math.round(workArea.x + (workArea.width - SIZE.width) / 2);
    const indicator = createFloatingWindow({
      name: 'recording-indicator',
      html: indicatorHtml(startedAt),
      bounds: { x, y: workArea.y + GAP_ABOVE_PX, ...SIZE },
      focusable: false,
      excludeFromCapture: true,
    });
    whenLoaded(indicator, () => {
      indicator.show();
      indicator.evaluate(AWAIT_CLICK).then(
        (clicked) => clicked === true && onStop(),
        () => {},
      );
    });
    return indicator;
  } catch (error) {
    logger('recorder').warn('could not show the recording indicator:', error);
    return undefined;
  }
}
