import type { Space, SpaceBase, User } from '#/data/types';
import { ChannelLogger } from '#/runtime/logging/log';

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
    return await remixSpace({
      ...parent,
      name: `Remix of ${parent.name ?? 'a space'}${username ? ` by ${username}` : ''}`,
    });
  } catch (error) {
    log.error(`Error remixing space: ${error}`);
    return null;
  }
}
