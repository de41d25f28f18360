// Which prompts Dorvane answers without asking the person, and how.
import { type ApprovalLevel, securityLevel } from '../../../../../shared/agent/safety/approval-levels.ts';
import type { RunBounds } from '../../../../../shared/agent/safety/run-bounds.ts';
import type { Settings } from '../../../../../shared/settings/settings.ts';
import type { SeenQuestion } from '../signals/prompts.ts';

const RISKY = new RegExp(
  [
    String.raw`\b(?:delet|remov|drop|wip|eras|purg|destroy|truncat|overwrit|replac|forc|push|publish|deploy|releas)`,
    String.raw`\b(?:pay|purchas|buy|charg|subscri|uninstall|global|admin|credential|secret|permanent)`,
    String.raw`\b(?:rmdir|reset|revert|rebase|billing|sudo|production)`,
    String.raw`\b(?:rm|key|prod)\b`,
    String.raw`(?<!\S)-g(?![\w-])`,
  ].join('|'),
  'i',
);

/** The answer, which is empty for Enter. Null leaves it to the person. */
export function autoAnswer(question: SeenQuestion, level: ApprovalLevel): string | null {
  const { kind, text, options, answerBy, confidence, seen } = question;
  if (level !== 'money' || confidence !== 'pattern' || answerBy !== 'type') return null;
  // What a prompt is about often stands above it.
  if ([text, ...options, ...seen].some((line) => RISKY.test(line))) return null;
  if (kind === 'enter') return '';
  if (kind === 'yes-no') return 'yes';
  return kind === 'choice' && /^yes\b/i.test(options[0] ?? '') ? '1' : null;
}

/**
 * At which level a job's prompts are answered, under the limits of the run that started it. Where those name what the
 * run may touch or whom it may write to, nothing in a prompt shows that it keeps to them, so the person decides.
 */
export function answerLevel(
  settings: Pick<Settings, 'agentSecurity' | 'agentAskFirst'>,
  { approval, askFirst, mode, scopes, sendsTo }: RunBounds,
): ApprovalLevel {
  if (mode === 'ask' || scopes || sendsTo?.length) return 'every';
  return approval ?? securityLevel(askFirst ? { ...settings, agentAskFirst: true } : settings);
}
