// One line on a watched job for the model, in its report of what Dorvane has started.
import { phaseWord, type JobWatchView, reasonsText } from '../../../../../shared/agent/tasks/coding-watch.ts';

function wayToAnswer({ id, question }: JobWatchView): string {
  if (question?.kind === 'secret')
    return 'it wants a password or code: only the person types it, in the terminal';
  if (question?.answerBy === 'terminal')
    return 'Dorvane cannot type into it: the person answers in the terminal (code.terminal show)';
  const call = JSON.stringify({ action: 'answer', id, text: '…' });
  return `answer with the person's own words: code.terminal ${call}`;
}

function state(view: JobWatchView): string {
  const { phase, verdict, question, reasons } = view;
  const why = reasons.length > 0 ? ` (${reasonsText(reasons)})` : '';
  const checked = `Dorvane's check: ${verdict ?? 'none'}${why}`;
  switch (phase) {
    case 'needs-input': {
      if (!question) return 'NEEDS INPUT';
      const options = question.options.map((option, at) => `${at + 1}. ${option}`).join('; ');
      const choice = options && ` (options: ${options})`;
      return `NEEDS INPUT — it asks: "${question.text}"${choice}; ${wayToAnswer(view)}`;
    }
    case 'finished':
      return `finished — ${checked}`;
    case 'needs-you':
      return `NEEDS THE PERSON — ${checked}`;
    case 'continuing':
      return `being checked by a follow-up run — ${checked}`;
    default:
      return `${phaseWord(phase)}${why}`;
  }
}

export function lineFor(view: JobWatchView): string {
  const { round, maxRounds } = view;
  return `${state(view)}${round > 0 ? `, follow-up round ${round} of ${maxRounds}` : ''}`;
}
