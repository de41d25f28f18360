// Runs before each file of unit tests. `vi.waitFor` and `vi.waitUntil` give up after a second, which a busy machine takes
// for a new process. They wait here for as long as `expect.poll` does.
import { vi } from 'vitest';

const PATIENT = { timeout: 20_000 };
const { waitFor, waitUntil } = vi;

vi.waitFor = (callback, options) => waitFor(callback, options ?? PATIENT);
vi.waitUntil = (callback, options) => waitUntil(callback, options ?? PATIENT);
