// Asks before a file is changed. The run that wants the change brings its own confirmer.
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { isStrict, type FileConfirmRequest, type FileOpOptions } from '../../../core/files/guard.ts';

/** Why the change may not happen, or null when it may. */
export async function confirmationRefusal(
  request: FileConfirmRequest,
  options: FileOpOptions = {},
): Promise<string | null> {
  if (!isStrict(options)) return null;
  if (!options.confirmFile)
    return `there is nothing here to confirm with, so nothing happened. ${fillPlaceholders(request.detail)}`;
  return (await options.confirmFile(request))
    ? null
    : `that was declined, so nothing happened. ${fillPlaceholders(request.detail)}`;
}
