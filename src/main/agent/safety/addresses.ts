// Tells addresses from the names of programs and the paths of files, which Windows would start just as readily.
import { mayActWhenOpened } from '../../../shared/agent/safety/press.ts';
import { toText, type UnknownRecord } from '../../../shared/basics/records.ts';

/** Two characters at least, so that a drive letter does not count. */
export const SCHEME_TARGET = /^([a-z][a-z\d+.-]+):/i;
const HOST_NAME = /^[a-z\d-]+(?:\.[a-z\d-]+)+(?=$|[/?#])/i;
const HOST_WITH_PORT = /^(?:localhost|[a-z\d-]+(?:\.[a-z\d-]+)+):\d+(?:$|[/?#])/i;
/** "notepad.exe" has the shape of a host name. */
const FILE_NAME =
  /\.(?:exe|bat|cmd|msc|cpl|lnk|url|msi|scr|pif|hta|jar|reg|ps1|vbs|vbe|js|jse|wsf|appref-ms|txt|pdf|html?|docx?|xlsx?|pptx?)$/i;
/** What other links set off depends on the program behind them, and some run what they are given. */
const HARMLESS_SCHEMES = ['http', 'https', 'mailto', 'ms-settings', 'spotify'];
/** These name things on this computer: "shell:" reaches every folder and every installed app. */
const LOCAL_SCHEMES = ['file', 'shell'];

/** Whether opening this can do no more than show something. False for a path. */
export function opensHarmlessly(text: string, acts?: unknown): boolean {
  const scheme = SCHEME_TARGET.exec(asLink(text.trim()) ?? '')?.[1];
  return (
    scheme !== undefined &&
    HARMLESS_SCHEMES.includes(scheme.toLowerCase()) &&
    !asksByAddress({ url: text, acts })
  );
}

/** For a tool that opens the web address in `url`. `acts` is null once a reader has found that it only shows something. */
export const asksByAddress = ({ url, acts }: UnknownRecord): boolean =>
  acts !== null && mayActWhenOpened(toText(url));

/** Whether `app.open` hands the name to Windows as it is. A drive letter counts as a scheme here. */
export function isAddress(name: string): boolean {
  return /^(?:[a-z][a-z\d+.-]*:|www\.)/i.test(name) || HOST_NAME.test(name);
}

/** A web address or an app's link, with its scheme spelt out; null for a path, a local address or a program. */
export function asLink(text: string): string | null {
  if (HOST_WITH_PORT.test(text)) return `http://${text}`;
  const scheme = SCHEME_TARGET.exec(text)?.[1];
  if (scheme) return LOCAL_SCHEMES.includes(scheme.toLowerCase()) ? null : text;
  const host = HOST_NAME.exec(text)?.[0];
  return host && !FILE_NAME.test(host) ? `https://${text}` : null;
}
