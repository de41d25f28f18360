// office.word: works in a Word document, and believes only what Word reads back.
import { basename } from 'node:path';
import { asNumber, asRecord, asString, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import type { CellValue } from '../../documents/workbook/cells.ts';
import { gridToMarkdown } from '../../documents/workbook/grid-table.ts';
import { capped, fileRecord, LIMITS } from '../outcomes.ts';
import { asGrid, listOf, type OfficeAnswer } from '../script/answer.ts';
import { runOfficeTool, type OfficeApp } from '../work-in-office.ts';
import { wordFallback } from './word-fallback.ts';
import { wordRequest } from './word-request.ts';
import { wordScript, type WordRequest } from './word-script.ts';
import { missingParagraphs, wordText } from './word-text.ts';

const PARAGRAPHS_SHOWN = { read: 400, changed: 25 };
const TABLES_SHOWN = 5;
const TABLE_ROWS_SHOWN = 30;
const QUOTED_CHARS = 80;

const tablesIn = (answer: OfficeAnswer) =>
  listOf(answer.tables).map((table) =>
    asGrid(table).map((row) => row.map((cell) => wordText(String(cell ?? '')))),
  );

/** The document as the model is shown it. */
function readDoc(name: string, answer: OfficeAnswer, limit: number): string {
  const paragraphs = listOf(answer.paragraphs).map(asRecord);
  const tables = tablesIn(answer);
  const count = asNumber(answer.paragraphCount, paragraphs.length);
  const pages = typeof answer.pages === 'number' ? answer.pages : '?';
  const lines = paragraphs.slice(0, limit).flatMap(({ text, style }, index) => {
    const shown = wordText(asString(text));
    const named = asString(style);
    const look = named && named.toLowerCase() !== 'normal' ? `[${named}] ` : '';
    return shown ? `${index + 1}. ${look}${shown}` : [];
  });
  const shownTables = tables
    .slice(0, TABLES_SHOWN)
    .map((table, index) => `Table ${index + 1}:\n${gridToMarkdown(table, TABLE_ROWS_SHOWN)}`);
  const header = `${name} — ${count} paragraphs, ${tables.length} tables, ${pages} pages.`;
  return [header, lines.join('\n'), ...shownTables].filter(Boolean).join('\n\n');
}

interface Check {
  problems: string[];
  /** What is true when there are none. */
  claim: string;
}

function holdsRows(table: readonly (readonly CellValue[])[] | undefined, rows: string[][]): boolean {
  const written = (text: string) => text.replaceAll('\r\n', '\n').trim();
  return (
    table !== undefined &&
    rows.every((row, down) => row.every((text, right) => (table[down]?.[right] ?? '') === written(text)))
  );
}

function check(request: Exclude<WordRequest, { action: 'read' }>, answer: OfficeAnswer, name: string): Check {
  const extra = asRecord(answer.extra);
  const times = (key: string) => asNumber(extra[key]);
  const problemIf = (isWrong: boolean, problem: string) => (isWrong ? [problem] : []);
  switch (request.action) {
    case 'append':
    case 'create': {
      const wanted = request.paragraphs.map(({ text }) => text);
      return {
        problems: missingParagraphs(wanted, listOf(extra.added)).map(
          (text) => `not found in the document: "${cutText(text, QUOTED_CHARS)}"`,
        ),
        claim: `${wanted.length} paragraph(s) are in ${name}, read back from Word`,
      };
    }
    case 'replace': {
      const { find, replace } = request;
      const isPartOfNew = replace.toLowerCase().includes(find.toLowerCase());
      const isLeft = times('before') > 0 && times('after') > 0 && !isPartOfNew;
      return {
        problems: [
          ...problemIf(times('before') === 0, `"${find}" was not in the document, so nothing was replaced`),
          ...problemIf(isLeft, `"${find}" is still in the document ${times('after')} time(s)`),
        ],
        claim: `"${find}" replaced ${times('before')} time(s) in ${name}, read back from Word`,
      };
    }
    case 'table': {
      const { rows } = request;
      return {
        problems: problemIf(
          !holdsRows(tablesIn(answer).at(-1), rows),
          'the table read back does not hold every cell written',
        ),
        claim: `a ${rows.length}×${rows[0]?.length ?? 0} table is in ${name}, read back from Word`,
      };
    }
    case 'format':
      return {
        problems: problemIf(
          times('formatted') === 0,
          `"${request.find}" was not found, so nothing was formatted`,
        ),
        claim: `"${request.find}" formatted ${times('formatted')} time(s) in ${name}`,
      };
    case 'save':
      return {
        problems: problemIf(extra.exists !== true || times('bytes') <= 0, 'the saved file is not there'),
        claim: `${basename(request.as)} was saved`,
      };
  }
}

const ALREADY_OPEN = ' (The document was already open, so it was changed where it is and left open.)';

async function report(request: WordRequest, answer: OfficeAnswer, backup: string): Promise<ToolResult> {
  const { action, path } = request;
  const name = basename(path);
  if (request.action === 'read')
    return succeeded(capped(readDoc(name, answer, PARAGRAPHS_SHOWN.read), LIMITS.read));
  const view = readDoc(name, answer, PARAGRAPHS_SHOWN.changed);
  const { problems, claim } = check(request, answer, name);
  if (action !== 'save' && answer.saved === false)
    problems.push('Word says the document has unsaved changes');
  const made = await fileRecord(action === 'save' ? request.as : path);
  if (problems.length > 0) {
    const found = `Word did the ${action}, but reading it back shows: ${problems.join('; ')}.${backup}`;
    return failed(capped(`${found}\n\n${view}`, LIMITS.changed));
  }
  const done = `Done in Word and read back.${answer.wasOpen === true ? ALREADY_OPEN : ''}${backup}`;
  const size = made.file ? ` (${made.file.bytes} bytes)` : '';
  return {
    ...succeeded(capped(`${done}\n\n${view}`, LIMITS.changed)),
    ...made,
    readBack: { claim, detail: `Word read the document back after saving it${size}` },
  };
}

const WORD: OfficeApp<WordRequest> = {
  id: 'word',
  name: 'Word',
  file: 'document',
  endings: ['.docx'],
  wrongFile:
    'office.word works on .docx files. For a PDF or text file use files.read; for a new PDF use doc.write.',
  request: wordRequest,
  script: wordScript,
  report,
  withoutApp: wordFallback,
};

export function wordTool(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  return runOfficeTool(WORD, args, context);
}
