// Chinese, Japanese and Korean input methods switch on and off with Ctrl+Space.

export function clashesWithIme(chord: string): boolean {
  return chord.toLowerCase().replace(/\s/g, '') === 'ctrl+space';
}
