import { truncate } from '#/core/truncate';
import type { Space, SpaceBase, User } from '#/data/types';
import { ChannelLogger } from '#/runtime/logging/log';
import { MAX_STORED_NAME_LENGTH } from '../naming/NameSpaceController';

const log = new ChannelLogger('remixSpaceWithName');

type Parent = Pick<SpaceBase, 'id' | 'name' | 'roomName'>;

export type RemixSpace = (parent: Parent) => Promise<Space | null>;

/** Creates a remix that is named after its parent and the user. Resolves to null when that fails. */
export async function remixSpaceWithName(
  parent: Parent | null,
  remixSpace: RemixSpace,
  { username }: Pick<User, 'username'>,
): Promise<Space | null> {
  if (!parent) return null;
  try {
    const name = `Remix of ${parent.name ?? 'a space'}${username ? ` by ${username}` : ''}`;
    return await remixSpace({ ...parent, name: truncate(name, MAX_STORED_NAME_LENGTH) });
  } catch (error) {
    log.error(`Error remixing space: ${error}`);
    return null;
  }
}
