import { containerOf } from '#/data/containerOf';
import { useRegistrationCodes } from '#/data/registrationCodes/registrationCodeContainers';

function useAvailableCodesCount() {
  const { codes } = useRegistrationCodes({});
  return { count: codes.filter(({ shareStatus }) => shareStatus === 'NOT_SHARED').length };
}

/** Counts the invitation codes that the signed-in user has not shared yet. */
export const AvailableCodesCountContainer = containerOf(useAvailableCodesCount);
