// The code that names a Google Meet call, as in "abc-defg-hij".

export const MEET_CODE = /\b[a-z]{3}-[a-z]{4}-[a-z]{3}\b/;

export function meetCodeOf(text: string | null | undefined): string | null {
  return MEET_CODE.exec(text?.toLowerCase() ?? '')?.[0] ?? null;
}
