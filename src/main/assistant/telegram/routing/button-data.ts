// What a button in the chat carries back when it is pressed: a letter for its action, and the key of what it is about.

const ACTIONS = { d: 'details', s: 'stop', k: 'continue', b: 'custom' } as const;
export type ButtonAction = (typeof ACTIONS)[keyof typeof ACTIONS];

export type PressedButton =
  | { action: ButtonAction; key: string }
  | { action: 'confirm'; key: string; approved: boolean };

const CONFIRM = /^c:([\w-]{1,40}):([yn])$/;
const BUTTON = /^([dskb]):([\w-]{1,40})$/;

export function confirmData(key: string, approved: boolean): string {
  return `c:${key}:${approved ? 'y' : 'n'}`;
}

export function readConfirmData(data: string): { key: string; approved: boolean } | null {
  const [, key, answer] = CONFIRM.exec(data) ?? [];
  return key ? { key, approved: answer === 'y' } : null;
}

export function buttonData(action: ButtonAction, key: string): string {
  const letter = Object.entries(ACTIONS).find(([, name]) => name === action)?.[0];
  return `${letter}:${key}`;
}

export function readButtonData(data: string): PressedButton | null {
  const confirm = readConfirmData(data);
  if (confirm) return { action: 'confirm', ...confirm };
  const [, letter, key] = BUTTON.exec(data) ?? [];
  const action = Object.entries(ACTIONS).find(([name]) => name === letter)?.[1];
  return action && key ? { action, key } : null;
}
