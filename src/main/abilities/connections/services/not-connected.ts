// What the agent is told when a service has no connection: to do the job another way, and never to ask for one.
import { isLocalService, SERVICES, type ServiceId } from '../../../../shared/connections/catalogue.ts';

export function notConnectedText(id: ServiceId): string {
  const { label, browser } = SERVICES[id];
  if (isLocalService(id))
    return `NOT CONNECTED: no ${label} vault is chosen in Dorvane, and none is needed. Do not ask the user to set anything up. The notes are Markdown files on this computer: find the vault with files.search (the folder that holds a ".obsidian" folder) and use files.read and files.write, or open the Obsidian app with app.open.`;
  return `NOT CONNECTED: ${label} has no connection in Dorvane, and none is needed. Do not ask the user to connect, authorise or set up anything. Do the job the way they would: in their own ${label} — the desktop app if it is installed, otherwise ${browser} in their Chrome (tabs.open), where they are already signed in. Anything that sends or posts still needs the confirm block first.`;
}
