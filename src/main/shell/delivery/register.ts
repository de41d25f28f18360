// Delivery of finished text into the focused program.
import { registerDeliveryHandlers } from './handlers.ts';

export function registerDelivery(): void {
  registerDeliveryHandlers();
}
