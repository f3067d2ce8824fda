const MINUTE = 60;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

const SECOND = { seconds: 1, short: 's', long: 'second' };
const UNITS = [
  { seconds: 365 * DAY, short: 'y', long: 'year' },
  { seconds: 30 * DAY, short: 'mo', long: 'month' },
  { seconds: 7 * DAY, short: 'w', long: 'week' },
  { seconds: DAY, short: 'd', long: 'day' },
  { seconds: HOUR, short: 'h', long: 'hour' },
  { seconds: MINUTE, short: 'm', long: 'minute' },
];

type Time = string | number | Date;

/** A time that is invalid or in the future (the device's clock may be behind) counts as one second ago. */
function elapsed(since: Time, now: number) {
  const seconds = Math.max(1, (now - new Date(since).getTime()) / 1000 || 0);
  const unit = UNITS.find((candidate) => seconds >= candidate.seconds) ?? SECOND;
  return { count: Math.floor(seconds / unit.seconds), unit };
}

/** The elapsed time in its short form, such as "3d". Callers append " ago". */
export function getTimeDiff(since: Time, now = Date.now()): string {
  const { count, unit } = elapsed(since, now);
  return `${count}${unit.short}`;
}

/** The elapsed time in words, such as "3 days". Callers append " ago". */
export function getLongTimeDiff(since: Time, now = Date.now()): string {
  const { count, unit } = elapsed(since, now);
  return `${count} ${unit.long}${count === 1 ? '' : 's'}`;
}
