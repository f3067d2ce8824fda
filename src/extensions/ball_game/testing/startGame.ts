import { createLookAtCamera, touchEvent } from '#/editor/testing/gestures';
import { Analytics, InputEmitter, LifecycleInputs, Scene, ViewUtils, WebEventInputs } from '#/runtime';
import { createEditAPI } from '../edit/editAPI';
import { BriskoAnalytics } from '../play/BriskoAnalytics';
import { PlayGameState } from '../play/PlayGameState';
import { PlayRuntime } from '../play/PlayRuntime';
import { defaultConfig } from '../service/gameConfig';

const camera = createLookAtCamera([0, 1, 3], [0, 0, 0]);

/** Returns a repeatable random source. */
export function seededRandom(seed = 1): () => number {
  let state = seed;
  return () => {
    state = (state * 16807) % 2147483647;
    return state / 2147483647;
  };
}

/** Starts a play runtime past its title screen, without an editor or a view. */
export function startGame(maxLevel = 0, random = seededRandom()) {
  const scene = new Scene();
  const emitter = new InputEmitter();
  const viewUtils = new ViewUtils();
  const events: [string, unknown][] = [];
  const playState = new PlayGameState({ playerInventory: { maxLevel, score: 0, collected: [] } });
  const profile = { discordChannelID: null, discordUserID: null };
  const analytics = new BriskoAnalytics(
    new Analytics((name, data) => events.push([name, data])),
    playState,
    profile,
  );
  const editAPI = createEditAPI(scene, viewUtils);
  const runtime = new PlayRuntime(
    emitter,
    viewUtils,
    scene,
    editAPI,
    defaultConfig,
    analytics,
    playState,
    random,
  );
  runtime.start();
  runtime.api().beginGame();

  const step = (deltaTime = 1 / 60) => {
    scene.clean();
    scene._time += deltaTime;
    emitter.emit(LifecycleInputs.UPDATE, { deltaTime });
    emitter.emit(LifecycleInputs.UI_UPDATE, { deltaTime });
  };
  const press = () => emitter.emit(WebEventInputs.TOUCH_START, touchEvent(camera, [[0, 0.5]]));
  const release = () => emitter.emit(WebEventInputs.TOUCH_END, touchEvent(camera, []));
  return {
    scene,
    runtime,
    viewUtils,
    events,
    state: playState.state(),
    step,
    tap() {
      press();
      release();
    },
    launch(pull = 0.4) {
      press();
      step(0.1);
      for (const y of [0.4, 0.4 - pull])
        emitter.emit(WebEventInputs.TOUCH_MOVE, touchEvent(camera, [[0, y]]));
      release();
    },
  };
}
