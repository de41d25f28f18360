// The keys for what is listened to: reading aloud.
import { HotkeyRow } from './hotkey-row.tsx';

export function ListeningShortcuts() {
  return (
    <HotkeyRow
      field="readHotkey"
      title="Read aloud"
      description="Reads a book, a PDF or your selection aloud, on this computer. Press again to pause."
    />
  );
}
