// What the Meetings page asks of the user's rules.
import { randomBytes } from 'node:crypto';
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { asString, requireBoolean, requireString } from '../../../../shared/basics/records.ts';
import type { MeetingRule } from '../../../../shared/meetings/records.ts';
import { handle } from '../../../core/bridge/handle.ts';
import { deleteRule, listRules, saveRule } from '../store/people.ts';
import { parseRule } from './parse-rule.ts';

function addRule(text: string): MeetingRule[] {
  const id = `rule-${Date.now()}-${randomBytes(4).toString('hex')}`;
  return text.trim() ? saveRule(parseRule(text, id)) : listRules();
}

function toggleRule(ruleId: string, enabled: boolean): MeetingRule[] {
  const rule = listRules().find(({ id }) => id === ruleId);
  return rule ? saveRule({ ...rule, enabled }) : listRules();
}

export function handleRules(): Unsubscribe[] {
  return [
    handle('meet:rules', listRules),
    handle('meet:add-rule', (text) => addRule(requireString(text, 'A rule'))),
    handle('meet:toggle-rule', (ruleId, enabled) =>
      toggleRule(asString(ruleId), requireBoolean(enabled, "The rule's switch")),
    ),
    handle('meet:delete-rule', (ruleId) => deleteRule(asString(ruleId))),
  ];
}
