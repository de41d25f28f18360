// What the program's start needs of footage editing: its tools, and the card's way to its files and exports.
import { registerTools } from '../../agent/tools/registry.ts';
import { footageEdits } from '../video-projects/slots.ts';
import { footageToolSpecs } from './tools.ts';

export function registerFootage(): void {
  registerTools(footageToolSpecs);
  footageEdits.fill({
    loadEdl: async (id) => (await import('./store/edl-store.ts')).loadEdl(id),
    cancelExport: async (id) => (await import('./export/live-exports.ts')).cancelExport(id),
  });
}
