// Plain text in the forms that Jira and LinkedIn keep it in.
import { asList, asRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { str } from '../../connections/services/arguments.ts';

function adfLine(line: string, at: number): UnknownRecord[] {
  return [...(at > 0 ? [{ type: 'hardBreak' }] : []), ...(line ? [{ type: 'text', text: line }] : [])];
}

/** A document of Atlassian's, with a paragraph for each. */
export function adfDoc(text: string): UnknownRecord {
  const paragraphs = text
    .replaceAll('\r\n', '\n')
    .split(/\n{2,}/)
    .map((paragraph) => paragraph.trim())
    .filter(Boolean);
  const content = (paragraphs.length > 0 ? paragraphs : ['']).map((paragraph) => ({
    type: 'paragraph',
    content: paragraph.split('\n').flatMap(adfLine),
  }));
  return { type: 'doc', version: 1, content };
}

const ENDS_LINE = ['paragraph', 'heading', 'listItem', 'blockquote', 'codeBlock'];

export function adfText(value: unknown): string {
  const { type, text, attrs, content } = asRecord(value);
  if (type === 'text') return str(text);
  if (type === 'hardBreak') return '\n';
  if (type === 'mention') return str(asRecord(attrs).text);
  return asList(content).map(adfText).join('') + (ENDS_LINE.includes(str(type)) ? '\n' : '');
}

/** The characters with a meaning of their own in a LinkedIn post. */
export function linkedinEscape(text: string): string {
  return text.replace(/[\\|{}@[\]()<>#*_~]/g, (character) => `\\${character}`);
}

export function linkedinUnescape(text: string): string {
  return text.replace(/\\([\\|{}@[\]()<>#*_~])/g, '$1');
}
