// The clipboard's text, as far as the agent and its cards may know it.
import { platform } from '../../../platform/current.ts';

/** How password managers mark what they copy: for the histories of Windows, of KDE and of macOS. */
const MARKED_SECRET =
  /ExcludeClipboardContentFromMonitorProcessing|CanIncludeInClipboardHistory|Clipboard Viewer Ignore|passwordManagerHint|nspasteboard\.ConcealedType/i;

/** Null where a password manager has marked it as secret, which is then not read at all. */
export async function clipboardText(): Promise<string | null> {
  const { clipboard } = platform();
  const formats = await clipboard.formats();
  return formats.some((format) => MARKED_SECRET.test(format)) ? null : clipboard.readText();
}
