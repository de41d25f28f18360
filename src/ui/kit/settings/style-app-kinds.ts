// The kinds of application that each have a writing style of their own, and the styles.
import type { AppContext, StyleTone } from '../../../shared/data/transcript.ts';
import { phrase } from '../language/phrase.ts';

export const styleAppKinds: readonly { kind: AppContext; title: string }[] = [
  { kind: 'personal', title: phrase('Messaging') },
  { kind: 'work', title: phrase('Editors, terminals and notes') },
  { kind: 'email', title: phrase('Email') },
  { kind: 'other', title: phrase('Everywhere else') },
];

export const STYLE_NAMES: Readonly<Record<StyleTone, string>> = {
  formal: phrase('Formal'),
  casual: phrase('Casual'),
  very_casual: phrase('Very casual'),
  excited: phrase('Excited'),
};
