// What a card or a bar says of finished work covers what lies beneath it, so it steps aside once it has been read.
import { useState } from 'react';
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { useSignalAfter } from './use-timers.ts';

/** Until somebody has noticed it. */
const NOTICED_MS = 8 * SECOND_MS;
const PER_CHAR_MS = 60;

/**
 * True once `text` has been in view for as long as it takes to read. Pass the empty text for what does not step aside: work
 * that goes on, and what waits for an answer. While `isHeld` nothing is counted.
 */
export function useWasRead(text: string, { chars = text.length, isHeld = false } = {}): boolean {
  const [read, setRead] = useState('');
  const isRead = text !== '' && text === read;
  useSignalAfter(!isRead && !isHeld && text, NOTICED_MS + chars * PER_CHAR_MS, () => setRead(text));
  return isRead;
}
