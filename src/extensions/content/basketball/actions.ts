import { type ActorNumber, type EntityID, makeAction } from '#/runtime';

export const BasketballActions = {
  /** Sent when a player joins the game, with the id of the hoop's parent. Nothing handles it. */
  HOOP_PLACED: makeAction('HOOP_PLACED'),
  /** Every device deletes the hoop, and the one in the payload starts placing a new one. */
  REPLACE_BBALL_HOOP: makeAction('REPLACE_BBALL_HOOP'),
};

declare module '#/runtime' {
  interface ActionPayloads {
    HOOP_PLACED: EntityID | null;
    REPLACE_BBALL_HOOP: ActorNumber;
  }
}
