// The keys for what is listened to: a song that plays, and text that is read aloud.
import { HotkeyRow } from './hotkey-row.tsx';

export function ListeningShortcuts() {
  return (
    <>
      <HotkeyRow
        field="songHotkey"
        description="Press it while a song plays, and Dorvane names it. Press again to stop."
      />
      <HotkeyRow
        field="readHotkey"
        description="Reads a book, a PDF or your selection aloud, on this computer. Press again to pause."
      />
    </>
  );
}
