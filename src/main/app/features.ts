// Every feature, one line each. `register` installs handlers and fills slots; it starts nothing.
import { registerDelivery } from '../delivery/register.ts';

export const REGISTRATIONS: readonly (() => void)[] = [
  // One per line.
  registerDelivery,
];
