// How often one task stops to ask, where that is to differ from the settings.
import { ChevronDown, ShieldCheck } from 'lucide-react';
import {
  readTaskApproval,
  TASK_APPROVALS,
  type ApprovalLevel,
} from '../../../shared/agent/safety/approval-levels.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import styles from './composer.module.css';

interface ApprovalModeSelectProps {
  /** Null stands for the level in the settings. */
  value: ApprovalLevel | null;
  onChange: (value: ApprovalLevel | null) => void;
}

export function ApprovalModeSelect({ value, onChange }: ApprovalModeSelectProps) {
  const t = useTranslate();
  const chosen = TASK_APPROVALS.find(({ id }) => id === value);
  return (
    <label className={styles.approvals} title={chosen && t(chosen.detail)}>
      <ShieldCheck size={14} aria-hidden />
      {t('Approvals')}
      <select value={value ?? ''} onChange={(event) => onChange(readTaskApproval(event.target.value))}>
        <option value="">{t('As in Settings')}</option>
        {TASK_APPROVALS.map(({ id, label }) => (
          <option key={id} value={id}>
            {t(label)}
          </option>
        ))}
      </select>
      <ChevronDown size={13} aria-hidden />
    </label>
  );
}
