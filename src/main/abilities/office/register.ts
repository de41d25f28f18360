// Working in Word, Excel and Outlook. Nothing is asked of them until a tool is used.
import { registerTools } from '../../agent/tools/registry.ts';
import { officeToolSpecs } from './tools.ts';

export function registerOffice(): void {
  registerTools(officeToolSpecs);
}
