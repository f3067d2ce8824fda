/** The text under which people see the number of a build. */
export const formatBuildNumber = (buildNumber?: string | null): string => buildNumber ?? '';
