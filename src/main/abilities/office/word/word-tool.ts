// office.word: works in a Word document, and believes only what Word reads back.
import { basename } from 'node:path';
import {
  asNumber,
  asRecord,
  asString,
  toText,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { said } from '../../../../shared/language/said.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { toRef } from '../../documents/workbook/references.ts';
import { capped, fileRecord, fitting, LIMITS, openNote } from '../outcomes.ts';
import { asGrid, listOf, type OfficeAnswer } from '../script/answer.ts';
import { runOfficeTool, type OfficeApp } from '../work-in-office.ts';
import { wordFallback } from './word-fallback.ts';
import { settledClaim } from './suggestions-script.ts';
import { nameOfPart, wordRequest } from './word-request.ts';
import { MAX_FORMATTED } from './format-script.ts';
import type { WordRequest } from './word-actions.ts';
import { wordScript } from './word-script.ts';
import {
  cellText,
  holdsNewRows,
  holdsRows,
  inOtherLetters,
  missingParagraphs,
  notFound,
  picturesList,
  tablesToMarkdown,
  tableToMarkdown,
  wordText,
} from './word-text.ts';

const TABLE_ROWS_SHOWN = 30;
const QUOTED_CHARS = 80;

const tablesIn = (answer: OfficeAnswer) =>
  listOf(answer.tables).map((table) =>
    asGrid(table).map((row) => row.map((cell) => cellText(String(cell ?? '')))),
  );

/** Word gives a bullet as a character of its symbol font. */
const bulletOr = (number: string) => (/^[\uF000-\uF0FF]$/.test(number) ? '•' : number);

function paragraphLine(paragraph: unknown, position: number): string {
  const { text, style, number } = asRecord(paragraph);
  const shown = wordText(asString(text));
  const named = asString(style);
  const look = named && named.toLowerCase() !== 'normal' ? `[${named}]` : '';
  return shown && [`¶${position}`, look, bulletOr(asString(number)), shown].filter(Boolean).join(' ');
}

/** The document as the model is shown it, and what of it is missing. */
function readDoc(name: string, answer: OfficeAnswer, limit: number): string {
  const paragraphs = listOf(answer.paragraphs);
  const tables = tablesIn(answer);
  const from = asNumber(answer.from, 1);
  const count = asNumber(answer.paragraphCount, paragraphs.length);
  const tableCount = asNumber(answer.tableCount, tables.length);
  const pages = typeof answer.pages === 'number' ? answer.pages : '?';
  const header = `${name} — ${count} paragraphs, ${tableCount} tables, ${pages} pages.`;

  // Their cells stand among the paragraphs as well. After a change, it is the changed table alone.
  const shownTables =
    answer.action === 'read'
      ? tablesToMarkdown(tables, TABLE_ROWS_SHOWN)
      : tables.map((table) => tableToMarkdown(table, TABLE_ROWS_SHOWN)).join('\n\n');
  const tablePart = from === 1 ? capped(shownTables, limit / 2) : '';

  const others = listOf(answer.elsewhere).map((text) => collapseSpaces(wordText(toText(text))));
  const elsewhere = [...new Set(others)].filter((text) => /[\p{L}\d]/u.test(text)).join('\n');
  const elsewherePart =
    from === 1 && elsewhere
      ? capped(`In headers, footers, notes and text boxes:\n${elsewhere}`, limit / 8)
      : '';

  const pictures = listOf(answer.pictures).map((picture) => {
    const { name, words, isAround } = asRecord(picture);
    return { name: toText(name), words: toText(words), isAround: isAround === true };
  });
  const picturePart = capped(picturesList(pictures), limit / 8);

  const lines = paragraphs.map((paragraph, index) => paragraphLine(paragraph, from + index));
  const shown = fitting(
    lines,
    limit - tablePart.length - elsewherePart.length - picturePart.length - header.length,
  );
  const next = from + shown.count;
  const rest =
    next <= count ? `(Paragraphs ${next} to ${count} are not shown. Read on with "from": ${next}.)` : '';
  const text = shown.text.replace(/\n{2,}/g, '\n').trim();
  return [header, text, rest, tablePart, elsewherePart, picturePart].filter(Boolean).join('\n\n');
}

interface Check {
  problems: string[];
  /** What is true when there are none. */
  claim: string;
}

/** As Word compares texts in a search. */
const plainMarks = (text: string) =>
  text.toLowerCase().replace(/[‘’]/g, "'").replace(/[“”]/g, '"').replaceAll('\u00A0', ' ');

function formatCheck({ find }: { find: string }, found: number, name: string): Check {
  const isPart = found > MAX_FORMATTED;
  return {
    problems: isPart ? [`only the first ${MAX_FORMATTED} of ${found} places were formatted`] : [],
    claim: find
      ? `"${find}" formatted ${found} time(s) in ${name}`
      : `all of the text of ${name} has its new look`,
  };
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
      const { find, replace, cell } = request;
      if (!find && cell) {
        const holds = collapseSpaces(wordText(toText(extra.cell))) === collapseSpaces(replace);
        const named = toRef(cell.column, cell.row);
        return {
          problems: problemIf(!holds, `${named} does not hold the new text`),
          claim: `cell ${named} of ${name} has its new text, read back from Word`,
        };
      }
      const isPartOfNew = plainMarks(replace).includes(plainMarks(find));
      return {
        problems: problemIf(
          times('left') > 0 && !isPartOfNew,
          `"${find}" is still in the document ${times('left')} time(s)`,
        ),
        claim: `"${find}" replaced ${times('found')} time(s) in ${name}, read back from Word`,
      };
    }
    case 'table': {
      const { rows, after, before } = request;
      if (after || before) {
        return {
          problems: problemIf(
            !holdsNewRows(tablesIn(answer)[0], rows),
            'the table read back does not hold every row written',
          ),
          claim: `${rows.length} row(s) are in the table of ${name}, read back from Word`,
        };
      }
      return {
        problems: problemIf(
          !holdsRows(tablesIn(answer).at(-1), rows),
          'the table read back does not hold every cell written',
        ),
        claim: `a ${rows.length}×${rows[0]?.length ?? 0} table is in ${name}, read back from Word`,
      };
    }
    case 'swap':
      return {
        problems: problemIf(extra.swapped !== true, 'the cells do not say what the other one said'),
        claim: `two cells of ${name} changed places, read back from Word`,
      };
    case 'remove':
      return {
        problems: problemIf(extra.removed !== true, 'it is still there'),
        claim: `${nameOfPart(request)} is gone from ${name}, read back from Word`,
      };
    case 'accept':
    case 'reject': {
      const left = listOf(extra.left).map((each): [string, number] => {
        const [author, count] = listOf(each);
        return [toText(author), asNumber(count)];
      });
      return {
        problems: problemIf(times('unsettled') > 0, `${times('unsettled')} of them are still there`),
        claim: settledClaim(request.action, times('settled'), left),
      };
    }
    case 'format':
      return formatCheck(request, times('found'), name);
    case 'save':
      return {
        problems: problemIf(extra.exists !== true || times('bytes') <= 0, 'the saved file is not there'),
        claim: `${basename(request.as)} was saved`,
      };
  }
}

