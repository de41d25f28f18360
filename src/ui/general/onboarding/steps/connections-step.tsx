// Connecting Google and the other services that the agent can use.
import { asksBeforeSending } from '../../../../shared/agent/safety/approval-levels.ts';
import { type IntegrationsView, offeredServices } from '../../../../shared/connections/view.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { ConnectedServicesList } from '../../integrations/connected-services-list.tsx';
import { DoneLine, StepHeading, type StepProps } from './step-parts.tsx';
import styles from './steps.module.css';
import { useMoveOn } from './use-move-on.ts';

function allConnected(view: IntegrationsView): boolean {
  const offered = offeredServices(view);
  return offered.length > 0 && offered.every(({ connected }) => connected);
}

export function ConnectionsStep({ texts: { permissions: texts }, settings, ...signals }: StepProps) {
  const { data: view } = useBridgeData(() => dorvane.integrations.status(), {
    follow: dorvane.integrations.onChanged,
    onFocus: true,
  });
  const isDone = view !== undefined && allConnected(view);
  useMoveOn('permissions', isDone, signals);
  return (
    <>
      <StepHeading title={texts.title} lede={asksBeforeSending(settings) ? texts.lede : texts.ledeSends} />
      <div className={styles.panel}>
        <ConnectedServicesList />
      </div>
      {isDone && <DoneLine>{texts.allDone}</DoneLine>}
    </>
  );
}
