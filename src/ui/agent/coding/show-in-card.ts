// Puts the terminals of coding jobs on the agent card.
import { terminalsView } from '../card/slots.ts';
import { Terminals } from './terminals.tsx';

export function showTerminalsInCard(): void {
  if (terminalsView.isEmpty) terminalsView.fill(Terminals);
}