const TRACKED = ' (The document tracks changes, so this is one that can be accepted or rejected.)';

async function report(request: WordRequest, answer: OfficeAnswer, backup: string): Promise<ToolResult> {
  const { action, path } = request;
  const name = basename(path);
  if (request.action === 'read') return succeeded(readDoc(name, answer, LIMITS.read));
  const view = action === 'save' ? '' : readDoc(name, answer, LIMITS.changed);
  const { found, missed, others } = asRecord(answer.extra);
  const partly = missed ? ` (Headers, notes and text boxes could not be searched: ${toText(missed)})` : '';
  if ((request.action === 'replace' || request.action === 'format') && found === 0)
    return failed(`${notFound(request.find, request.action)}${partly}\n\n${view}`);
  const { problems, claim } = check(request, answer, name);
  const isLeftToPerson = answer.hadEdits === true && action !== 'save';
  if (action !== 'save' && answer.saved === false && !isLeftToPerson)
    problems.push('Word says the document has unsaved changes');
  const made = await fileRecord(action === 'save' ? request.as : path);
  if (problems.length > 0) {
    const found = `Word did the ${action}, but reading it back shows: ${problems.join('; ')}.${backup}`;
    return failed(capped(`${found}\n\n${view}`, LIMITS.changed));
  }
  const note = action === 'save' ? '' : openNote(answer, 'document');
  const tracked = answer.tracked === true && action !== 'save' ? TRACKED : '';
  const what = request.action === 'save' ? `Saved ${name} as ${request.as}.` : 'Done in Word and read back.';
  // Whose suggestions are still open, nobody would see in the text.
  const settled = action === 'accept' || action === 'reject' ? ` ${claim}.` : '';
  const left = request.action === 'replace' ? inOtherLetters(request.find, asNumber(others)) : '';
  const done = `${what}${settled}${left}${tracked}${partly}${note}${backup}`;
  const size = made.file ? ` (${made.file.bytes} bytes)` : '';
  const how = isLeftToPerson ? 'as it is open, not saved yet' : `after saving it${size}`;
  return {
    ...succeeded(capped(`${done}\n\n${view}`.trim(), LIMITS.changed)),
    ...made,
    readBack: { claim, detail: `Word read the document back ${how}` },
  };
}

const WORD: OfficeApp<WordRequest> = {
  id: 'word',
  name: 'Word',
  reading: said('reading the document in Word'),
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
