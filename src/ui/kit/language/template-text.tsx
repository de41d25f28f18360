// A translated text with elements in its placeholders: a key cap, a link.
import { Fragment, type ReactNode } from 'react';
import { templateParts } from '../../../shared/language/interface-text.ts';

export function TemplateText({ text, slots }: { text: string; slots: Readonly<Record<string, ReactNode>> }) {
  const fill = (slot: string) => (Object.hasOwn(slots, slot) ? slots[slot] : undefined) ?? `{${slot}}`;
  return templateParts(text).map((part, index) => (
    <Fragment key={index}>{'text' in part ? part.text : fill(part.slot)}</Fragment>
  ));
}
