// Cuts a command line into its simple commands.

const PIECE = /"[^"]*"|'[^']*'|[^]/g;

/** Cut at ; | & and line ends outside quotes. Empty when a quote is left open. */
export function segments(command: string): string[] {
  const found = [''];
  for (const [piece] of command.matchAll(PIECE)) {
    if (piece === '"' || piece === "'") return [];
    if (/^[;|&\r\n]$/.test(piece)) found.push('');
    else found[found.length - 1] += piece;
  }
  return found.map((segment) => segment.trim()).filter(Boolean);
}
