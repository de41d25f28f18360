// The conversation on the Ask page, with the answer that is being made.
import type { AskChat, AskCitation, AskStatus } from '../../../shared/ask/records.ts';
import { agentState, matchRun } from '../../../shared/ask/agent-turns.ts';
import type { AgentRun } from '../../../shared/agent/run.ts';
import { orElse } from '../../../shared/basics/attempt.ts';
import { localeFor } from '../../../shared/language/local-times.ts';
import { BrandMark } from '../../kit/brand/brand-marks.tsx';
import { useTranslate, useUiLanguage } from '../../kit/language/language-provider.tsx';
import { phrase, type Translate } from '../../kit/language/phrase.ts';
import { AnswerText } from './answer/answer-text.tsx';
import { WorkStepList } from './answer/work-summary.tsx';
import styles from './ask-page.module.css';
import { AskTurnRow, UserTurn } from './turns/ask-turn-row.tsx';
import { useAgentRuns } from './turns/use-agent-runs.ts';
import type { AskChatState } from './use-ask-chat.ts';

const askSourceLabels: Record<AskStatus['sources'][number], string> = {
  meetings: phrase('meetings'),
  notes: phrase('notes'),
  memory: phrase('memory'),
  said: phrase("what you've said"),
  work: phrase("Dorvane's work"),
  files: phrase('files'),
  gmail: phrase('mail'),
  calendar: phrase('calendar'),
  drive: phrase('Drive'),
  notion: phrase('Notion'),
  slack: phrase('Slack'),
};
const USUAL_SOURCES: AskStatus['sources'] = ['meetings', 'notes', 'memory'];

function askProgressLine(status: AskStatus | null, language: string, t: Translate): string {
  if (status?.phase === 'writing') return t('Writing the answer');
  const names = (status?.sources.length ? status.sources : USUAL_SOURCES).map((source) =>
    t(askSourceLabels[source]),
  );
  const listed = () => new Intl.ListFormat(localeFor(language), { type: 'conjunction' }).format(names);
  return t('Looking through your {sources}', { sources: orElse(listed, names.join(t(', '))) });
}

function PendingAnswer({ draft, status }: { draft: string; status: AskStatus | null }) {
  const t = useTranslate();
  const { code } = useUiLanguage();
  return (
    <div className={styles.pending} aria-busy>
      <BrandMark size={22} />
      <div>
        {status && status.steps.length > 0 ? (
          <WorkStepList steps={status.steps} />
        ) : (
          <p role="status">{askProgressLine(status, code, t)}…</p>
        )}
        {draft ? (
          <AnswerText rich text={draft} className={styles.draft} />
        ) : (
          <div className={styles.bones} aria-hidden>
            <i />
            <i />
            <i />
          </div>
        )}
      </div>
    </div>
  );
}

/** Each working turn with its own run. */
function pairRuns(turns: AskChat['turns'], runs: readonly AgentRun[]): Map<string, AgentRun> {
  const taken = new Set<string>();
  const pairs = new Map<string, AgentRun>();
  for (const [at, turn] of turns.entries()) {
    const before = turns[at - 1];
    if (agentState(turn) !== 'working' || before?.role !== 'user') continue;
    const run = matchRun(runs, before.text, Date.parse(turn.at), taken);
    if (!run) continue;
    taken.add(run.id);
    pairs.set(turn.id, run);
  }
  return pairs;
}

interface ThreadProps {
  state: AskChatState;
  onOpen: (citation: AskCitation) => void;
}

export function Thread({ state: { chat, pending, ask }, onOpen }: ThreadProps) {
  const turns = chat?.turns ?? [];
  const runs = useAgentRuns(turns.some((turn) => agentState(turn) === 'working'));
  const pairs = pairRuns(turns, runs);
  return (
    <>
      {turns.map((turn, at) => {
        const before = turns[at - 1];
        return (
          <AskTurnRow
            key={turn.id}
            turn={turn}
            chatId={chat?.id ?? ''}
            question={before?.role === 'user' ? before.text : ''}
            run={pairs.get(turn.id) ?? null}
            onAsk={ask}
            onOpen={onOpen}
            busy={pending !== null}
            last={at === turns.length - 1}
          />
        );
      })}
      {pending && (
        <>
          <UserTurn text={pending.question} />
          <PendingAnswer draft={pending.draft} status={pending.status} />
        </>
      )}
    </>
  );
}
