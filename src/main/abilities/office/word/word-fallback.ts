// office.word where there is no Word: reads the file itself, and writes new documents.
import { basename } from 'node:path';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { extractText } from '../../documents/extract.ts';
import { writeBytes } from '../../files/changing/change.ts';
import { measure } from '../../files/operation.ts';
import { writeDocx } from '../../writing/write-document.ts';
import { capped, fileRecord, LIMITS } from '../outcomes.ts';
import { beginsWithTitle, paragraphsToMarkdown } from './markdown.ts';
import { paragraphsIn } from './word-request.ts';
import { missingParagraphs } from './word-text.ts';

const TITLE_CHARS = 80;
const QUOTED_CHARS = 60;

const whyNot = () => (isWindows() ? 'Word is not installed on this PC' : 'Word is only on Windows');

async function readFromFile(path: string): Promise<ToolResult> {
  if (!(await measure(path))) return failed(`${path} does not exist.`);
  const text = (await extractText(path))?.text;
  if (!text) return failed('that file could not be read.');
  return succeeded(capped(`${basename(path)} (read from the file; ${whyNot()}):\n\n${text}`, LIMITS.read));
}

async function createFile(path: string, args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const paragraphs = paragraphsIn(args);
  const [first] = paragraphs;
  if (!first) return failed('give "paragraphs": [{ "text": "…", "style"?: "Heading 1" }]');
  if (await measure(path))
    return failed(`${path} already exists, and ${whyNot()} to change it in place. Give a new file name.`);
  // A title of its own stands in the text, whole.
  const title = beginsWithTitle(paragraphs) ? undefined : cutText(first.text, TITLE_CHARS);
  const written = await writeBytes(
    path,
    await writeDocx(paragraphsToMarkdown(paragraphs), { name: title }),
    context,
  );
  if (!written.ok) return written;
  const missing = missingParagraphs(
    paragraphs.map(({ text }) => text),
    [(await extractText(path))?.text],
  );
  if (missing.length > 0) {
    const quoted = missing.map((text) => `"${cutText(text, QUOTED_CHARS)}"`).join('; ');
    return failed(`the document was written but reading it back misses: ${quoted}`);
  }
  const name = basename(path);
  const count = paragraphs.length;
  return {
    ...succeeded(
      `${whyNot()}, so Dorvane built ${name} itself and read it back: all ${count} paragraph(s) are in it.`,
    ),
    ...(await fileRecord(path)),
    readBack: {
      claim: `${count} paragraph(s) are in ${name}, read back from the file`,
      detail: 'read back from the .docx written',
    },
  };
}

export async function wordFallback(
  action: string,
  path: string,
  args: UnknownRecord,
  context: ToolContext,
): Promise<ToolResult> {
  if (action === 'read') return readFromFile(path);
  if (action === 'create') return createFile(path, args, context);
  const what = action === 'save' ? 'converted' : 'changed in place';
  return failed(
    `${whyNot()}, so an existing document cannot be ${what}. Read it with "action": "read", then write a new file with "action": "create" (or doc.write for a PDF), and say so in the answer.`,
  );
}
