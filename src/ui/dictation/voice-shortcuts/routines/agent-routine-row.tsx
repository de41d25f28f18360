// A saved agent routine.
import { Clock } from 'lucide-react';
import type { AgentRoutine, RoutineDraft } from '../../../../shared/commands/voice-shortcuts.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Badge } from '../../../kit/controls/chips.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { SavedRow } from '../saved-row.tsx';
import styles from '../voice-shortcuts.module.css';
import { routineScheduleText } from './schedule-choices.ts';

interface AgentRoutineRowProps {
  routine: AgentRoutine;
  onEdit: (draft: RoutineDraft) => void;
  onChange: (routines: AgentRoutine[]) => void;
}

export function AgentRoutineRow({ routine, onEdit, onChange }: AgentRoutineRowProps) {
  const t = useTranslate();
  const { routines } = dorvane.voiceShortcuts;
  const { id, createdAt: _createdAt, migratedFrom: _migratedFrom, ...draft } = routine;
  const when = routineScheduleText(draft.schedule, t);
  const summary = (
    <>
      <span className={styles.instruction}>
        <Words text={draft.instruction} />
      </span>
      {draft.apps.map((app) => (
        <Badge key={app}>{t(app)}</Badge>
      ))}
      {draft.askFirst && <Badge>{t('Asks first')}</Badge>}
      {when && (
        <Badge>
          <Clock size={12} aria-hidden />
          {when}
        </Badge>
      )}
    </>
  );
  return (
    <SavedRow
      item={routine}
      summary={summary}
      trial={{
        run: (tail) => routines.test(id, { tail }),
        note: t('Try it runs it for real.'),
        succeeded: t('Started. Follow it on the agent card.'),
        failed: (reason) => t('It did not start: {reason}.', { reason }),
      }}
      onToggle={async () => {
        const reply = await routines.edit(id, { ...draft, enabled: !draft.enabled });
        onChange(reply.routines);
        return reply;
      }}
      onEdit={() => onEdit(draft)}
      onDelete={async () => onChange(await routines.delete(id))}
      onUndone={async () => onChange(await routines.list())}
    />
  );
}
