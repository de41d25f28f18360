// Asks an app itself for one of its operations, through the browser helper in the open tab.
import { isBrowserConnected } from '../../browser/bridge/helpers-present.ts';
import { browserCommand } from '../../browser/bridge/commands.ts';
import { actFailed, type Adapter, type NativePlan, rejected } from '../../desktop/kernel/adapter.ts';
import { integrationById } from './registry.ts';
import { stateInAnswer } from './state.ts';

/** `currentPlan` gives the operation that is under way: nothing else is ever run. */
export function createSemanticAdapter(currentPlan: () => NativePlan | null): Adapter {
  return {
    id: 'app-semantic',
    reachable({ kind }) {
      const plan = kind === 'domain' ? currentPlan() : null;
      const hosts = plan && integrationById(plan.integration)?.hosts;
      return Boolean(hosts?.length) && isBrowserConnected();
    },
    async act(action) {
      if (action.kind !== 'domain') return rejected('this adapter only runs declared operations');
      const plan = currentPlan();
      if (!plan) return actFailed('there is no plan for this operation, so nothing knows what it means');
      const { integration, version, operation, args } = plan;
      if (operation !== action.operation) {
        return actFailed(
          `the plan is for ${operation} and the action is ${action.operation} — refusing rather than running the wrong one`,
        );
      }
      const answer = await browserCommand('app.operation', { integration, version, operation, args });
      if (!answer.ok) return actFailed(answer.error || `${integration} would not run ${operation}`);
      const appState = stateInAnswer(answer.result);
      return { execution: 'accepted', ...(appState && { appState }) };
    },
    async observe() {
      const plan = currentPlan();
      if (!plan || !isBrowserConnected()) return null;
      const { ok, result } = await browserCommand('app.state', { integration: plan.integration });
      const app = ok ? stateInAnswer(result) : null;
      return app && { app };
    },
  };
}
