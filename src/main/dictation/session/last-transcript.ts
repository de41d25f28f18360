// The last text that was delivered, for the menus' "Copy last transcript".
import { refreshTrayMenu } from '../../shell/menus/tray.ts';
import { dictationState } from './state.ts';

export function rememberLastTranscript(text: string): void {
  const trimmed = text.trim();
  if (!trimmed) return;
  const isFirst = dictationState.lastTranscript === '';
  dictationState.lastTranscript = trimmed;
  if (isFirst) refreshTrayMenu();
}
