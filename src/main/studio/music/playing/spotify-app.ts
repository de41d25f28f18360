// Presses play in the Spotify desktop app, which opens a track without starting it.
import { sleep } from '../../../../shared/basics/time.ts';
import { lettersAndDigits } from '../../../../shared/text/letters.ts';
import { clickRect } from '../../../abilities/desktop/pointer/cursor.ts';
import { mediaControl } from '../../../abilities/desktop/system/media-session.ts';
import { logger } from '../../../core/log/logger.ts';
import { notHere } from '../../../core/machine/capabilities.ts';
import { getUiTree, uiAction, type UiElement } from '../../../core/win32/controls.ts';
import { getForegroundWindow } from '../../../core/win32/focus.ts';
import { lookFor } from './player-state.ts';

const log = logger('song');

const WINDOW_TIMEOUT_MS = 9000;
const WINDOW_POLL_MS = 400;
/** A window comes to the front before it has been drawn. */
const PAINT_MS = 1200;
const LOGGED_NAMES = 40;

const SPOTIFY_PROCESS = /^spotify(?:\.exe)?$/i;
const ROW_ROLE = /button|listitem|link|text|hyperlink/i;

interface PressResult {
  pressed: boolean;
  how: 'invoked' | 'clicked' | 'mediakey' | 'none';
  control?: string;
  why?: string;
}

interface PlayTarget {
  element: UiElement;
  because: string;
}

const notPressed = (why: string): PressResult => ({ pressed: false, how: 'none', why });

function choosePlayTarget(elements: readonly UiElement[], track: string): PlayTarget | null {
  const wanted = lettersAndDigits(track);
  const usable = elements.filter(({ name, disabled }) => name && !disabled);
  const keyOf = ({ name }: UiElement) => lettersAndDigits(name);
  const rules: readonly (readonly [fits: (element: UiElement) => boolean, because: string])[] = [
    [(element) => keyOf(element).startsWith(`play${wanted}`), 'a control named for the track'],
    [
      (element) => /play/i.test(element.name) && keyOf(element).includes(wanted),
      'a play control mentioning the track',
    ],
    [(element) => keyOf(element) === wanted && ROW_ROLE.test(element.role), "the track's own row"],
  ];
  for (const [fits, because] of wanted ? rules : []) {
    const element = usable.find(fits);
    if (element) return { element, because: `${because} ("${element.name}")` };
  }
  const element = usable.find((candidate) => keyOf(candidate) === 'play');
  return element ? { element, because: 'the transport play button (no track-specific control found)' } : null;
}

async function press({ element }: PlayTarget): Promise<PressResult> {
  const { name: control } = element;
  const invoked = await uiAction(element.ref, 'invoke');
  if (invoked.ok && invoked.did !== 'nopattern') return { pressed: true, how: 'invoked', control };
  const rect = invoked.rect ?? element.rect;
  if (!rect || rect.w <= 0 || rect.h <= 0) {
    return notPressed(
      invoked.error ?? 'Windows offered no way to press that control and no rectangle to click',
    );
  }
  const clicked = await clickRect(rect);
  if (clicked.ok) return { pressed: true, how: 'clicked', control };
  return notPressed(clicked.error ?? 'the pointer could not reach the control');
}

async function findTarget(hwnd: number, track: string, signal?: AbortSignal): Promise<PlayTarget | null> {
  let names: string[] = [];
  const target = await lookFor(
    WINDOW_TIMEOUT_MS,
    WINDOW_POLL_MS,
    async () => {
      const tree = await getUiTree(hwnd);
      if (tree.error !== undefined) return null;
      names = tree.elements.map(({ name }) => name);
      return choosePlayTarget(tree.elements, track);
    },
    signal,
  );
  if (!target) log.info(`no play control for "${track}" among: ${names.slice(0, LOGGED_NAMES).join(' | ')}`);
  return target;
}

async function spotifyInFront() {
  const front = await getForegroundWindow().catch(() => null);
  return front && SPOTIFY_PROCESS.test(front.process) ? front : null;
}

/** Never rejects. */
export async function playInSpotifyApp(track: string, signal?: AbortSignal): Promise<PressResult> {
  const missing = notHere('app-control');
  if (missing) return notPressed(missing);
  const front = await lookFor(WINDOW_TIMEOUT_MS, WINDOW_POLL_MS, spotifyInFront, signal);
  if (signal?.aborted) return notPressed('cancelled');
  if (!front) return notPressed('the Spotify window did not come to the front');
  await sleep(PAINT_MS, signal).catch(() => {});
  if (signal?.aborted) return notPressed('cancelled');

  const target = await findTarget(front.hwnd, track, signal);
  if (signal?.aborted) return notPressed('cancelled');
  if (target) {
    const result = await press(target);
    const outcome = result.pressed ? `play was ${result.how}` : 'play could not be pressed';
    log.info(`spotify app: ${outcome} — ${target.because}${result.why ? ` (${result.why})` : ''}`);
    return result;
  }
  const { ok } = await mediaControl('play');
  return ok
    ? { pressed: true, how: 'mediakey', control: 'the play/pause key' }
    : notPressed('could not find a play control in the Spotify window');
}
