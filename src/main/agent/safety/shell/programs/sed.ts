// Whether a script for `sed` only works on the lines: others read and write files, or run what they are given.

const ADDRESS = String.raw`(?:\d+(?:~\d+)?|\$|/(?:[^/\\\n]|\\.)+/I?)`;
const SELECTS = String.raw`(?:${ADDRESS}(?:\s*,\s*[+~]?${ADDRESS})?\s*!?\s*)?`;
const SUBSTITUTES = ['/', '|', '#', ',', ':', '@', '!', ';', '_', '%', '~']
  .map((sign) => {
    const part = String.raw`(?:[^\\\n${sign}]|\\[^])*`;
    return String.raw`[sy][${sign}]${part}[${sign}]${part}[${sign}][gpiI\d]*`;
  })
  .join('|');
const TEXT = String.raw`[aic](?:\\\n|\s+|\\)[^\n]*`;
const COMMAND = String.raw`${SELECTS}(?:${SUBSTITUTES}|${TEXT}|[dDpPnNgGhHxq=l]|\{|\})`;
const PLAIN = new RegExp(String.raw`^(?:[\s;]*${COMMAND})+[\s;]*$`);

export function sedOnlyEdits(script: string): boolean {
  return script.length < 2000 && PLAIN.test(script);
}
