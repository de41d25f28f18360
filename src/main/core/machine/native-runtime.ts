// Microsoft's Visual C++ runtime, without which Windows cannot load the libraries that run models.
import { outsideAddress } from '../net/addresses.ts';
import { isWindows } from './os.ts';

/** Windows words the reason in its own language, and then names the library that it could not load. */
const MODEL_LIBRARY = /onnxruntime_binding\.node/;

/** What to install, when that is why a worker's libraries did not load; otherwise the message as it is. */
export function explainLoadFailure(message: string): string {
  if (!isWindows() || !MODEL_LIBRARY.test(message)) return message;
  return `This needs Microsoft's Visual C++ runtime, which is missing or too old. Install it from ${outsideAddress('visualCppRuntime')}, then try again.`;
}
