import { randomUUID } from 'node:crypto';
import { places } from '../places';
import type { PlaceInfo } from '../places/types';
import { addRegistrationCodes } from '../processing/Processing';
import { indexText } from '../store/indexText';
import type { NotificationRow, SpaceRow } from '../store/rows';
import type { Store } from '../store/Store';
import { guidelinesAnnouncement, withAnnouncement } from './announcements';
import { ballGameSpace } from './ballGame';
import { basketballSpace } from './basketball';
import { addEdits } from './edits';
import { seedFlags } from './flags';
import { idOf } from './ids';
import { locations, type PlaceName } from './locations';
import { addNotes } from './notes';
import {
  comments,
  mostCommented,
  mostRemixed,
  publicSpaces,
  remixes,
  type SampleSpace,
  walks,
} from './spaces';
import { sampleUsers } from './users';

/** The sample account with drafts, remixes and every kind of notification. */
const HOST = 'courtyard_notes';
const HOUR = 3_600_000;
const CODES = 5;

/** Public spaces, by trailer, that lead the popular feed or take the app's less common paths. */
const VARIANTS: Record<string, Partial<SpaceRow>> = {
  'harbour-evening': { exploreCount: 1240 },
  'garden-pond': { hideGPS: 1 },
  'gallery-stones': { watermarkTrailerAssetID: null, watermarkTrailerPlaybackID: null },
  'workshop-light': { latitude: null, longitude: null },
};

const userID = (username: string) => idOf('user', username);
const spaceID = (trailer: string) => idOf('space', trailer);
const emailOf = (username: string) => `${username}@plenoro.example`;

/** Fills an empty database with the sample users and spaces. */
export function seed(store: Store): void {
  const hoursAgo = (hours: number) => new Date(store.now() - hours * HOUR).toISOString();
  const announcementModalList = withAnnouncement('', guidelinesAnnouncement(hoursAgo(24)));
  store.setting('flags', () => JSON.stringify({ ...seedFlags, announcementModalList }));
  addUsers(store, hoursAgo);
  publicSpaces.forEach((space, i) => {
    addSpace(store, space, hoursAgo(2 + i * 9 + (i * i) / 3), {
      exploreCount: 40 + ((i * 137) % 900),
      ...VARIANTS[space.trailer],
    });
    addLikesAndComments(store, space, i, hoursAgo);
  });
  addOwnSpaces(store, hoursAgo);
  addSpace(store, ballGameSpace, hoursAgo(24), { id: idOf('space', 'ball-game'), exploreCount: 940 });
  addSpace(store, basketballSpace, hoursAgo(200), { id: idOf('space', 'basketball'), exploreCount: 35 });
  addEdits(store);
  addWalks(store, hoursAgo);
  addNotes(store, hoursAgo);
  const guests = [userID('lemon_and_tile'), userID('doors_of_the_south')];
  addNotifications(store, hoursAgo, addCodes(store, userID(HOST), guests));
}

/** Gives a new user invitation codes and a first follower. */
export function welcome(store: Store, newcomer: string): void {
  addRegistrationCodes(store, newcomer, CODES);
  const team = userID('plenoro');
  if (!store.get('SELECT 1 FROM users WHERE id = :team', { team })) return;
  const createdAt = store.time();
  const target = 'USER';
  store.insert('subscriptions', {
    // Random: anybody could take a predictable ID first, and the newcomer could never sign in.
    id: randomUUID(),
    creatorID: team,
    target,
    objectID: newcomer,
    createdAt,
  });
  store.insert('notifications', {
    id: idOf('hello', newcomer),
    toID: newcomer,
    fromID: team,
    topic: 'USER_FOLLOWED',
    itemType: 'User',
    itemID: team,
    createdAt,
  });
}

type HoursAgo = (hours: number) => string;

function addUsers(store: Store, hoursAgo: HoursAgo): void {
  sampleUsers.forEach(({ username, name, bio, city }, i) => {
    const id = userID(username);
    const createdAt = hoursAgo(24 * (400 - i * 7));
    store.insert('users', {
      id,
      username,
      firstName: name,
      profileUrl: `/places/people/${username}.jpg`,
      bio,
      city,
      status: 'COMPLETE',
      createdAt,
    });
    store.insert('accounts', {
      id,
      username: emailOf(username),
      email: emailOf(username),
      groups: username === 'plenoro' ? ['Employees'] : [],
      confirmed: 1,
      createdAt,
    });
  });
  sampleUsers.forEach(({ username }, i) => {
    sampleUsers.forEach((other, j) => {
      // Every user follows the host, and about a fifth of the others.
      const follows = other.username === HOST || (i * 7 + j * 11) % 5 === 0;
      if (i === j || !follows) return;
      store.insert('subscriptions', {
        id: idOf('follow', username, other.username),
        creatorID: userID(username),
        target: 'USER',
        objectID: userID(other.username),
        createdAt: hoursAgo(30 + ((i * 31 + j * 17) % 2000)),
      });
    });
  });
}

const placeOf = (trailer: string): PlaceInfo | undefined =>
  places.find((place) => place.trailers.includes(trailer));

