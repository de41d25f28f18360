// What a recording shows: the screen under the pointer, or one app's window.
import { platform } from '../../../../platform/current.ts';
import type { Display } from '../../../../platform/screen.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { findWindow } from '../apps/windows.ts';
import { displayUnderPointer, screenSourceOf } from '../screen/capture.ts';

export interface RecordingSource {
  /** The runtime's name for it. */
  id: string;
  label: string;
  /** Sets the largest size of the video, and shows the indicator. */
  display: Display;
  window: boolean;
}

type Choice = RecordingSource | { error: string };

async function chooseWindow(app: string): Promise<Choice> {
  const { window } = await findWindow(app);
  if (!window)
    return { error: `"${app}" has no window open to record — open it first, or record the whole screen` };
  const sources = await platform().screen.captureSources(['window']);
  const source =
    sources.find(({ id }) => id.startsWith(`window:${window.hwnd}:`)) ??
    sources.find(({ name }) => window.title && name.toLowerCase() === window.title.toLowerCase());
  if (!source) return { error: `the window "${window.title || app}" is not offered for capture by Windows` };
  return {
    id: source.id,
    label: `${window.process || app}'s window`,
    display: displayUnderPointer(),
    window: true,
  };
}

async function chooseScreen(): Promise<Choice> {
  const display = displayUnderPointer();
  const source = await screenSourceOf(display);
  if (!source) return { error: 'Windows offered no screen to capture' };
  const label = platform().screen.displays().length > 1 ? 'the screen the pointer is on' : 'the whole screen';
  return { id: source.id, label, display, window: false };
}

export function chooseSource(app: string): Promise<Choice> {
  return (app ? chooseWindow(app) : chooseScreen()).catch((error: unknown) => ({
    error: `Windows would not list what can be captured — ${errorMessage(error)}`,
  }));
}
