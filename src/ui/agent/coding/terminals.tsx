// The terminals of a run's coding jobs, on its card: to bring one to the front, and to stop its job.
import { SquareTerminal, Square } from 'lucide-react';
import { phaseWord } from '../../../shared/agent/tasks/coding-watch.ts';
import type { TerminalView } from '../../../shared/agent/run.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Muted } from '../../kit/layout/page.tsx';
import { Row } from '../../kit/layout/stack.tsx';

const MAX_SHOWN = 3;

function Terminal({ terminal, named }: { terminal: TerminalView; named: boolean }) {
  const t = useTranslate();
  const { id, label, status, watch, verdict } = terminal;
  const word = phaseWord(watch, verdict);
  const isLive = status === 'running' || status === 'starting';
  return (
    <Row>
      <Button
        variant="secondary"
        size="sm"
        icon={SquareTerminal}
        title={t('Bring its window to the front')}
        onClick={() => void dorvane.agent.showTerminal(id)}
      >
        {t('Show terminal')}
        {named && <bdi> · {label}</bdi>}
      </Button>
      {word && <Muted>{t(word)}</Muted>}
      {isLive && (
        <Button
          variant="ghost"
          size="sm"
          icon={Square}
          title={t('Stop this job and everything it started')}
          onClick={() => void dorvane.agent.stopTerminal(id)}
        >
          {t('Stop')}
        </Button>
      )}
    </Row>
  );
}

export function Terminals({ terminals }: { terminals: TerminalView[] }) {
  const shown = terminals.slice(0, MAX_SHOWN);
  return (
    <div>
      {shown.map((terminal) => (
        <Terminal key={terminal.id} terminal={terminal} named={shown.length > 1} />
      ))}
    </div>
  );
}