type Extras = Partial<SpaceRow>;

function addSpace(store: Store, space: SampleSpace, createdAt: string, extras: Extras = {}): void {
  const { trailer, name, caption, creator } = space;
  const place = placeOf(trailer);
  const id = extras.id ?? spaceID(trailer);
  const geo = place ? locations[place.name as PlaceName] : undefined;
  store.insert('spaces', {
    id,
    name,
    caption,
    creatorID: userID(creator),
    roomName: id,
    sessionID: idOf('session', id),
    mapID: place?.mapID ?? null,
    anchorID: place?.anchors[0]?.id ?? null,
    ...(place && geo
      ? {
          placeID: idOf('place', place.name),
          place: { ...geo, address: `${geo.name}, ${geo.city}, ${geo.state}` },
          latitude: geo.latitude,
          longitude: geo.longitude,
          pointOfInterest: {
            id: idOf('place', place.name),
            name: geo.name,
            city: geo.city,
            state: geo.state,
            location: { latitude: geo.latitude, longitude: geo.longitude },
          },
        }
      : {}),
    privacy: 'PUBLIC',
    state: 'SPACE_COMPLETE',
    trailerAssetID: trailer,
    trailerPlaybackID: trailer,
    watermarkTrailerAssetID: trailer,
    watermarkTrailerPlaybackID: trailer,
    trailerReady: 1,
    watermarkTrailerReady: 1,
    createdAt,
    updatedAt: createdAt,
    ...extras,
  });
  indexText(store, 'Space', id, caption);
}

/** Adds likes and comments. The most popular space gets all of them. */
function addLikesAndComments(
  store: Store,
  { trailer, creator }: SampleSpace,
  index: number,
  hoursAgo: HoursAgo,
): void {
  const objectID = spaceID(trailer);
  const others = sampleUsers.filter(({ username }) => username !== creator);
  const age = 2 + index * 9 + (index * index) / 3;
  const popular = trailer === mostCommented;
  others.forEach(({ username }, i) => {
    if (!popular && (i * 5 + index * 3) % 7 > 1 + (index % 4)) return;
    const creatorID = userID(username);
    const createdAt = hoursAgo(age * (0.95 - i / 30));
    store.insert('likes', {
      id: idOf('like', trailer, username),
      creatorID,
      target: 'SPACE',
      objectID,
      createdAt,
    });
  });
  const lines = comments[(placeOf(trailer)?.name ?? 'courtyard') as PlaceName];
  const count = popular ? lines.length : 2 + ((index * 3) % 4);
  for (let i = 0; i < count; i++) {
    const text = lines[popular ? i : (index * 3 + i * 4) % lines.length] as string;
    const id = idOf('comment', trailer, i);
    const creatorID = userID((others[(i * 5 + index) % others.length] as (typeof others)[0]).username);
    store.insert('comments', {
      id,
      spaceID: objectID,
      creatorID,
      text,
      createdAt: hoursAgo(age * (0.9 - i / 32)),
    });
    indexText(store, 'Comment', id, text);
  }
}

/** Adds drafts, a personal space, a failed capture, a pending remix and two finished remixes. */
function addOwnSpaces(store: Store, hoursAgo: HoursAgo): void {
  const own = (key: string, trailer: string, name: string, caption: string, hours: number, extras: Extras) =>
    addSpace(store, { trailer, creator: HOST, name, caption }, hoursAgo(hours), {
      id: idOf('space', key),
      ...extras,
    });
  const unfinished = {
    trailerAssetID: null,
    trailerPlaybackID: null,
    watermarkTrailerAssetID: null,
    watermarkTrailerPlaybackID: null,
    trailerReady: 0,
    watermarkTrailerReady: 0,
  } as const;
  own('draft', 'courtyard-arches', 'The gate, second try', 'Waiting for the jasmine.', 20, {
    privacy: 'PRIVATE',
  });
  own('draft-two', 'garden-pond', 'A pond, far from home', '', 70, { privacy: 'PRIVATE' });
  own('personal', 'courtyard-vines', 'For the family', 'Lunch is on Sunday, come through the gate.', 50, {
    privacy: 'PERSONAL',
  });
  own('failed', 'courtyard-fountain', 'Fountain at noon', '', 85, {
    privacy: 'PRIVATE',
    deletedAt: hoursAgo(84),
    mapID: null,
    anchorID: null,
    ...unfinished,
  });
  // Listed as processing at first, until the service makes it a draft.
  own('remix-to-edit', 'harbour-houses', 'A harbour café of our own', '', 0, {
    privacy: 'PRIVATE',
    state: 'REMIX_PENDING',
    remixParentID: spaceID('harbour-houses'),
    ...unfinished,
  });
  own(
    'remix',
    'reading-room-shelves',
    'The Reading Room, up the ladder',
    'A remix with our own way along the shelves. Thank you, @the_reading_room. #remix #books',
    10,
    { remixParentID: spaceID('reading-room-evening'), exploreCount: 64 },
  );
  addSpace(
    store,
    {
      trailer: 'courtyard-fountain',
      creator: 'lantern_makers',
      name: 'Once around the fountain',
      caption: 'A remix of Lemon Court by @courtyard_notes. We stayed close to the water. #remix #water',
    },
    hoursAgo(50),
    { id: idOf('space', 'fountain-remix'), remixParentID: spaceID(mostCommented), exploreCount: 118 },
  );
  remixes.forEach((remix, index) => {
    addSpace(store, remix, hoursAgo(280 + index * 20), {
      id: idOf('space', `${mostRemixed}-remix-${index}`),
      remixParentID: spaceID(mostRemixed),
      exploreCount: Math.floor(40 / (index + 1) ** 1.7),
    });
  });
}

