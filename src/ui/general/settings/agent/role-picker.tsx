// "What you mostly do": the work role toward which the agent leans.
import { useState } from 'react';
import { WORK_ROLES, type WorkRole } from '../../../../shared/agent/roles.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Stack } from '../../../kit/layout/stack.tsx';
import { SettingsRow } from '../../../kit/settings/settings-rows.tsx';
import { Note, PillChoice } from '../pane-parts.tsx';

interface RolePickerProps {
  value: string;
  onChange: (role: WorkRole) => void;
  form?: 'settings' | 'onboarding';
}

export function RolePicker({ value, onChange, form = 'settings' }: RolePickerProps) {
  const t = useTranslate();
  const [pressed, setPressed] = useState<WorkRole>();
  const selected = WORK_ROLES.find(({ id }) => id === (pressed ?? value)) ?? WORK_ROLES[0];
  const title = t('What you mostly do');
  const line = t(
    'Optional. Dorvane leans toward the skills for this work; it never adds one a task does not need.',
  );

  function choose(role: WorkRole): void {
    setPressed(role);
    onChange(role);
  }

  const choice = (
    <>
      <PillChoice label={title} value={selected.id} choices={WORK_ROLES} onChange={choose} />
      <Note>{t(selected.detail)}</Note>
    </>
  );
  if (form === 'settings') {
    return (
      <SettingsRow title={title} description={line}>
        {choice}
      </SettingsRow>
    );
  }
  return (
    <Stack gap={2}>
      <div>
        <strong>{title}</strong>
        <Note>{line}</Note>
      </div>
      {choice}
    </Stack>
  );
}
