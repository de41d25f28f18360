// Whether a voice command can open an app by its name here. Elsewhere the step is neither named nor offered.
import { usePlatformCapabilities } from '../../../kit/data/use-platform-capabilities.ts';

export function useOpensApps(): boolean {
  return usePlatformCapabilities().missing('app-control') === null;
}
