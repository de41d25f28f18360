// Who somebody is in another service, as the user types it. Tasks and messages to them wait for it.
import type { HANDLES, Person } from '../../../../shared/meetings/records.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { useAction } from '../../../kit/data/use-action.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Stack } from '../../../kit/layout/stack.tsx';
import { SettingsTextField } from '../../../kit/settings/settings-fields.tsx';
import { Notice } from '../../../kit/status/states.tsx';

interface HandleFieldProps {
  personId: string;
  kind: (typeof HANDLES)[number];
  value?: string;
  /** Already translated. */
  label: string;
  /** Everybody, once it is stored. */
  onSaved: (people: Person[]) => void;
}

export function HandleField({ personId, kind, value = '', label, onSaved }: HandleFieldProps) {
  const t = useTranslate();
  const save = useAction(async (typed: string) =>
    onSaved(await dorvane.meet.setHandle(personId, kind, typed)),
  );
  return (
    <Stack gap={1}>
      <SettingsTextField label={label} value={value} onChange={save.run} />
      {save.error && <Notice tone="danger">{t(save.error)}</Notice>}
    </Stack>
  );
}
