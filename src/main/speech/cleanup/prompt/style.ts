// How a dictation should read in the application that it is going into: its tone and its format.
import { oneOf } from '../../../../shared/basics/records.ts';
import type { AppContext, StyleTone } from '../../../../shared/data/transcript.ts';
import type { FocusContext } from '../../../../shared/focus/focus-context.ts';
import type { Settings } from '../../../../shared/settings/settings.ts';
import { FORMAT_MODES, type FormatMode, type SurfaceKind } from '../../../../shared/text/format-mode.ts';
import { lettersAndDigits } from '../../../../shared/text/letters.ts';
import { wholeWords } from '../../../../shared/text/phrases.ts';

/** A shorter name would be found inside too many others. */
const MIN_NAME_CHARS = 3;

const CONTEXT_BY_SURFACE: Readonly<Partial<Record<SurfaceKind, AppContext>>> = {
  email: 'email',
  chat: 'personal',
  code: 'work',
  terminal: 'work',
  notes: 'work',
};

const TONE_GUIDANCE = new Map<string, string>([
  [
    'formal',
    'Write it in a professional register: complete sentences, no slang, and no contractions where the full form reads better. Do not add emoji, but keep any the speaker asked for.',
  ],
  ['casual', 'Keep it relaxed and conversational, the way the speaker talks. Contractions are fine.'],
  ['very_casual', 'Keep it informal, the way someone types to a friend. Contractions are fine.'],
  [
    'excited',
    "Let the speaker's energy come through in the phrasing and punctuation, without adding any claim or enthusiasm they did not express.",
  ],
]);

const MESSAGE_FIELD = wholeWords(
  'messages?|chat|prompt|ask|reply|comment|compose|conversation|instructions?|type a|build anything',
);
const UNSAVED_MARKS = /^[\s●•○◦*]+/;
const TITLE_SEPARATOR = /\s[-—–|]\s/;
/** An editor may add a note such as "(Working Tree)" to the name. */
const PROSE_FILE = /\.(?:mdx?|markdown|te?xt|rst|adoc|asciidoc|org|tex|rtf)(?:\s+\([^()]*\))?$/i;

/** What the style and the prompt read of the focused window. */
export type FocusedPlace = Pick<FocusContext, 'process' | 'title' | 'fieldName' | 'kind'>;

export interface ResolvedStyle {
  appContext: AppContext;
  tone: StyleTone;
  formatMode: FormatMode;
  /** The tone, as the model is told it. */
  instruction: string;
}

function resolveAppContext(focus: FocusedPlace | null): AppContext {
  return CONTEXT_BY_SURFACE[focus?.kind ?? 'unknown'] ?? 'other';
}

function toneInstruction(tone: string): string {
  return TONE_GUIDANCE.get(tone) ?? '';
}

function proseFileInTitle(title: string): boolean {
  const [file = ''] = title.replace(UNSAVED_MARKS, '').split(TITLE_SEPARATOR);
  return PROSE_FILE.test(file.trim());
}

/** A chat or prompt box, such as editors have beside the code. */
export function isMessageField(fieldName: string): boolean {
  return MESSAGE_FIELD.test(fieldName);
}

/** `formatDefaults` maps application names to modes. Of those that name this window, the longest holds. */
export function resolveFormatMode(
  focus: FocusedPlace | null,
  formatDefaults: Readonly<Record<string, string>>,
): FormatMode {
  if (!focus) return 'prose';
  const process = lettersAndDigits(focus.process);
  const title = lettersAndDigits(focus.title);
  // The process of "VS Code" is only "Code".
  const applies = (name: string) =>
    title.includes(name) ||
    process.includes(name) ||
    (process.length >= MIN_NAME_CHARS && name.includes(process));

  const [best] = Object.entries(formatDefaults)
    .map(([name, mode]) => ({ name: lettersAndDigits(name), mode }))
    .filter(({ name }) => name.length >= MIN_NAME_CHARS && applies(name))
    .toSorted((first, second) => second.name.length - first.name.length);
  const mode = oneOf(best?.mode, FORMAT_MODES, 'prose');
  return mode === 'code' && (isMessageField(focus.fieldName) || proseFileInTitle(focus.title))
    ? 'prose'
    : mode;
}

export function resolveStyle(
  focus: FocusedPlace | null,
  settings: Pick<Settings, 'activeStylePreset' | 'formatDefaults'>,
): ResolvedStyle {
  const appContext = resolveAppContext(focus);
  const tone = settings.activeStylePreset[appContext] ?? 'casual';
  const formatMode = resolveFormatMode(focus, settings.formatDefaults);
  return { appContext, tone, formatMode, instruction: toneInstruction(tone) };
}
