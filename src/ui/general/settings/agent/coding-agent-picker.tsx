// Settings > Agent: whether terminals show, and which coding agent is handed code.
import type { CodingToolView } from '../../../../shared/agent/coding-tool.ts';
import type { JobFinish } from '../../../../shared/agent/tasks/coding-watch.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { SettingRow } from '../../../kit/settings/pane-rows.tsx';
import { SettingsRow } from '../../../kit/settings/settings-rows.tsx';
import { Note, PillChoice } from '../pane-parts.tsx';

const LOOKING = 'Looking for the coding tools on this computer…';
const NONE_FOUND =
  'No coding agent found on this computer. Dorvane writes code itself and checks it by running it.';
const FINISHES: readonly { id: JobFinish; label: string }[] = [
  { id: 'tell', label: 'Just tell me' },
  { id: 'continue', label: 'Check it and continue if unfinished' },
];

const nameOf = ({ label, version }: CodingToolView) => `${label} ${version}`.trim();

function descriptionOf(agents: readonly CodingToolView[] | undefined, chosen: string): string {
  if (!agents) return LOOKING;
  if (agents.length === 0) return NONE_FOUND;
  return chosen === 'none'
    ? 'Dorvane writes code itself. Pick a coding agent only if you want code handed to it.'
    : 'Code is handed to this one unless you name another.';
}

export function CodingAgentPicker({ settings, saveSettings }: SettingsAccess) {
  const t = useTranslate();
  const { data, error } = useBridgeData(() => dorvane.agent.codingTools(true));
  const tools = data ?? (error === undefined ? undefined : []);
  const agents = tools?.filter(({ kind }) => kind === 'agent');
  const editors = tools?.filter(({ kind }) => kind === 'editor') ?? [];
  const chosen = settings.agentCodingTool || 'none';
  const found = agents !== undefined && agents.length > 0;
  const isMissing = found && chosen !== 'none' && !agents.some(({ id }) => id === chosen);
  return (
    <>
      <SettingRow of="agentShowTerminal" />
      <SettingsRow title="Coding agent" description={descriptionOf(agents, chosen)}>
        {found && (
          <PillChoice
            label={t('Coding agent')}
            value={chosen}
            choices={[
              { id: 'none', label: phrase('None') },
              ...agents.map((agent) => ({ id: agent.id, label: nameOf(agent) })),
            ]}
            onChange={(agentCodingTool) => saveSettings({ agentCodingTool })}
          />
        )}
        {isMissing && (
          <Note>{t('The one you picked is not installed now, so the first installed one is used.')}</Note>
        )}
        {editors.length > 0 && (
          <Note>
            {t('Results open in')} <bdi dir="ltr">{editors.map(nameOf).join(', ')}</bdi>
          </Note>
        )}
      </SettingsRow>
      {found && chosen !== 'none' && (
        <SettingsRow
          title="When a coding job finishes"
          description="Dorvane listens to each job until it ends and checks the work from its job file, the files changed and the tests."
        >
          <PillChoice
            label={t('When a coding job finishes')}
            value={settings.codingJobFinish === 'tell' ? 'tell' : 'continue'}
            choices={FINISHES}
            onChange={(codingJobFinish) => saveSettings({ codingJobFinish })}
          />
        </SettingsRow>
      )}
    </>
  );
}
