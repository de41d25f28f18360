// What is open and who listens, on Windows. Null where that cannot be said, which is also so off Windows.
import { asRecord, asString, isFiniteNumber } from '../../../shared/basics/records.ts';
import { query } from './helper.ts';
import { readList, readTexts } from './replies.ts';

export interface OpenWindow {
  hwnd: number;
  title: string;
  /** The program's name without ".exe"; empty when it is not known. */
  process: string;
}

/** Front to back, minimised ones too. */
export async function openWindows(): Promise<OpenWindow[] | null> {
  const reply = await query('windows');
  if (!reply || reply.error || reply.windows === undefined) return null;
  return readList(reply.windows).flatMap((value) => {
    const { hwnd, title, process } = asRecord(value);
    return isFiniteNumber(hwnd) ? [{ hwnd, title: asString(title), process: asString(process) }] : [];
  });
}

/** The programs that use the microphone now. */
export async function microphoneUsers(): Promise<string[] | null> {
  const reply = await query('microphone');
  return reply && !reply.error && reply.programs !== undefined ? readTexts(reply.programs) : null;
}
