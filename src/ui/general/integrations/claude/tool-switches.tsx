// What outside assistants can do, each tool with its switch, and what they did last.
import type { ClaudeActivity } from '../../../../shared/team/claude-access.ts';
import { ACCESS_SCOPES, type AccessScope, CLAUDE_TOOLS } from '../../../../shared/team/claude-tools.ts';
import { dateAndTime } from '../../../../shared/language/local-times.ts';
import { Checkbox } from '../../../kit/controls/fields.tsx';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Words } from '../../../kit/language/words.tsx';
import { Muted } from '../../../kit/layout/page.tsx';
import { Stack } from '../../../kit/layout/stack.tsx';
import styles from './claude.module.css';

const SCOPE_HEADINGS: Record<AccessScope, string> = {
  read: phrase('Read: short matching pieces, never everything'),
  write: phrase('Save into Dorvane'),
  run: phrase('Run tasks on this computer'),
};

const ACTIVITY_SHOWN = 20;

export function ToolSwitches(props: { toolsOff: string[]; onSwitch: (tool: string, on: boolean) => void }) {
  const t = useTranslate();
  return (
    <Stack gap={3}>
      <strong>{t('What Claude can do')}</strong>
      <Muted>
        {t('Each needs the permission you gave when you connected. Switch any of them off here.')}
      </Muted>
      {ACCESS_SCOPES.map((scope) => (
        <Stack key={scope} gap={2}>
          <Muted>{t(SCOPE_HEADINGS[scope])}</Muted>
          {CLAUDE_TOOLS.filter((tool) => tool.scope === scope).map(({ name, label }) => (
            <Checkbox
              key={name}
              checked={!props.toolsOff.includes(name)}
              onChange={(on) => props.onSwitch(name, on)}
            >
              {t(label)}
            </Checkbox>
          ))}
        </Stack>
      ))}
    </Stack>
  );
}

function outcomeText(outcome: string): string {
  if (outcome === 'ok') return phrase('Done');
  return outcome === 'refused' ? phrase('Not allowed') : phrase('Did not work');
}

export function RecentActivity({ activity }: { activity: ClaudeActivity[] }) {
  const t = useTranslate();
  const { code } = useUiLanguage();
  return (
    <Stack gap={2}>
      <strong>{t('Recent activity from Claude')}</strong>
      {activity.length === 0 && <Muted>{t('Nothing yet.')}</Muted>}
      <div className={styles.activity}>
        {activity.slice(0, ACTIVITY_SHOWN).map(({ at, via, tool, outcome }, index) => (
          <p key={index}>
            {dateAndTime(at, code)} · <Words text={via} /> · <code dir="ltr">{tool}</code> ·{' '}
            {t(outcomeText(outcome))}
          </p>
        ))}
      </div>
    </Stack>
  );
}
