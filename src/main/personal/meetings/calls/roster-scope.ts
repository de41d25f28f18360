// Who is in a call is read from that call's own window alone: never from the whole desktop, never from a picture of it.

const NO_WINDOW = 0;

const REFUSALS = {
  'no meeting is being recorded': 'Nothing is being recorded, so nothing was read.',
  'no window handle': 'Dorvane could not find the meeting window, so it did not read who is in the call.',
} as const;

type Refusal = keyof typeof REFUSALS;

export type RosterScope =
  | { ok: true; hwnd: number }
  | { ok: false; hwnd: typeof NO_WINDOW; refusal: Refusal };

export function rosterScope(hwnd: number | null, recording: boolean): RosterScope {
  const refuse = (refusal: Refusal) => ({ ok: false, hwnd: NO_WINDOW, refusal }) as const;
  if (!recording) return refuse('no meeting is being recorded');
  return hwnd !== null && Number.isFinite(hwnd) && hwnd > 0 ? { ok: true, hwnd } : refuse('no window handle');
}

export function refusalMessage(refusal: Refusal): string {
  return REFUSALS[refusal];
}
