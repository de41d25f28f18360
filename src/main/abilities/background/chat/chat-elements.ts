// The controls of a chat window as its reading sees them, and what becomes of them.
import type { ChatMessage } from '../../../../shared/chats/sent-check.ts';
import type { ScreenBox } from '../../../../shared/focus/focus-context.ts';
import type { UiElement } from '../../../core/win32/controls.ts';

/** A control that takes up room in the window. */
export interface ChatElement extends Pick<UiElement, 'ref' | 'role' | 'name' | 'value'> {
  rect: ScreenBox;
}

export interface ElementMessage extends ChatMessage {
  /** The element that it starts at. */
  ref: number;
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
