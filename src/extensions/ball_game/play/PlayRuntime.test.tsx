/*
 * Plays the game through `startGame`, with manual steps for the simulation and fake timers for the
 * win transition. Each test gets a new `game`, which is stopped afterwards. Most tests act as a
 * player would and then read the state, events or scene. The layout tests call `getLevelConfig`
 * directly with seeded numbers, so that their many draws are repeatable.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { GLTFModelComponent, VisibleComponent } from '#/runtime';
import { checkBallSurfaceCollisions, markVisited } from '../ball/sticking';
import { CoinComponent, KillableSurfaceComponent } from '../components';
import { getCurrentLevel, hasLevel } from '../gameGlobals';
import { getLevelConfig } from '../level/getLevelConfig';
import { seededRandom, startGame } from '../testing/startGame';

let game: ReturnType<typeof startGame>;
beforeEach(() => {
  // Comes before the start, so that timers set by the game are already fake.
  vi.useFakeTimers();
  // Every surface turns slowly, with its opening away from the ball.
  game = startGame(0, () => 0.5);
});
afterEach(() => {
  game.runtime.stop();
  vi.useRealTimers();
});

const ballHeight = () => getCurrentLevel().getBallTransform().position.y;

/**
 * Launches and sticks once per surface. The step before the loop lets the ball move before
 * collisions are checked, and the lose flag ends the loop if it misses.
 */
function climb(surfaces: number): void {
  for (let i = 0; i < surfaces; i++) {
    game.launch();
    game.step();
    while (!checkBallSurfaceCollisions() && !game.state.loseShowing) game.step();
    game.tap();
    game.step();
  }
}

test('a won level is counted halfway through the transition, and the next reuses its entities', async () => {
  // Difficulty 0 has four slots and no gaps, so three climbs from the starting surface reach the
  // top.
  climb(3);
  expect(game.state).toMatchObject({ winShowing: true, currentInventory: { score: 120 } });
  await vi.advanceTimersByTimeAsync(1250);
  expect(game.state).toMatchObject({ winShowing: true, totalInventory: { maxLevel: 1, score: 120 } });
  expect(game.events.at(-1)).toMatchObject([
    'brisko_level_won',
    { level: 1, levelScore: 120, upwardsStickPercent: 1 },
  ]);
  const level = getCurrentLevel();
  const visible = level
    .entitiesWith(GLTFModelComponent)
    .filter((e) => e.get(VisibleComponent).state().visible);
  // The 5 stands for the surfaces of difficulty 1. Models of the finished level that were still
  // visible would raise the count.
  expect(visible).toHaveLength(1 + 5 + game.scene.componentCount(CoinComponent));
  expect(visible.every((entity) => entity.has(level.tag))).toBe(true);
  await vi.advanceTimersByTimeAsync(1250);
  expect(game.state.winShowing).toBe(false);
});

test('a stop during the win transition counts the win once and cancels the rest', async () => {
  climb(3);
  game.runtime.stop();
  await vi.advanceTimersByTimeAsync(2500);
  // The timers had not run before the stop, so the stop itself must count the win. A transition
  // left running would make `maxLevel` 2.
  expect(game.state.totalInventory).toMatchObject({ maxLevel: 1, score: 120 });
  expect(hasLevel()).toBe(false);
  // Disabled by hand to show that a second stop leaves the controls alone.
  game.viewUtils.disableControls();
  game.runtime.stop();
  expect(game.viewUtils.isControlsEnabled()).toBe(false);
});

test('a stuck ball keeps its place on its surface', () => {
  climb(1);
  const level = getCurrentLevel();
  const [surface] = level.entitiesWith(KillableSurfaceComponent);
  const local = () =>
    level
      .getBall()
      .transform()
      .getRelativeTransform(surface?.id() ?? null, level.getBallTransform())
      .position.clone();
  // Measured relative to the surface, so the position stays the same only if the ball turns along
  // with it.
  const before = local();
  for (let i = 0; i < 200; i++) game.step();
  expect(local().distanceTo(before)).toBeCloseTo(0);
});

