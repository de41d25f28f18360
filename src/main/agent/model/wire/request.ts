// The body and the headers of a chat-completions request.
import type { AgentTurn } from '../../../../shared/agent/action.ts';
import type { AskAgentOptions } from '../../../../shared/agent/model-call.ts';
import { counted } from '../../../../shared/text/strings.ts';
import type { AgentRoute } from '../routes.ts';

const DEFAULT_MAX_TOKENS = 2500;
const THINKING_MAX_TOKENS = 3000;
const THINKING_EFFORT = 'low';
const SKILL_HINT = /^[a-z0-9][a-z0-9.+#-]{0,31}$/;

export function isStreaming({ onSay, onText }: AskAgentOptions): boolean {
  return Boolean(onSay ?? onText);
}

function turnContent({ text, images = [] }: AgentTurn, canSee: boolean) {
  if (images.length === 0) return text;
  if (!canSee) {
    return `${text}\n\n[${counted(images.length, 'screenshot')} could not be sent: the backup model that is answering this turn cannot see images. Do not guess what is on the screen. Use a tool that reports it in text, or say you need the main model back.]`;
  }
  return [
    { type: 'text', text },
    ...images.flatMap(({ dataUrl, detail = 'high', name }) => [
      ...(name ? [{ type: 'text', text: `${name}:` }] : []),
      { type: 'image_url', image_url: { url: dataUrl, detail } },
    ]),
  ];
}

export function requestBody(route: AgentRoute, options: AskAgentOptions): string {
  const thinking = options.think === true;
  return JSON.stringify({
    model: route.model,
    messages: [
      { role: 'system', content: options.system },
      ...options.turns.map((turn) => ({ role: turn.role, content: turnContent(turn, route.vision) })),
    ],
    temperature: options.temperature ?? 0,
    ...(isStreaming(options) && { stream: true, stream_options: { include_usage: true } }),
    ...(options.json && { response_format: { type: 'json_object' } }),
    max_tokens: options.maxTokens ?? (thinking ? THINKING_MAX_TOKENS : DEFAULT_MAX_TOKENS),
    thinking: { type: thinking ? 'enabled' : 'disabled' },
    ...(thinking && { reasoning_effort: THINKING_EFFORT }),
  });
}

export function skillHeaders({ skillHints = [], skillPin }: AskAgentOptions): Record<string, string> {
  return {
    ...(skillHints.length > 0 && {
      'x-dorvane-skill-hints': skillHints.filter((hint) => SKILL_HINT.test(hint)).join(','),
    }),
    ...(skillPin && { 'x-dorvane-skill-pin': skillPin }),
  };
}
