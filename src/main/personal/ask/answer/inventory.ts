// How much the user has of each kind, for the model and for an answer that found nothing.
import { orElse } from '../../../../shared/basics/attempt.ts';
import type { AskInventory, LocalSource } from '../../../../shared/ask/records.ts';
import { ASK_SERVICES, type AskService, SERVICE_LABELS } from '../../../../shared/ask/services.ts';
import type { AskSources } from '../material/ask-sources.ts';

export async function inventoryOf(
  sources: AskSources,
  connected: readonly AskService[],
): Promise<AskInventory> {
  const counts = await sources.graphCounts?.().catch(() => null);
  return {
    meetings: sources.meetings().length,
    notes: sources.notes().filter(({ archived }) => !archived).length,
    memory: orElse(() => sources.memoryCount?.() ?? 0, 0),
    ...counts,
    connected: [...connected],
    notConnected: ASK_SERVICES.filter((service) => !connected.includes(service)),
  };
}

function labels(services: readonly AskService[]): string {
  return services.map((service) => SERVICE_LABELS[service]).join(', ') || 'none';
}

export function inventoryLine(inventory: AskInventory): string {
  const { meetings, notes, memory, said, sessions = 0, files = 0, connected, notConnected } = inventory;
  const indexed =
    said === undefined
      ? ''
      : ` ${said} dictation(s), ${sessions} request(s) Dorvane worked on, ${files} file(s) and document(s).`;
  return (
    `What the user has: ${meetings} recorded meeting(s) in all, ${notes} note(s), ` +
    `${memory} memory entr${memory === 1 ? 'y' : 'ies'}.${indexed} ` +
    `Connected apps: ${labels(connected)}. Not connected: ${labels(notConnected)}.`
  );
}

export function localSources(inventory: AskInventory, isAboutMeeting: boolean): LocalSource[] {
  if (isAboutMeeting) return ['meetings'];
  const { meetings, notes, memory, said = 0, sessions: work = 0, files = 0 } = inventory;
  const counts: [LocalSource, number][] = Object.entries({ meetings, notes, memory, said, work, files }).map(
    ([name, count]) => [name as LocalSource, count],
  );
  return counts.filter(([, count]) => count > 0).map(([name]) => name);
}
