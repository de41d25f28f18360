// What comes to nothing because an Office program is missing, so that nobody is asked about it.
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { officeAction, type OfficeTool } from './actions.ts';
import { onlyInExcel } from './excel/excel-fallback.ts';
import { withoutOutlook } from './outlook/outlook-tool.ts';
import { officeProbe } from './probe.ts';
import { onlyInWord } from './word/word-fallback.ts';

/** Null for what can be done. */
export async function missingApp(tool: OfficeTool, args: UnknownRecord): Promise<string | null> {
  const action = officeAction(tool, args);
  const { word, excel, outlook } = await officeProbe(new AbortController().signal);
  switch (tool) {
    case 'office.word':
      return word ? null : onlyInWord(action, args);
    case 'office.excel':
      return excel ? null : onlyInExcel(action);
    case 'outlook.mail':
      return outlook || action === 'route' ? null : withoutOutlook();
  }
}
