// Reads a step of live mode as a voice command, or as a page of Dorvane's own to be opened.
import { platform } from '../../../../platform/current.ts';
import { type ActionPlan, rulePlan } from '../../../../shared/commands/action-plan.ts';
import { said } from '../../../../shared/language/said.ts';
import type { CommandContext } from '../../commands/recognise/context.ts';
import { parseAction } from '../../commands/recognise/decide.ts';
import { isDestination } from '../../commands/recognise/open.ts';
import { doneLabel } from '../../commands/tables/done-texts.ts';
import { ownPages } from '../slots.ts';

export function parseStep(step: string, context: CommandContext): ActionPlan | null {
  const plan = parseAction(step, context);
  const page = ownPages.current?.(step);
  if (!page) return plan;
  // On Windows, "settings" are first its own.
  const known = plan && isDestination(page.name) && platform().app.os === 'win32' ? plan.steps : [];
  return rulePlan(
    'open',
    doneLabel('Opened {name}', { name: said(page.title) }),
    [...known, { kind: 'page', target: page.route }],
    "a page of Dorvane's own",
  );
}
