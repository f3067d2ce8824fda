// A separate process, so that it can run without a JIT. Prints the cost of one frame as JSON.

import { mountPlayer, SCORING_PITCH } from '../src/extensions/content/basketball/testing/mountPlayer';
import { type Measurement, median, time } from './Benchmark';
import { advanceClock, mirrorToNativeView } from './room';

/** Each player shoots once a round, which keeps all five of their balls in play. */
const ROUND = 27;
const ROUNDS = 60;

const user = await mountPlayer('Ada');
const peers = [await mountPlayer('Bo', 1), await mountPlayer('Cy', 2), await mountPlayer('Di', 3)];
const players = [user, ...peers];
const output = mirrorToNativeView(user);

/** Returns the mean time of a frame on the user's device: physics, game, sync and the JSON for the native view. */
function runRound(): number {
  let ms = 0;
  for (let frame = 0; frame < ROUND; frame++) {
    advanceClock();
    for (const peer of peers) peer.step();
    const start = performance.now();
    user.step();
    ms += performance.now() - start;
  }
  return ms / ROUND;
}

runRound();
user.beginPlacing();
user.tap();
for (let round = 0; round < 4; round++) runRound();
for (const { game } of players) game.startGame();

const times = Array.from({ length: 2 * ROUNDS }, (_, round) => {
  for (const { aim, game } of players) {
    // Some shots score; the others hit the rim or the board.
    aim(SCORING_PITCH + 2 * ((round % 5) - 2));
    game.shootBall();
  }
  return runRound();
});
// The first half warms the code up.
const warm = times.slice(ROUNDS);
const states = JSON.parse(output.json);
const moved = Object.keys(states.jsonDelta.changed.TransformComponent).length;
const scores = user.game.state.players.map((player) => player.state().score);
const measurement: Measurement = {
  ms: median(warm),
  baselineMs: time(() => JSON.stringify(states), 301),
  note: `${moved} balls moved in the last frame; scores ${scores.join(', ')}`,
};
console.log(JSON.stringify(measurement));
process.exit();
