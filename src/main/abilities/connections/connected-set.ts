// Which services are connected right now, in memory only. The status read fills it, and every call keeps it current.

const connected = new Map<string, boolean>();

export function setConnected(name: string, isOn: boolean): void {
  connected.set(name, isOn);
}

export function isConnected(name: string): boolean {
  return connected.get(name) === true;
}

/** @public The Integrations page */
export function clearConnected(): void {
  connected.clear();
}

/**
 * In the order in which they were first heard of.
 * @public The Integrations page
 */
export function connectedNames(): string[] {
  return [...connected].filter(([, isOn]) => isOn).map(([name]) => name);
}
