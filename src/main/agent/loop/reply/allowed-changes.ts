// A card that listed what becomes of a file also stands for the card that the file's own tool would show in that step.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import type { FileConfirmRequest } from '../../../core/files/guard.ts';
import { changesOf } from './plain-words.ts';

/** By step, as they were listed. */
const allowed = new WeakMap<ToolCall, ReadonlySet<string>>();

const keyOf = ({ action, path }: Pick<FileConfirmRequest, 'action' | 'path'>) => `${action} ${path}`;

export function allowChanges(call: ToolCall): void {
  allowed.set(call, new Set(changesOf(call).map(keyOf)));
}

export function isAllowedChange(call: ToolCall, request: FileConfirmRequest): boolean {
  return allowed.get(call)?.has(keyOf(request)) === true;
}
