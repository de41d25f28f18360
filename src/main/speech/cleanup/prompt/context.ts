// What the clean-up model is told about the place that a dictation goes to, and about the dictation before it.
import type { TranscriptEntry } from '../../../../shared/data/transcript.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import type { SurfaceKind } from '../../../../shared/text/format-mode.ts';
import { blankOut, wholeWords } from '../../../../shared/text/phrases.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import type { FocusedPlace } from './style.ts';

const TOPIC_CHARS = 120;
const PREVIOUS_DICTATION_CHARS = 200;
const ELLIPSIS_ROOM = 3;
const RECOGNIZER_PROMPT_CHARS = 850;

const SURFACE_GUIDANCE: Readonly<Record<SurfaceKind, string>> = {
  code: 'The text is going into a code editor. Keep identifiers, paths and code fragments exact, and do not prettify them into prose.',
  terminal: 'The text is going into a terminal. It is a shell command, not a sentence.',
  chat: 'The text is a chat message.',
  email:
    "The text is an email. Use complete sentences and paragraphs, and keep the speaker's level of formality.",
  notes: 'The text is going into notes.',
  browser: 'The text is going into a web page field.',
  files: 'The text is a file or folder name. Keep it short and exact.',
  search: 'The text is a search query. Keep it terse; no punctuation at the end.',
  unknown: '',
};

/** What browsers and editors add to a title, profile names included. */
const TITLE_NOISE = wholeWords(
  'google chrome|microsoft edge|mozilla firefox|brave|opera|visual studio code|windows',
  String.raw`and \d+ more pages?|personal|work`,
);

/** Newest first. */
type History = readonly Pick<TranscriptEntry, 'correctedText'>[];

function shortened(text: string, limit: number): string {
  return text.length > limit ? `${cutText(text, limit - ELLIPSIS_ROOM)}…` : text;
}

export function topicFromTitle(title: string): string {
  return shortened(collapseSpaces(blankOut(title, TITLE_NOISE).replace(/[-—|·•]+/g, ' ')), TOPIC_CHARS);
}

function placeLines({ process, fieldName, title, kind }: FocusedPlace): string[] {
  const target = [process && `the app "${process}"`, fieldName && `the field "${fieldName}"`]
    .filter(Boolean)
    .join(', in ');
  const topic = topicFromTitle(title);
  return [
    target && `The text will be typed into ${target}.`,
    topic && `The window on screen is "${topic}" — use it to resolve ambiguous words, never to add content.`,
    SURFACE_GUIDANCE[kind],
  ];
}

/** The "Context:" block, with the line breaks that set it apart from the prompt; "" when there is nothing to say. */
export function buildContextInstructions(focus: FocusedPlace | null, history: History, extra = ''): string {
  const previous = shortened(history[0]?.correctedText.trim() ?? '', PREVIOUS_DICTATION_CHARS);
  const lines = [
    ...(focus ? placeLines(focus) : []),
    extra,
    previous &&
      `For continuity only, the speaker's previous dictation was: "${previous}". Match its terminology and spelling. Do not continue, reference or repeat it.`,
  ].filter(Boolean);
  return lines.length > 0 ? `\n\nContext:\n${lines.map((line) => `- ${line}`).join('\n')}` : '';
}

/** The window and the history stay out of it: the recogniser reads its prompt back into silence. */
export function buildRecognizerPrompt(hint: string, max = RECOGNIZER_PROMPT_CHARS): string {
  return cutText(hint, max);
}
