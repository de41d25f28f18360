// The controls of a chat window as its reading sees them, and what becomes of them.
import type { ScreenBox } from '../../../../shared/focus/focus-context.ts';
import type { UiElement } from '../../../core/win32/controls.ts';

/** A control that takes up room in the window. */
export interface ChatElement extends Pick<UiElement, 'ref' | 'role' | 'name' | 'value'> {
  rect: ScreenBox;
}

export interface ChatMessage {
  /** The element that it starts at. */
  ref: number;
  /** The user sent it. */
  out: boolean;
  /** "you" for the user's own. */
  from: string;
  text: string;
  time?: string;
  status?: string;
}

export const right = ({ rect }: ChatElement): number => rect.x + rect.w;
export const bottom = ({ rect }: ChatElement): number => rect.y + rect.h;

/** The parts of a compound name, such as "Maya, See you there, 9:41". */
export function partsOf(name: string): string[] {
  return name
    .split(/\r?\n|,\s+(?=\S)|\s+·\s+/)
    .map((part) => part.trim())
    .filter(Boolean);
}
