/** Formats the local time of day with its time zone. */
export const timeOf = (time: number | Date): string => new Date(time).toTimeString();
