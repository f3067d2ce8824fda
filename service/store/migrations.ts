/** Part of a trigger: counts the place of a public space, and adds it if no other uses it. */
const COUNT_PLACE = `
    INSERT INTO places (id, name, latitude, longitude, address, city, state, uses)
      SELECT new.placeID, coalesce(new.place ->> 'name', ''), new.place ->> 'latitude', new.place ->> 'longitude',
        new.place ->> 'address', new.place ->> 'city', new.place ->> 'state', 1
      WHERE new.isPublic AND new.placeID IS NOT NULL
      ON CONFLICT DO UPDATE SET uses = uses + 1;`;

/**
 * Schema migrations, in order. Never edit a released migration; append a new one. Columns are named after the
 * GraphQL fields, so that rows resolve without mapping.
 */
export const migrations = [
  `
  CREATE TABLE settings (name TEXT PRIMARY KEY, value TEXT NOT NULL);

  CREATE TABLE accounts (
    id TEXT PRIMARY KEY,
    username TEXT NOT NULL UNIQUE COLLATE NOCASE,
    email TEXT COLLATE NOCASE,
    phoneNumber TEXT,
    passwordHash TEXT,
    provider TEXT NOT NULL DEFAULT 'COGNITO',
    attributes TEXT NOT NULL DEFAULT '{}',
    groups TEXT NOT NULL DEFAULT '[]',
    confirmed INTEGER NOT NULL DEFAULT 0,
    createdAt TEXT NOT NULL DEFAULT ''
  );
  CREATE INDEX accountsByEmail ON accounts (email);
  CREATE INDEX accountsByPhone ON accounts (phoneNumber);
  CREATE TABLE sessions (
    id TEXT PRIMARY KEY,
    accountID TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
    refreshTokenHash TEXT NOT NULL UNIQUE,
    startedAt INTEGER NOT NULL,
    endsAt INTEGER NOT NULL
  );
  CREATE INDEX sessionsByAccount ON sessions (accountID);
  CREATE TABLE codes (
    id TEXT PRIMARY KEY,
    accountID TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
    purpose TEXT NOT NULL,
    code TEXT NOT NULL,
    sentTo TEXT NOT NULL,
    sentAt INTEGER NOT NULL,
    endsAt INTEGER NOT NULL,
    tries INTEGER NOT NULL DEFAULT 0,
    used INTEGER NOT NULL DEFAULT 0
  );
  CREATE INDEX codesByAccount ON codes (accountID, purpose, sentAt);

  CREATE TABLE users (
    id TEXT PRIMARY KEY,
    username TEXT UNIQUE COLLATE NOCASE,
    firstName TEXT,
    lastName TEXT,
    profileUrl TEXT,
    bio TEXT,
    city TEXT,
    birthday TEXT,
    marketingOptIn INTEGER,
    status TEXT,
    referralCode TEXT UNIQUE,
    referredBy TEXT,
    announcementAcknowledgedDate TEXT,
    codesRequested INTEGER NOT NULL DEFAULT 0,
    createdAt TEXT NOT NULL
  );

  CREATE TABLE places (
    id TEXT PRIMARY KEY,
    name TEXT NOT NULL,
    latitude REAL,
    longitude REAL,
    address TEXT,
    city TEXT,
    state TEXT
  );

  CREATE TABLE spaces (
    id TEXT PRIMARY KEY,
    name TEXT NOT NULL,
    caption TEXT,
    pointOfInterest TEXT,
    placeID TEXT,
    roomName TEXT,
    creatorID TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    mapID TEXT,
    anchorID TEXT,
    sessionID TEXT,
    privacy TEXT NOT NULL DEFAULT 'PRIVATE',
    state TEXT NOT NULL DEFAULT 'PENDING_UPLOAD',
    hideGPS INTEGER NOT NULL DEFAULT 0,
    latitude REAL,
    longitude REAL,
    trailerAssetID TEXT,
    trailerPlaybackID TEXT,
    watermarkTrailerAssetID TEXT,
    watermarkTrailerPlaybackID TEXT,
    trailerReady INTEGER NOT NULL DEFAULT 0,
    watermarkTrailerReady INTEGER NOT NULL DEFAULT 0,
    exploreCount INTEGER NOT NULL DEFAULT 0,
    crop TEXT,
    remixCrop TEXT,
    trailerPath TEXT,
    remixParentID TEXT,
    createdAt TEXT NOT NULL,
    updatedAt TEXT NOT NULL,
    deletedAt TEXT
  );
  CREATE INDEX spacesByCreator ON spaces (creatorID, createdAt);
  CREATE INDEX spacesByUpdate ON spaces (updatedAt);
  CREATE INDEX spacesByParent ON spaces (remixParentID);
  CREATE INDEX spacesByPlace ON spaces (placeID);
  CREATE INDEX spacesBySession ON spaces (sessionID);
  CREATE TABLE spaceTags (
    spaceID TEXT NOT NULL REFERENCES spaces ON DELETE CASCADE,
    tag TEXT NOT NULL COLLATE NOCASE,
    PRIMARY KEY (tag, spaceID)
  ) WITHOUT ROWID;
  CREATE INDEX tagsBySpace ON spaceTags (spaceID);
  CREATE TABLE feedVersions (
    version INTEGER NOT NULL,
    position INTEGER NOT NULL,
    spaceID TEXT NOT NULL,
    PRIMARY KEY (version, position)
  ) WITHOUT ROWID;
  CREATE TABLE exploreTokens (
    token TEXT PRIMARY KEY,
    spaceID TEXT NOT NULL REFERENCES spaces ON DELETE CASCADE,
    createdAt INTEGER NOT NULL
  );

  CREATE TABLE comments (
    id TEXT PRIMARY KEY,
    spaceID TEXT NOT NULL REFERENCES spaces ON DELETE CASCADE,
    creatorID TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    text TEXT NOT NULL,
    createdAt TEXT NOT NULL,
    updatedAt TEXT
  );
  CREATE INDEX commentsBySpace ON comments (spaceID, createdAt, id);
  CREATE INDEX commentsByCreator ON comments (creatorID);
  CREATE TABLE likes (
    id TEXT PRIMARY KEY,
    creatorID TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    target TEXT NOT NULL,
    objectID TEXT NOT NULL,
    createdAt TEXT NOT NULL,
    UNIQUE (objectID, creatorID)
  );
  CREATE INDEX likesByCreator ON likes (creatorID);
  CREATE TABLE subscriptions (
    id TEXT PRIMARY KEY,
    creatorID TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    target TEXT NOT NULL,
    objectID TEXT NOT NULL,
    createdAt TEXT NOT NULL,
    UNIQUE (objectID, creatorID)
  );
  CREATE INDEX subscriptionsByCreator ON subscriptions (creatorID, target);
  CREATE TABLE mentions (
    id TEXT PRIMARY KEY,
    objectType TEXT NOT NULL,
    objectID TEXT NOT NULL,
    userID TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    field TEXT NOT NULL,
    position INTEGER NOT NULL,
    UNIQUE (objectID, userID)
  );
  CREATE INDEX mentionsByUser ON mentions (userID);
  CREATE TABLE notifications (
    id TEXT PRIMARY KEY,
    toID TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    fromID TEXT REFERENCES users ON DELETE CASCADE,
    topic TEXT NOT NULL,
    itemType TEXT,
    itemID TEXT,
    status TEXT NOT NULL DEFAULT 'UNREAD',
    createdAt TEXT NOT NULL
  );
  CREATE INDEX notificationsByReceiver ON notifications (toID, createdAt, id);
  CREATE INDEX notificationsBySender ON notifications (fromID);
  CREATE INDEX notificationsByItem ON notifications (itemID);
  CREATE TABLE registrationCodes (
    id TEXT PRIMARY KEY COLLATE NOCASE,
    ownerID TEXT REFERENCES users ON DELETE CASCADE,
    cohortName TEXT NOT NULL,
    shareStatus TEXT NOT NULL DEFAULT 'NOT_SHARED',
    usedByID TEXT REFERENCES users ON DELETE SET NULL,
    usedAt TEXT,
    createdAt TEXT NOT NULL DEFAULT ''
  );
  CREATE INDEX registrationCodesByOwner ON registrationCodes (ownerID);
  CREATE INDEX registrationCodesByUser ON registrationCodes (usedByID);

  CREATE TABLE notes (
    id TEXT PRIMARY KEY,
    spaceID TEXT NOT NULL REFERENCES spaces ON DELETE CASCADE,
    creatorID TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    name TEXT,
    body TEXT,
    location TEXT,
    createdAt TEXT NOT NULL
  );
  CREATE INDEX notesBySpace ON notes (spaceID, createdAt, id);
  CREATE INDEX notesByCreator ON notes (creatorID);
  CREATE TABLE noteMedia (
    id TEXT PRIMARY KEY,
    noteID TEXT NOT NULL REFERENCES notes ON DELETE CASCADE,
    position INTEGER NOT NULL,
    name TEXT,
    type TEXT NOT NULL
  );
  CREATE INDEX noteMediaByNote ON noteMedia (noteID, position);

  CREATE TABLE blobs (
    layer TEXT NOT NULL,
    name TEXT NOT NULL,
    value BLOB NOT NULL,
    PRIMARY KEY (layer, name)
  );
  CREATE TABLE extensions (sessionID TEXT PRIMARY KEY, targetAnchor TEXT NOT NULL);
  CREATE TABLE inventories (
    channelID TEXT NOT NULL,
    userID TEXT NOT NULL,
    inventory TEXT NOT NULL,
    PRIMARY KEY (channelID, userID)
  ) WITHOUT ROWID;
  CREATE TRIGGER commentGone AFTER DELETE ON comments BEGIN
    DELETE FROM likes WHERE objectID = old.id;
    DELETE FROM mentions WHERE objectID = old.id;
    DELETE FROM notifications WHERE itemID = old.id;
  END;
  CREATE TRIGGER spaceGone AFTER DELETE ON spaces BEGIN
    DELETE FROM likes WHERE objectID = old.id;
    DELETE FROM subscriptions WHERE objectID = old.id;
    DELETE FROM mentions WHERE objectID = old.id;
    DELETE FROM notifications WHERE itemID = old.id;
  END;
  CREATE TRIGGER userGone AFTER DELETE ON users BEGIN
    DELETE FROM subscriptions WHERE objectID = old.id;
  END;
  CREATE TRIGGER likeGone AFTER DELETE ON likes BEGIN
    DELETE FROM notifications WHERE itemID = old.id;
  END;
  CREATE TRIGGER mentionGone AFTER DELETE ON mentions BEGIN
    DELETE FROM notifications WHERE itemID = old.id;
  END;
  `,
  `
  ALTER TABLE blobs ADD ownerID TEXT REFERENCES users ON DELETE CASCADE;
  CREATE INDEX blobsByOwner ON blobs (ownerID);

  CREATE TABLE feedRanks (
    version INTEGER NOT NULL,
    rank TEXT NOT NULL,
    spaceID TEXT NOT NULL,
    PRIMARY KEY (version, rank, spaceID)
  ) WITHOUT ROWID;
  INSERT INTO settings SELECT 'feedVersion', coalesce(max(version), 0) FROM feedVersions;
  DROP TABLE feedVersions;

  CREATE INDEX spacesByCreation ON spaces (createdAt, id);
  CREATE INDEX spacesByExploreCount ON spaces (exploreCount, id);
  CREATE INDEX spacesByPlaybackID ON spaces (trailerPlaybackID);
  CREATE INDEX spacesWithPendingWork ON spaces (id)
    WHERE deletedAt IS NULL AND (state != 'SPACE_COMPLETE' OR NOT trailerReady);

  -- Counters for the lists that sort by popularity. The triggers below keep them exact.
  ALTER TABLE spaces ADD isPublic INTEGER
    AS (deletedAt IS NULL AND privacy = 'PUBLIC' AND state = 'SPACE_COMPLETE');
  ALTER TABLE users ADD followerCount INTEGER NOT NULL DEFAULT 0;
  ALTER TABLE places ADD uses INTEGER NOT NULL DEFAULT 0;
  CREATE TABLE tags (id TEXT PRIMARY KEY, name TEXT NOT NULL, uses INTEGER NOT NULL) WITHOUT ROWID;
  UPDATE users SET followerCount = (SELECT count(*) FROM subscriptions WHERE objectID = users.id);
  UPDATE places SET uses = (SELECT count(*) FROM spaces WHERE placeID = places.id AND isPublic);
  INSERT INTO tags SELECT lower(tag), min(tag), sum(isPublic)
    FROM spaceTags JOIN spaces ON spaces.id = spaceID GROUP BY tag;
  CREATE INDEX usersByFollowerCount ON users (followerCount, id);
  CREATE INDEX placesByUses ON places (uses, id);
  CREATE INDEX tagsByUses ON tags (uses, id);

  CREATE TRIGGER countFollow AFTER INSERT ON subscriptions BEGIN
    UPDATE users SET followerCount = followerCount + 1 WHERE id = new.objectID;
  END;
  CREATE TRIGGER countUnfollow AFTER DELETE ON subscriptions BEGIN
    UPDATE users SET followerCount = followerCount - 1 WHERE id = old.objectID;
  END;
  CREATE TRIGGER countNewSpace AFTER INSERT ON spaces WHEN new.isPublic BEGIN
    UPDATE places SET uses = uses + 1 WHERE id = new.placeID;
  END;
  CREATE TRIGGER countChangedSpace AFTER UPDATE OF deletedAt, privacy, state, placeID ON spaces BEGIN
    UPDATE places SET uses = uses - old.isPublic WHERE id = old.placeID;
    UPDATE places SET uses = uses + new.isPublic WHERE id = new.placeID;
    UPDATE tags SET uses = uses + new.isPublic - old.isPublic
      WHERE id IN (SELECT lower(tag) FROM spaceTags WHERE spaceID = new.id);
  END;
  -- BEFORE, because the cascade removes the space's tags only once the space is gone.
  CREATE TRIGGER countDeletedSpace BEFORE DELETE ON spaces WHEN old.isPublic BEGIN
    UPDATE places SET uses = uses - 1 WHERE id = old.placeID;
    DELETE FROM spaceTags WHERE spaceID = old.id;
  END;
  CREATE TRIGGER countNewTag AFTER INSERT ON spaceTags BEGIN
    INSERT INTO tags SELECT lower(new.tag), new.tag, isPublic FROM spaces WHERE id = new.spaceID
      ON CONFLICT DO UPDATE SET uses = uses + excluded.uses, name = iif(uses = 0, excluded.name, name);
  END;
  CREATE TRIGGER countDeletedTag AFTER DELETE ON spaceTags BEGIN
    UPDATE tags SET uses = uses - 1
      WHERE id = lower(old.tag) AND (SELECT isPublic FROM spaces WHERE id = old.spaceID);
  END;
  `,
  `
  -- A copy of the space's creation time, so that a tag's spaces are read in index order.
  ALTER TABLE spaceTags ADD createdAt TEXT;
  UPDATE spaceTags SET createdAt = (SELECT createdAt FROM spaces WHERE id = spaceID);
  CREATE INDEX taggedSpacesByCreation ON spaceTags (tag, createdAt, spaceID);
  `,
  `
  -- Set for a large blob, whose value is then empty.
  ALTER TABLE blobs ADD file TEXT;
  CREATE INDEX blobsByFile ON blobs (file) WHERE file IS NOT NULL;
  CREATE INDEX spacesBySessionIgnoringCase ON spaces (sessionID COLLATE NOCASE);
  `,
  `
  ALTER TABLE blobs ADD version TEXT NOT NULL DEFAULT '';
  UPDATE blobs SET version = lower(hex(randomblob(16)));
  `,
  `
  -- A place's text belongs to a space, and "places" has only those of public spaces. The first of them names the place.
  ALTER TABLE spaces ADD place TEXT;
  UPDATE spaces SET place = (SELECT json_object('name', name, 'latitude', latitude, 'longitude', longitude,
    'address', address, 'city', city, 'state', state) FROM places WHERE id = placeID AND (uses > 0
    OR NOT EXISTS (SELECT 1 FROM spaces other WHERE other.placeID = places.id AND other.creatorID != spaces.creatorID)));
  DELETE FROM places WHERE uses = 0;

  DROP TRIGGER countNewSpace;
  DROP TRIGGER countChangedSpace;
  DROP TRIGGER countDeletedSpace;
  CREATE TRIGGER countNewSpace AFTER INSERT ON spaces WHEN new.isPublic BEGIN
    ${COUNT_PLACE}
  END;
  CREATE TRIGGER countChangedSpace AFTER UPDATE OF deletedAt, privacy, state, placeID, place ON spaces BEGIN
    UPDATE places SET uses = uses - old.isPublic WHERE id = old.placeID;
    DELETE FROM places WHERE id = old.placeID AND uses = 0;
    ${COUNT_PLACE}
    UPDATE tags SET uses = uses + new.isPublic - old.isPublic
      WHERE id IN (SELECT lower(tag) FROM spaceTags WHERE spaceID = new.id);
  END;
  CREATE TRIGGER countDeletedSpace BEFORE DELETE ON spaces WHEN old.isPublic BEGIN
    UPDATE places SET uses = uses - 1 WHERE id = old.placeID;
    DELETE FROM places WHERE id = old.placeID AND uses = 0;
    DELETE FROM spaceTags WHERE spaceID = old.id;
  END;
  `,
  `
  DROP TABLE exploreTokens;
  CREATE TABLE exploreTokens (
    token TEXT PRIMARY KEY,
    spaceID TEXT NOT NULL REFERENCES spaces ON DELETE CASCADE,
    userID TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    createdAt INTEGER NOT NULL,
    UNIQUE (spaceID, userID)
  );
  `,
  `
  -- Drafts of several users that had shared a place were left without its text. Each has a point of interest of its own.
  UPDATE spaces SET place = json_object('name', pointOfInterest ->> 'name',
    'latitude', pointOfInterest ->> '$.location.latitude', 'longitude', pointOfInterest ->> '$.location.longitude',
    'city', pointOfInterest ->> 'city', 'state', pointOfInterest ->> 'state')
    WHERE placeID IS NOT NULL AND place IS NULL AND pointOfInterest IS NOT NULL;
  `,
];
