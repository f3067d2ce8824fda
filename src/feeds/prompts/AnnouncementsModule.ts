export { Announcements } from './Announcements';
export { AnnouncementsContext, AnnouncementsContextContainer } from './AnnouncementsContext';
export { DATE_FORMAT_STRING, formatDate, parseDate } from './announcementDates';
export { ANNOUNCEMENTS_SEEN_DATE_KEY, useSeenAnnouncements } from './useSeenAnnouncements';
