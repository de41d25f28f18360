// What the passes over text load ahead of their first use, and the grammar checker's end.
export { warmEmojiNames } from './format/emoji-names.ts';
export { shutdownLocalCorrect } from './grammar/local-correct.ts';
export { warmWords } from './words/warm.ts';
