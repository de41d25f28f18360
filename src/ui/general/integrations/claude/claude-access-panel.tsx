// How outside assistants connect to Dorvane, and what they may do.
import type { AccessPatch, ClaudeAccessState } from '../../../../shared/team/claude-access.ts';
import { ServiceMark } from '../../../kit/brand/service-mark.tsx';
import { dorvane } from '../../../kit/bridge.ts';
import { ExternalLink } from '../../../kit/controls/button.tsx';
import { CopyButton } from '../../../kit/controls/copy-button.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Muted } from '../../../kit/layout/page.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import { ToggleRow } from '../../../kit/settings/settings-rows.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import { AccessKeys } from './access-keys.tsx';
import { ConnectedApps } from './grants.tsx';
import { CopyField } from './copy-field.tsx';
import { RecentActivity, ToolSwitches } from './tool-switches.tsx';
import { claudeCodeCommand } from './addresses.ts';

export function ClaudeAccessPanel() {
  const t = useTranslate();
  const { data: state, set: setState } = useBridgeData(() => dorvane.claudeAccess.get(), { area: 'claude' });
  if (!state) return null;
  const change = (patch: AccessPatch) => void dorvane.claudeAccess.set(patch).then(setState, () => {});
  return (
    <Stack gap={5}>
      <Muted>
        {t(
          'Let Claude search your dictations and notes, read what Dorvane remembers, and — if you allow it — give Dorvane a task on this computer. Dorvane must be open for Claude to reach it.',
        )}
      </Muted>
      {state.signedIn ? (
        <Access state={state} setState={setState} change={change} />
      ) : (
        <Notice>{t('Sign in first.')}</Notice>
      )}
    </Stack>
  );
}

export interface AccessProps {
  state: ClaudeAccessState;
  setState: (state: ClaudeAccessState) => void;
}

function Access({ state, setState, change }: AccessProps & { change: (patch: AccessPatch) => void }) {
  const t = useTranslate();
  const { connectorsPage, enabled, allowTasks, error } = state;
  return (
    <>
      {connectorsPage ? (
        <SignInSteps link={state.serverUrl} connectorsPage={connectorsPage} />
      ) : (
        <Notice>{t('Only programs on this computer can connect, each with an access key.')}</Notice>
      )}
      <ConnectedApps state={state} setState={setState} />
      <AccessKeys state={state} setState={setState} />
      {error && <Notice tone="danger">{t(error)}</Notice>}
      <div>
        <ToggleRow
          title="Answer Claude from this computer"
          enabled={enabled}
          onChange={(on) => change({ enabled: on })}
        />
        <ToggleRow
          title="Claude may start tasks here"
          description="A task from Claude works at the level you chose in Settings → Agent → When it asks you first, like a task you typed. When it needs your OK, it asks on this screen, and in Telegram if it is linked."
          enabled={allowTasks}
          onChange={(on) => change({ allowTasks: on })}
        />
      </div>
      <ToolSwitches toolsOff={state.toolsOff} onSwitch={(tool, on) => change({ tool, on })} />
      <RecentActivity activity={state.activity} />
    </>
  );
}

/** For a hosted service, which Claude can reach and sign in to. */
function SignInSteps({ link, connectorsPage }: { link: string; connectorsPage: string }) {
  const t = useTranslate();
  return (
    <Stack gap={3}>
      <Row gap={3}>
        <ServiceMark id="claude" size={22} />
        <strong>{t('Connect Claude')}</strong>
      </Row>
      <Muted>
        {t(
          'No key or code needed: add Dorvane as a custom connector in Claude, then sign in with the Google account you use for Dorvane.',
        )}
      </Muted>
      <Row>
        <span>1.</span> {t('Copy the connector link')}{' '}
        <CopyButton text={link} label="Copy the connector link" />
      </Row>
      <Row>
        <span>2.</span> <ExternalLink href={connectorsPage}>{t("Open Claude's connectors")}</ExternalLink>{' '}
        {t('then Add custom connector, paste the link, and sign in.')}
      </Row>
      <CopyField label={t('Connector link')} text={link} />
      <strong>Claude Code</strong>
      <Muted>{t('Run this once in a terminal; Claude Code opens the browser to sign in.')}</Muted>
      <CopyField label={t('Claude Code command')} text={claudeCodeCommand(link)} />
    </Stack>
  );
}
