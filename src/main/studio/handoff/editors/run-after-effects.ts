// After Effects builds the edit by a script that it is started with.
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import type { InterchangePackage } from '../package/export-interchange.ts';
import type { EditorApp } from './detect.ts';
import { type HandOffResult, launch, type RunnerOptions } from './hand-off-result.ts';
import { receiptLines, waitForReceipt } from './receipt.ts';

const OPEN_MS = 90 * SECOND_MS;
const STARTING_MS = 240 * SECOND_MS;

function withoutReceipt({ files }: InterchangePackage): HandOffResult {
  const { aep = '', jsx = '', render } = files;
  if (!statOrNull(aep)) {
    const text = `After Effects was asked to run ${jsx}. NEXT: screen.capture; a security prompt about the script needs the user's OK. If nothing happened, in After Effects use File > Scripts > Run Script File… and pick ${jsx}, then files.wait ${aep}.`;
    return { status: 'handed', text };
  }
  // The script saves before it renders, and writes its receipt last.
  if (render)
    return {
      status: 'handed',
      text: `After Effects saved ${aep} and may still be rendering. NEXT: files.wait ${render}.`,
    };
  const reason =
    '"Allow Scripts to Write Files and Access Network" is off in its Scripting preferences, which is fine';
  return { status: 'built', text: `After Effects saved ${aep} (no receipt: ${reason}).` };
}

export async function runAfterEffects(
  pack: InterchangePackage,
  { exe, running }: EditorApp,
  { signal, progress }: RunnerOptions = {},
): Promise<HandOffResult> {
  if (!exe) return { status: 'failed', text: 'After Effects is not installed.' };
  const { jsx = '', result, aep } = pack.files;
  progress?.(
    running
      ? said('Building the composition in {app}', { app: 'After Effects' })
      : said('Opening {name}', { name: 'After Effects' }),
  );
  await launch(exe, ['-r', jsx]);
  const receipt = await waitForReceipt(result, running ? OPEN_MS : STARTING_MS, signal);
  if (!receipt) return withoutReceipt(pack);
  const { name } = pack.timeline;
  const text = [
    receipt.ok
      ? `After Effects built the composition "${name}" and saved ${aep}.`
      : `After Effects did not build all of the composition "${name}".`,
    receiptLines(receipt),
    'NEXT: screen.capture After Effects to show the comp.',
  ];
  return { status: receipt.ok ? 'built' : 'failed', receipt, text: text.join('\n') };
}
