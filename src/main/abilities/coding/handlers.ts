// Bridge handlers: the installed coding tools, the terminals on a run's card, and the watched jobs.
import { toText } from '../../../shared/basics/records.ts';
import { handle } from '../../core/bridge/handle.ts';
import { detectCodingTools } from './catalogue/detect.ts';
import { showProcess, stopCodingJob } from './jobs/coding-jobs.ts';
import { answerQuestion } from './watch/live/answer.ts';
import { watcher } from './watch/live/watcher.ts';

export function registerCodingHandlers(): void {
  handle('agent:coding-tools', async (fresh) => {
    const tools = await detectCodingTools({ fresh: fresh === true }).catch(() => []);
    return tools.map(({ id, kind, label, version }) => ({ id, kind, label, version }));
  });
  handle('codewatch:list', () => watcher()?.list() ?? []);
  handle('codewatch:answer', async (id, answer) => {
    const { ok, how } = await answerQuestion(toText(id), toText(answer));
    return { ok, how };
  });
  handle('agent:terminal-show', async (id) => (await showProcess(toText(id))).ok);
  handle('agent:terminal-stop', async (id) => (await stopCodingJob(toText(id))).ok);
}
