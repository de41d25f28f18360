// The tools that write documents. Nothing runs until one is used.
import { registerTools } from '../../agent/tools/registry.ts';
import { writingTools } from './tools.ts';
import { stopWriter } from './write-document.ts';

export function registerWriting(): void {
  registerTools(writingTools);
}

export function stopWriting(): void {
  stopWriter();
}
