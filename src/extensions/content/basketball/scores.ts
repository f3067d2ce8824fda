import type { BasketballPlayerComponent, PlayerState } from './components';

type Players = readonly BasketballPlayerComponent[];

/** Sorted by character code, so that every device shows the same order whatever its locale. */
function playingByName(players: Players): Readonly<PlayerState>[] {
  return players
    .map((player) => player.state())
    .filter(({ isPlaying }) => isPlaying)
    .sort((a, b) => Number(a.name > b.name) - Number(a.name < b.name));
}

export function getNumPlayersPlaying(players: Players): number {
  return playingByName(players).length;
}

/** `index` counts the playing players in the order of their names. */
export function getPlayerName(players: Players, index: number): string {
  return String(playingByName(players)[index]?.name ?? '');
}

export function getPlayerScore(players: Players, index: number): number {
  return Number(playingByName(players)[index]?.score ?? 0);
}

/** The list includes this device's own player, which exists only in AR. */
export function getWaitingText(players: Players): string {
  if (players.length === 0) return 'Enter AR to play';
  const others = players.length - 1;
  return `${others > 0 ? others : 'No'} other player${others === 1 ? '' : 's'} joined`;
}
