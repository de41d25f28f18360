// What the members of a workspace have shared, as far as the user may see it.
import { useState } from 'react';
import { asRecord } from '../../../../shared/basics/records.ts';
import { type Sayable } from '../../../../shared/language/said.ts';
import { readSharedItems, type SharedItem, type WorkspaceRole } from '../../../../shared/team/workspace.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { readRole } from '../workspace/read-workspace.ts';

export interface SharedMemory {
  /** Undefined until they have been read. */
  items: SharedItem[] | undefined;
  role: WorkspaceRole;
  /** In English, or the server's own. */
  message: Sayable | undefined;
  setMessage: (message: Sayable | undefined) => void;
  /** Gives whether it worked. By then the items are fresh. */
  post: (path: string, body: object) => Promise<boolean>;
}

async function readAll() {
  const { ok, body, message } = await dorvane.org.call('/api/org/memory', 'GET');
  const { items, role } = asRecord(body);
  return { items: ok ? readSharedItems(items) : [], role: readRole(role), message: ok ? undefined : message };
}

export function useSharedMemory(): SharedMemory {
  const [message, setMessage] = useState<Sayable>();
  const { data, set } = useBridgeData(readAll);
  return {
    items: data?.items,
    role: data?.role ?? 'member',
    message: message ?? data?.message,
    setMessage,
    async post(path, body) {
      const answer = await dorvane.org.call(path, 'POST', body);
      setMessage(answer.ok ? undefined : answer.message);
      if (answer.ok) set(await readAll());
      return answer.ok;
    },
  };
}
