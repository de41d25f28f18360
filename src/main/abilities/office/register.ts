// Working in Word, Excel and Outlook. Nothing is asked of them until a tool is used, or a request is about Word.
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import type { RunSession } from '../../agent/loop/session.ts';
import { briefingSteps } from '../../agent/loop/slots.ts';
import { registerTools } from '../../agent/tools/registry.ts';
import { officeToolSpecs } from './tools.ts';

const IN_WORD = 'msword';

/** How one works in Word is told only where it is installed. */
async function keepUsableHints({ briefing, task }: RunSession): Promise<void> {
  if (!briefing.hints.includes(IN_WORD)) return;
  const { officeProbe } = await import('./probe.ts');
  const { word } = await officeProbe(task.signal);
  if (!word) briefing.hints = briefing.hints.filter((tag) => tag !== IN_WORD);
}

export function registerOffice(): Unsubscribe {
  return combinedUndo([registerTools(officeToolSpecs), briefingSteps.fill('officeHints', keepUsableHints)]);
}
