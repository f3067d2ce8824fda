// A program of its own, so that it can run without a JIT. Prints the cost of one frame, without a view, as JSON.

import { RotatableComponent } from '../src/extensions/ball_game/components';
import { getCurrentLevel } from '../src/extensions/ball_game/gameGlobals';
import { startGame } from '../src/extensions/ball_game/testing/startGame';
import { Quaternion } from '../src/runtime';
import { type Cost, timeInTurn } from './Figure';

const game = startGame(100);
const turning = getCurrentLevel().entitiesWith(RotatableComponent);
const rotations = turning.map(() => new Quaternion());
const turn = new Quaternion(0, 0.6, 0, 0.8);
const turnAll = () => {
  for (const rotation of rotations) rotation.multiply(turn);
};
const [ms = 0, floorMs] = timeInTurn([() => game.step(), turnAll], 1001);
const cost: Cost = { ms, floorMs, note: `${turning.length} entities turn` };
console.log(JSON.stringify(cost));
process.exit();
