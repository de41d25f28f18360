// What a PowerShell was asked to run.

/** The script behind "-EncodedCommand", which ends a call of PowerShell. */
export function encodedCommand(args: readonly string[]): string {
  return Buffer.from(args.at(-1) ?? '', 'base64').toString('utf16le');
}
