// Whether Quillet serves the focused window, and how: code in a file, prose in a file, or file references in a chat.
import type { FocusContext } from '../../../shared/focus/focus-context.ts';
import { programKind } from '../../../shared/focus/programs.ts';
import { wholeWords } from '../../../shared/text/phrases.ts';
import { wordSet } from '../../../shared/text/word-sets.ts';
import { isMessageField } from '../../speech/cleanup/prompt/style.ts';
import { editorNamedBy, type EditorTitle, parseEditorTitle } from './project/editor-title.ts';
import { isProseFile } from './project/languages.ts';
import type { ReferenceStyle } from './speech/file-mentions.ts';

export interface QuilletContext {
  mode: 'code' | 'doc' | 'chat';
  style: ReferenceStyle;
  title: EditorTitle | null;
  /** For the log. */
  where: string;
  rawTitle: string;
}

type Focus = Pick<FocusContext, 'process' | 'title' | 'fieldName' | 'isPassword' | 'singleLine'>;
type Place = Omit<QuilletContext, 'rawTitle'>;

/** Their chats find a file by its name alone. */
const AT_NAME_EDITORS = wordSet('cursor windsurf trae kiro void');
const CHAT_APPS = new Map<string, ReferenceStyle>([
  ['claude', 'path'],
  ['chatgpt', 'path'],
  ['codex', 'at-path'],
  ['perplexity', 'path'],
]);

const AI_CHAT = wholeWords(
  'chatgpt|claude|gemini|perplexity|copilot|deepseek|grok|mistral|le chat|poe|t3 chat|t3chat',
  String.raw`v0|bolt|lovable|replit|ai studio|openrouter|phind|you\.com`,
);
const CODING_AGENT = wholeWords('claude|codex|gemini|opencode|aider|amp|cursor-agent|qwen code|crush|goose');
const EDITOR_CHAT_FIELD = wholeWords('copilot|claude|codex|cascade|composer|agent');
const TERMINAL_FIELD = wholeWords('terminal');
const AT_PATH_FIELD = /claude|codex|message input|gemini/i;

function namesCodingAgent(text: string): boolean {
  return CODING_AGENT.test(text) || text.includes('✳');
}

function editorChatStyle(process: string, fieldName: string): ReferenceStyle {
  if (AT_NAME_EDITORS.has(process)) return 'at-name';
  return AT_PATH_FIELD.test(fieldName) && !/copilot/i.test(fieldName) ? 'at-path' : 'path';
}

function inEditor(process: string, focus: Focus): Place | null {
  const { fieldName } = focus;
  const title = parseEditorTitle(focus.title);
  const editor = process || 'editor';
  if (isMessageField(fieldName) || EDITOR_CHAT_FIELD.test(fieldName)) {
    const style = editorChatStyle(process, fieldName);
    return { mode: 'chat', style, title, where: `${editor} chat (${style})` };
  }
  if (TERMINAL_FIELD.test(fieldName)) {
    return namesCodingAgent(fieldName)
      ? { mode: 'chat', style: 'at-path', title, where: `${editor} terminal agent` }
      : null;
  }
  if (!title?.file) return null;
  if (isProseFile(title.file))
    return { mode: 'doc', style: 'path', title, where: `${editor} document ${title.file}` };
  return { mode: 'code', style: 'path', title, where: `${editor} file ${title.file}` };
}

function placeOf(focus: Focus): Place | null {
  const process = focus.process.toLowerCase().replace(/\.exe$/, '');
  const chat = (style: ReferenceStyle, what: string): Place => ({
    mode: 'chat',
    style,
    title: null,
    where: `${process} ${what}`,
  });
  const kind = programKind(process);
  if (kind === 'code' || process === 'notepad' || editorNamedBy(focus.title)) return inEditor(process, focus);
  if (kind === 'terminal') return namesCodingAgent(focus.title) ? chat('at-path', 'agent') : null;
  if (kind === 'browser') {
    const isChatBox = !focus.singleLine || isMessageField(focus.fieldName);
    return isChatBox && AI_CHAT.test(focus.title) ? chat('path', 'AI chat') : null;
  }
  const style = CHAT_APPS.get(process);
  return style ? chat(style, 'app') : null;
}

export function quilletContext(focus: Focus | null): QuilletContext | null {
  if (!focus || focus.isPassword) return null;
  const place = placeOf(focus);
  return place && { ...place, rawTitle: focus.title };
}
