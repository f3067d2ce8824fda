/** Formats the local time of day with its time zone. */
export const formatTime = (time: number | Date): string => new Date(time).toTimeString();
