// A separate process, so that it can run without a JIT. Prints the cost of catching up after a pause as JSON.

import { CannonControllerModule } from '../src/extensions/content/physics';
import { InputEmitter, LifecycleInputs, Scene } from '../src/runtime';
import { type Measurement, timeInterleaved } from './Benchmark';

const STEPS = 600;
const STEP = { deltaTime: 1 / 60 };

const [withPhysics, bare] = [new InputEmitter(), new InputEmitter()];
new CannonControllerModule().mount(withPhysics, new Scene());
bare.on(LifecycleInputs.FIXED_UPDATE, () => {});

const catchUp = (emitter: InputEmitter) => () => {
  for (let i = 0; i < STEPS; i++) emitter.emit(LifecycleInputs.FIXED_UPDATE, STEP);
};
const [ms = 0, baselineMs] = timeInterleaved([catchUp(withPhysics), catchUp(bare)], 101);
console.log(JSON.stringify({ ms, baselineMs } satisfies Measurement));
process.exit();
