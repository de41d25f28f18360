// Gives every report that the agent writes from research its sidecar.
import { extname, parse } from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asString, toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { utcDayKey } from '../../../../shared/basics/time.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { detectKind, type DocumentKind } from '../../../abilities/writing/design/kinds.ts';
import type { Tool, ToolResult } from '../../../agent/tools/tool.ts';
import { logger } from '../../../core/log/logger.ts';
import { isIncognito } from '../../../core/store/incognito.ts';

const log = logger('video');

const REPORT_TOOL = 'doc.write';
const REPORTS: readonly string[] = ['.pdf', '.docx', '.md', '.markdown', '.html', '.htm', '.txt'];
const MIN_WORDS = 40;
/** Nobody plans a video from them, and their folder would get a file that nobody asked for. */
const WITHOUT_RESEARCH: readonly DocumentKind[] = ['letter', 'cv', 'notice'];

const wrapped = new WeakMap<Tool, Tool>();

async function keepFacts(args: UnknownRecord, { ok, file }: ToolResult): Promise<void> {
  const report = ok ? file?.path : undefined;
  if (!report || isIncognito() || !REPORTS.includes(extname(report).toLowerCase())) return;
  const text = toText(args.markdown ?? args.text ?? args.content);
  if (splitWords(text).length < MIN_WORDS) return;
  const heading = asString(args.title) || (/^#\s+(.+)$/m.exec(text)?.[1] ?? '');
  const kind = detectKind(text, heading, asString(args.style), parse(report).name);
  if (WITHOUT_RESEARCH.includes(kind)) return;
  const { markdownToSidecar, writeSidecar } = await import('./sidecar.ts');
  const title = asString(args.title) || undefined;
  const sidecar = markdownToSidecar(text, { title, report, date: utcDayKey(Date.now()) });
  // A lesson plan or a form has no research behind it. A video of it is planned from the document itself.
  if (sidecar.sources.length === 0) return;
  if (sidecar.entities.length === 0 && sidecar.summary_points.length === 0) return;
  log.info(`research sidecar written: ${writeSidecar(report, sidecar)}`);
}

/** The tool itself, unless it writes reports. Its own result is never changed. */
export function withResearchSidecar(tool: Tool): Tool {
  if (tool.name !== REPORT_TOOL) return tool;
  const known = wrapped.get(tool);
  if (known) return known;
  const copy: Tool = {
    ...tool,
    async run(args, context) {
      const result = await tool.run(args, context);
      await keepFacts(args, result).catch((error: unknown) =>
        log.warn(`research sidecar skipped: ${errorMessage(error)}`),
      );
      return result;
    },
  };
  wrapped.set(tool, copy);
  wrapped.set(copy, copy);
  return copy;
}
