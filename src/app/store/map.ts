/*
 * Stores the latest position passed to setGps, replacing the previous one whole. The position is
 * null until the first such action arrives.
 */
import { type ActionsOf, createReducer } from './createReducer';

export interface Position {
  coords: { latitude: number; longitude: number };
}

export const MapActionCreators = {
  setGps: (position: Position) => ({ type: 'MAP/SET_GPS' as const, position }),
};

const initial = { position: null as Position | null };

export const map = createReducer<typeof initial, ActionsOf<typeof MapActionCreators>>(initial, {
  'MAP/SET_GPS': (state, { position }) => ({ ...state, position }),
});
