// The keys for what is listened to: a song that plays, and text that is read aloud.
import { HotkeyRow } from './hotkey-row.tsx';

export function ListeningShortcuts() {
  return (
    <>
      <HotkeyRow
        field="songHotkey"
        title="What song is this"
        description="Hold it and say, or hum, what you're after."
      />
      <HotkeyRow
        field="readHotkey"
        title="Read aloud"
        description="Reads a book, a PDF or your selection aloud, on this computer. Press again to pause."
      />
    </>
  );
}
