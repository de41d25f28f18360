// Notices as small windows of our own, at the side of the screen. The Chromium host shows all of its notices so, since
// the browser would head them with the address of a page; elsewhere it is the way out where the system shows none.
import { EARCONS, earconGain, scaledPeak, SOUND_DEFAULTS } from '../shared/audio/earcons.ts';
import { errorMessage } from '../shared/basics/errors.ts';
import { asNumber } from '../shared/basics/records.ts';
import { SECOND_MS } from '../shared/basics/time.ts';
import { ownDirection } from '../shared/language/direction.ts';
import { type Direction, physicalSide } from '../shared/language/interface-text.ts';
import { escapeXml } from '../shared/text/escape-xml.ts';
import type { Notice } from './notifications.ts';
import type { Screen } from './screen.ts';
import type { AppWindow, WindowOptions } from './windows.ts';

const GRAPHITE = '#1d2023';
const WIDTH = 360;
/** Until its text is measured. */
const FIRST_HEIGHT = 100;
const GAP = 12;
/**
 * A notice that stays must not cover what sends a message. The highest box for one, the agent's, reaches 214 px above the
 * lower edge with three lines in it, and whatever lies higher can be scrolled from under the notice.
 */
const ABOVE_CORNER = 220;
const PASSES_AFTER_MS = 8 * SECOND_MS;

const STYLE = `
  * { box-sizing: border-box; margin: 0; }
  body { overflow: hidden; background: ${GRAPHITE}; color: #eef0ea; font: 14px/1.45 Inter, system-ui, sans-serif;
    user-select: none; cursor: default; }
  main { display: grid; grid-template-columns: 1fr auto; gap: 4px 12px; padding: 12px 16px 16px;
    overflow-wrap: anywhere; }
  small { justify-self: start; color: #45d7a2; font-size: 12px; }
  button { padding: 0 4px; border: 0; background: none; color: inherit; font: inherit; }
  h1, p { grid-column: 1 / -1; font-size: 14px; }`;

/** Plays the notice's sound, and resolves with whether it was pressed or closed. */
const ANSWER = `(tones) => {
  const context = tones.length > 0 ? new AudioContext() : undefined;
  let at = context?.currentTime ?? 0;
  for (const { type, from, seconds, peak } of tones) {
    const pitch = new OscillatorNode(context, { type, frequency: from });
    const volume = new GainNode(context, { gain: 0 });
    volume.gain.setValueAtTime(0, at).linearRampToValueAtTime(peak, at + 0.012).linearRampToValueAtTime(0, at + seconds);
    pitch.connect(volume).connect(context.destination);
    pitch.start(at);
    pitch.stop((at += seconds));
  }
  return new Promise((resolve) =>
    document.addEventListener('click', ({ target }) => resolve(target.closest('button') === null)));
}`;

function tonesOf({ silent = false }: Notice) {
  const gain = silent ? 0 : earconGain('wake', SOUND_DEFAULTS);
  const heard = gain > 0 ? EARCONS.wake : [];
  return heard.map((tone) => ({
    type: tone.type,
    from: tone.from,
    seconds: tone.durationMs / SECOND_MS,
    peak: scaledPeak(tone, gain),
  }));
}

function pageOf({ title, body }: Notice): string {
  return `<!doctype html><meta charset="utf-8"><title>Dorvane</title><style>${STYLE}</style>
    <main role="alert" dir="auto"><small dir="ltr">Dorvane</small><button>✕</button>
    <h1>${escapeXml(title)}</h1><p dir="auto">${escapeXml(ownDirection(body))}</p></main>`;
}

export class NoticeCards {
  readonly #createWindow: (options: WindowOptions) => AppWindow;
  readonly #screen: Screen;
  /** The newest comes last, and stands lowest. */
  readonly #open: AppWindow[] = [];
  #direction: () => Direction = () => 'ltr';

  constructor(createWindow: (options: WindowOptions) => AppWindow, screen: Screen) {
    this.#createWindow = createWindow;
    this.#screen = screen;
  }

  followDirection(direction: () => Direction): void {
    this.#direction = direction;
  }

  show(notice: Notice): () => void {
    const bounds = { width: WIDTH, height: FIRST_HEIGHT };
    const card = this.#createWindow({
      name: 'notice',
      kind: 'alert',
      focusable: false,
      backgroundColor: GRAPHITE,
      bounds,
      bridge: false,
    });
    this.#open.push(card);
    card.on('closed', () => {
      this.#open.splice(this.#open.indexOf(card), 1);
      this.#arrange();
    });
    card.load({ html: pageOf(notice) });
    this.#converse(card, notice)
      .catch((error: unknown) => {
        if (!card.isClosed()) console.warn(`[notices] a notice was lost: ${errorMessage(error)}`);
      })
      .finally(() => card.close());
    return () => card.close();
  }

  async #converse(card: AppWindow, notice: Notice): Promise<void> {
    const height = asNumber(await card.evaluate(`document.querySelector('main').offsetHeight`));
    card.setBounds({ height });
    this.#arrange();
    card.showOnAllDesktops?.();
    card.show();
    if (!notice.staysUntilAnswered) setTimeout(() => card.close(), PASSES_AFTER_MS).unref();
    const isPressed = await card.evaluate(`(${ANSWER})(${JSON.stringify(tonesOf(notice))})`);
    if (isPressed === true) notice.onClick?.();
  }

  #arrange(): void {
    const { x, y, width, height } = this.#screen.primaryDisplay().workArea;
    const isRight = physicalSide('end', this.#direction()) === 'right';
    const left = isRight ? x + width - WIDTH - GAP : x + GAP;
    let bottom = y + height - ABOVE_CORNER;
    for (const card of this.#open.toReversed()) {
      const top = Math.max(y, bottom - card.bounds().height);
      card.setBounds({ x: left, y: top });
      bottom = top - GAP;
    }
  }
}
