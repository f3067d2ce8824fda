// A separate process, so that it can run without a JIT. Prints the cost of one frame of the ball game as JSON.

import { registerExtension } from '../src/editor/manager/extensionRegistry';
import { createLookAtCamera } from '../src/editor/testing/gestures';
import { BriskoExtensionManifest } from '../src/extensions/ball_game/BriskoExtensionManifest';
import { getCurrentLevel } from '../src/extensions/ball_game/gameGlobals';
import { networkAPI } from '../src/extensions/ball_game/service/networkAPI';
import { seededRandom } from '../src/extensions/ball_game/testing/startGame';
import { HardwareInputs } from '../src/runtime';
import { type Measurement, time, timeInterleaved } from './Benchmark';
import { FullSpace, ROUND } from './FullSpace';
import { advanceClock, joinRoom, mirrorToNativeView } from './room';

Math.random = seededRandom();
networkAPI.getInventory = async () => ({ playerInventory: { maxLevel: 100, score: 0, collected: [] } });
registerExtension(BriskoExtensionManifest);
const user = await joinRoom('brisko', { editMode: false });
// The current level is module-wide, so the peer runs without the game.
const peer = await joinRoom('');
const space = new FullSpace(user.scene);
const output = mirrorToNativeView(user);
const camera = createLookAtCamera([0, 1.6, 4], [0, 0, 0]);

user.manager.setFocus('brisko');
getCurrentLevel().playAPI.beginGame();

/** A round includes one frame that syncs with the room. */
function runRound(): void {
  for (let i = 0; i < ROUND; i++) {
    advanceClock();
    user.emit(HardwareInputs.VIEWPORT_UPDATED, camera);
    space.move();
    user.step();
  }
}

const [roundMs = 0] = timeInterleaved([runRound, () => peer.step()], 201);
const states = JSON.parse(output.json);
const moved = Object.keys(states.jsonDelta.changed.TransformComponent).length;
const measurement: Measurement = {
  ms: roundMs / ROUND,
  baselineMs: time(() => JSON.stringify(states), 301),
  note: `${moved} entities moved`,
};
console.log(JSON.stringify(measurement));
process.exit();
