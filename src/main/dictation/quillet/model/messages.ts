// What the model is sent for code and for writing. All of the request travels in the user message.
import { cutText } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import type { Language } from '../project/languages.ts';
import type { NameEntry } from '../project/name-entry.ts';
import { importSpecifier } from './offered-files.ts';

const MAX_REQUEST_CHARS = 1200;
const MAX_MESSAGE_CHARS = 3000;
const MAX_WRITE_REQUEST_CHARS = 1500;
const MAX_SOURCE_CHARS = 12_000;
const MAX_PATH_CHARS = 200;

const QUILLET_BRIEF = serverPrompt('quillet', 1);
const QUILLET_WRITE_BRIEF = serverPrompt('quillet-write', 1);

const QUILLET_FALLBACK_BRIEF = [
  'You write code that will be inserted at the cursor in the file described below. The request between <<< and >>> was dictated by voice.',
  'Output only the code itself: no markdown fences, no comments, no explanations.',
  'Write idiomatic, modern code in the given language. Do only what was asked.',
  'When a listed project file provides what the code needs, import it with the path shown. Never invent project files.',
].join('\n');

const QUILLET_WRITE_FALLBACK_BRIEF = [
  'You edit or write text for someone who is dictating by voice. Your answer replaces their selection, or is inserted at the cursor when nothing is selected.',
  'Output only the finished text: no preamble, no explanation, no closing remarks, no code fences around the whole answer.',
  'When selected text is given, it is the material: do what the request asks with it, keep every fact and name in it, and add nothing that is not in it or in the request.',
  'Write in the language of the selection, or of the request when nothing is selected.',
  'When the format is Markdown, use headings, numbered and bulleted lists and tables where they help. When it is plain text, use plain lines and simple bullets.',
  'The request was dictated: read misheard words charitably.',
].join('\n');

export interface Messages {
  system: string;
  /** Sent in its place to a server that lacks the prompt. */
  fallbackSystem: string;
  user: string;
}

interface CodeInput {
  language: Language | null;
  /** From the project's root, or empty. */
  filePath: string;
  request: string;
  files: readonly NameEntry[];
}

interface WriteInput {
  request: string;
  selection: string;
  format: 'markdown' | 'plain';
  fileName: string;
}

function lines(...parts: string[]): string {
  return parts.filter(Boolean).join('\n');
}

function fileLine(path: string): string {
  return path && `File: ${path.slice(-MAX_PATH_CHARS)}`;
}

function requestLine(request: string, limit: number): string {
  return `Request: <<<${cutText(collapseSpaces(request), limit)}>>>`;
}

export function buildQuilletMessages({ language, filePath, request, files }: CodeInput): Messages {
  const offered = files.map(({ path }) => {
    const specifier = language && importSpecifier(filePath, path, language);
    return specifier ? `${path} (import from "${specifier}")` : path;
  });
  const compose = () =>
    lines(
      language ? `Language: ${language.name}` : 'Language: unknown — infer it from the request',
      fileLine(filePath),
      offered.length > 0 ? lines('Project files you may import:', ...offered) : '',
      requestLine(request, MAX_REQUEST_CHARS),
    );
  while (offered.length > 0 && compose().length > MAX_MESSAGE_CHARS) offered.pop();
  return { system: QUILLET_BRIEF, fallbackSystem: QUILLET_FALLBACK_BRIEF, user: compose() };
}

export function writeFormatFor(fileName: string): WriteInput['format'] {
  return /\.(?:md|mdx|markdown)$/i.test(fileName.trim()) ? 'markdown' : 'plain';
}

/** Cut at a paragraph where one is near the limit. */
function boundedSource(selection: string): { text: string; cut: boolean } {
  const text = selection.replaceAll('\r\n', '\n');
  if (text.length <= MAX_SOURCE_CHARS) return { text, cut: false };
  const start = cutText(text, MAX_SOURCE_CHARS);
  const blankLine = start.lastIndexOf('\n\n');
  return { text: blankLine > MAX_SOURCE_CHARS / 2 ? start.slice(0, blankLine) : start, cut: true };
}

export function buildWriteMessages({ request, selection, format, fileName }: WriteInput): Messages {
  const { text, cut } = boundedSource(selection);
  const heading = cut ? 'Selected text (the start of a longer selection):' : 'Selected text:';
  const user = lines(
    format === 'markdown' ? 'Format: Markdown' : 'Format: plain text',
    fileLine(fileName),
    text.trim()
      ? lines(heading, '<<<SELECTION', text, 'SELECTION>>>')
      : 'Nothing is selected: write at the cursor.',
    requestLine(request, MAX_WRITE_REQUEST_CHARS),
  );
  return { system: QUILLET_WRITE_BRIEF, fallbackSystem: QUILLET_WRITE_FALLBACK_BRIEF, user };
}