/** Adds enough old spaces to one account, and notifications of them, for both lists to have a second page. */
function addWalks(store: Store, hoursAgo: HoursAgo): void {
  walks.forEach((walk, index) => {
    const id = idOf('space', `walk-${index}`);
    const createdAt = hoursAgo(1000 + index * 168);
    addSpace(store, walk, createdAt, { id });
    store.insert('notifications', {
      id: idOf('notification', id),
      toID: userID(HOST),
      fromID: userID(walk.creator),
      topic: 'SPACE_PUBLISHED',
      itemType: 'Space',
      itemID: id,
      status: 'READ',
      createdAt,
    });
  });
}

function addNotifications(store: Store, hoursAgo: HoursAgo, claimedCode: string | null): void {
  const toID = userID(HOST);
  const mention = (objectID: string) =>
    store.get<{ id: string }>('SELECT id FROM mentions WHERE objectID = :objectID AND userID = :toID', {
      objectID,
      toID,
    })?.id ?? null;
  const comment = (name: string, hours: number, text: string, creator: string, under = 'courtyard-vines') => {
    const id = idOf('comment', name);
    store.insert('comments', {
      id,
      spaceID: spaceID(under),
      creatorID: userID(creator),
      text,
      createdAt: hoursAgo(hours),
    });
    indexText(store, 'Comment', id, text);
    return id;
  };
  const bench = 'We built the bench, so we may say it: best seat in the yard.';
  const commented = comment('commented', 3, bench, 'the_workshop', mostCommented);
  const mentioning = comment('mentioning', 4, 'This belongs next to yours, @courtyard_notes.', 'window_seat');
  const liked = comment('liked', 12, 'It needs a ladder by now. We can lend you one.', HOST);
  const commentLike = idOf('like', 'comment');
  store.insert('likes', {
    id: commentLike,
    creatorID: userID('climbing_roses'),
    target: 'COMMENT',
    objectID: liked,
    createdAt: hoursAgo(11),
  });
  const remix = idOf('space', 'fountain-remix');
  const rows: [
    hours: number,
    topic: string,
    from: string | null,
    itemType: NotificationRow['itemType'],
    itemID: string | null,
  ][] = [
    [1, 'SPACE_LIKED', 'the_slow_walk', 'Like', idOf('like', mostCommented, 'the_slow_walk')],
    [2, 'SPACE_PUBLISHED', 'harbour_walks', 'Space', spaceID('harbour-evening')],
    [3, 'SPACE_COMMENTED', 'the_workshop', 'Comment', commented],
    [4, 'COMMENT_MENTION_CREATED', 'window_seat', 'Mention', mention(mentioning)],
    [6, 'USER_FOLLOWED', 'morning_market', 'User', userID('morning_market')],
    [11, 'COMMENT_LIKED', 'climbing_roses', 'Like', commentLike],
    [18, 'SPACE_TRAILER_READY', null, 'Space', idOf('space', 'draft')],
    [19, 'SPACE_READY', null, 'Space', idOf('space', 'draft')],
    [30, 'REGISTRATION_CODE_CLAIMED', 'lemon_and_tile', 'RegistrationCode', claimedCode],
    [49, 'SPACE_REMIXED', 'lantern_makers', 'Space', remix],
    [50, 'SPACE_MENTION_CREATED', 'lantern_makers', 'Mention', mention(remix)],
    [84, 'SPACE_FAILED', null, 'Space', idOf('space', 'failed')],
    [120, 'MORE_CODES_REQUEST_ACCEPTED', null, null, null],
  ];
  for (const [hours, topic, from, itemType, itemID] of rows) {
    store.insert('notifications', {
      id: idOf('notification', topic),
      toID,
      fromID: from && userID(from),
      topic,
      itemType,
      itemID,
      status: hours < 10 ? 'UNREAD' : 'READ',
      createdAt: hoursAgo(hours),
    });
  }
}

/** Adds invitation codes, those of `guests` claimed and one more shared. Returns the first code. */
function addCodes(store: Store, ownerID: string, guests: string[]): string | null {
  addRegistrationCodes(store, ownerID, CODES);
  const codes = store.all<{ id: string }>(
    'SELECT id FROM registrationCodes WHERE ownerID = :ownerID ORDER BY createdAt',
    { ownerID },
  );
  for (const [i, { id }] of codes.slice(0, guests.length + 1).entries()) {
    store.update('registrationCodes', id, { shareStatus: 'SHARED', usedByID: guests[i] ?? null });
  }
  return codes[0]?.id ?? null;
}
