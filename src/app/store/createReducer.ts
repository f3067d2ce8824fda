import type { Reducer, UnknownAction } from 'redux';

type Handlers<State, Action extends { type: string }> = {
  [Type in Action['type']]?: (state: State, action: Extract<Action, { type: Type }>) => State;
};

/** Builds a reducer from a table of handlers by action type. Other actions leave the state unchanged. */
export function createReducer<State, Action extends { type: string }>(
  initial: State,
  handlers: Handlers<State, Action>,
): Reducer<State> {
  const byType = new Map<string, unknown>(Object.entries(handlers));
  return (state = initial, action: UnknownAction) => {
    const handler = byType.get(action.type) as ((state: State, action: UnknownAction) => State) | undefined;
    return handler ? handler(state, action) : state;
  };
}

type Creators = Record<string, (...values: never[]) => unknown>;

/** The union of the actions returned by a group of action creators. */
export type ActionsOf<Group extends Creators> = Extract<ReturnType<Group[keyof Group]>, { type: string }>;