test('coins are collected one per step and only once; a win collects those at the finish', () => {
  // `game` is replaced here, so `afterEach` stops only the new one, and the first has to be
  // stopped by hand.
  game.runtime.stop();
  game = startGame(8);
  const level = getCurrentLevel();
  const coins = level.entitiesWith(CoinComponent);
  for (const coin of coins.slice(0, 2)) coin.transform().setPosition(level.getBallTransform().position);
  const collected = () => game.state.currentInventory.collected.reduce((sum, count) => sum + count, 0);
  // Both coins lie on the ball, yet each step takes one. The third step finds nothing new.
  for (const expected of [1, 2, 2]) {
    game.step();
    expect(collected()).toBe(expected);
  }
  // With every surface marked as visited, the next step wins the level.
  level.entitiesWith(KillableSurfaceComponent).forEach(markVisited);
  game.step();
  expect(collected()).toBe(coins.length);
  const [gems = 0, gold = 0] = game.state.currentInventory.collected;
  expect(game.state.currentInventory.score).toBe(90 * gems + 180 * gold);
});

test('a weak pull launches nothing; a ball that never sticks loses and comes to a halt', () => {
  game.launch(0.04);
  expect(getCurrentLevel().ballHasPhysics()).toBeNull();
  game.launch();
  for (let i = 0; i < 150; i++) game.step();
  const height = ballHeight();
  game.step();
  // The height is compared exactly, because even a tiny movement would mean that the game has not
  // halted.
  expect([game.state.loseShowing, ballHeight()]).toEqual([true, height]);
  game.runtime.api().resetGame();
  // The runtime's `resetGame` skips the title screen, whereas the method of that name in
  // `PlayGameState` turns it on.
  expect(game.state).toMatchObject({ loseShowing: false, titleScreenShowing: false });
  expect(ballHeight()).toBeCloseTo(0.125);
});

test('the game is as fast at 144 Hz as at 60 Hz', () => {
  game.launch();
  // 72 steps of 1/144 make half a second, so a launch at 1.3 slows to 1.3 - 0.9 = 0.4, here within
  // 0.05.
  for (let i = 0; i < 72; i++) game.step(1 / 144);
  expect(getCurrentLevel().ballHasPhysics()?.state().velocity).toBeCloseTo(1.3 - 1.8 / 2, 1);
});

test('the pool skips entities that were removed from the scene', () => {
  const { entityCache } = game.runtime.api();
  const entity = entityCache.createOrGetExistingEntity('score');
  entityCache.addEntityAndChildrenToCache(entity);
  entity.remove();
  expect(entityCache.createOrGetExistingEntity('score').tryGetScene()).toBe(game.scene);
});

test('a full launch reaches every surface from the one below', () => {
  const playAPI = game.runtime.api();
  const { levelHeight } = playAPI.getLevelSceneDefinition();
  const random = seededRandom();
  // Each gap runs from the middle of one surface to the lower edge of the next. The first has none
  // below, so it yields minus half its thickness, which cannot be the maximum. Difficulty 15 takes
  // the last entry of the cycle, with nine gaps and varied thickness.
  const gaps = Array.from({ length: 200 }, () =>
    getLevelConfig({ difficultyLevel: 15, playAPI, random }).surfaceConfig.surfacePositions.map(
      ({ initialHeight, thickness }, i, all) =>
        initialHeight - thickness / 2 - (all[i - 1]?.initialHeight ?? initialHeight),
    ),
  );
  // The peak of a launch is the speed squared over twice gravity: 1.69 / 3.6 is about 0.47 of the
  // level height.
  expect(Math.max(...gaps.flat()) / levelHeight).toBeLessThan(1.3 ** 2 / 3.6);
});

test('layouts follow the difficulty, and never win themselves', () => {
  const random = seededRandom();
  const surfaces = (difficultyLevel: number) =>
    getLevelConfig({ difficultyLevel, playAPI: game.runtime.api(), random }).surfaceConfig.surfacePositions;
  // The first three are slots minus gaps: 4 - 0, 6 - 1 and 8 - 2. Nothing merges at these
  // difficulties, so the counts do not depend on the draws.
  expect([0, 2, 4, 5, 7].map((difficulty) => surfaces(difficulty).length)).toEqual([4, 5, 6, 5, 5]);
  // Goes through more than fifty cycles, well past the point where the speed and merge bonuses
  // reach their caps.
  for (let difficulty = 0; difficulty < 600; difficulty++) {
    const [first, ...others] = surfaces(difficulty);
    expect(first).toMatchObject({ killOnLaunch: true, rotationSpeed: 0 });
    expect(others.length).toBeGreaterThan(0);
    expect(others.every(({ rotationSpeed }) => rotationSpeed !== 0)).toBe(true);
  }
});
