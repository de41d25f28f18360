// The icon of a kind of step.
import { createElement } from 'react';
import type { ActionStep } from '../../../../shared/commands/action-plan.ts';
import { stepKindIcon } from './steps.ts';

export function StepIcon({ kind, size = 16 }: { kind: ActionStep['kind']; size?: number }) {
  return createElement(stepKindIcon(kind), { size, 'aria-hidden': true });
}
