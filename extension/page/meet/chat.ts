// The chat of a Google Meet call. This is the only place that presses or types anything there.
import { isTextField } from '../elements/naming.ts';
import { fillText, isLocked, writeInEditor } from '../acting/typing.ts';
import { textOf } from '../elements/drawn-text.ts';
import { findShown } from '../elements/known-elements.ts';
import { MEET } from './meet-elements.ts';

function messageField(): HTMLElement {
  const field = findShown(MEET.message);
  if (!field) throw new Error("the call's chat is not open");
  return field;
}

export function meetChatIsOpen(): boolean {
  return findShown(MEET.message) !== undefined;
}

/** Opens it, or closes it again. */
export function meetToggleChat(): void {
  const button = findShown(MEET.chat);
  if (!button) throw new Error('this call has no chat');
  button.click();
}

function written(field: HTMLElement): string {
  return (isTextField(field) ? field.value : textOf(field)).trim();
}

export function meetWriteMessage(text: string): void {
  const field = messageField();
  if (written(field)) throw new Error('the user is writing in the chat');
  if (isLocked(field)) throw new Error('this call does not let the user write in its chat');
  if (isTextField(field)) fillText(field, text);
  else writeInEditor(field, text, { replace: true });
}

/** False while the button does not take a press yet. */
export function meetSendMessage(): boolean {
  const button = findShown(MEET.send);
  if (!button || isLocked(button)) return false;
  button.click();
  return true;
}

/** Meet empties the field once the message is on its way. */
export function meetMessageIsSent(): boolean {
  return !written(messageField());
}
