import { expect } from 'vitest';
import { PHONE, type Phone, test } from './app';
import { cropSize, lowerCropTop, selectCropTop } from './crop';
import { click, User } from './User';
import { Viewer } from './Viewer';

const SLOW = { timeout: 60_000 };
const SPACE = 'Back yard';
/** Looks down on free floor of the recorded place. */
const EYE = { x: 2.4, y: 3, z: 3.4 };
const FLOOR = { x: 0.4, y: 0, z: 2.4 };

async function signUp({ page }: Phone, username: string): Promise<User> {
  page.setDefaultTimeout(SLOW.timeout);
  const user = new User(page, `${username}@example.com`);
  await user.simulateCamera();
  await user.signUp(username);
  return user;
}

async function findNewestSpace(user: User): Promise<void> {
  await user.press('newest_feed_button');
  expect(await user.waitForPlayback('newest', 0)).toBe(SPACE);
}

const enterNewestSpace = ({ page }: User, name: 'EXPLORE' | 'ENTER AR') =>
  click(page.getByTestId('newest_space_feed').getByRole('button', { name }).first());

test('a new user records, publishes and edits a place while another finds it and walks through', {
  timeout: 900_000,
}, async ({ phone }) => {
  const ada = await signUp(phone, 'ada');
  await ada.waitForPlayback('popular', 0);
  await ada.capture(SPACE, 'Garden gate');
  await ada.press('upload_now_button');
  await ada.pressButton('Skip for now');
  await ada.waitForProcessing('ada');
  await ada.reloadToProfile();
  await ada.openUnpublishedSpace();
  await ada.publish();
  await ada.page.reload();
  await findNewestSpace(ada);
  await enterNewestSpace(ada, 'EXPLORE');
  const owner = await Viewer.insideApp(ada.page);

  await owner.press('Edit');
  await owner.pick('mesh-crop');
  await owner.waitUntilIdle();
  await selectCropTop(owner);
  const crop = await lowerCropTop(owner, 20);
  await owner.pick('trailers');
  for (const x of [-2, 2]) {
    await owner.setCamera({ ...EYE, x }, FLOOR);
    // Presses the label, which lies over the button.
    await owner.frame.getByText('+FRAME').click({ force: true });
    await owner.waitFrames();
  }
  await owner.press('Play');
  await owner.press('SAVE');
  await owner.press('Pause');

  const second = await phone.openAnother();
  const bo = await signUp(second, 'bo_walks');
  await findNewestSpace(bo);
  await bo.press('newest_space_feed_comment_button_0');
  await bo.fill('comment_input', 'What a fountain!');
  await bo.press('post_comment_button');
  await bo.waitForText('1 Comment');
  await bo.press('comments_close_button');
  await enterNewestSpace(bo, 'EXPLORE');
  const visitor = await Viewer.insideApp(bo.page);
  await visitor.press('Switch to first-person view');
  const entrance = await visitor.cameraPosition();
  await bo.page.keyboard.down('s');
  await expect.poll(() => visitor.cameraPosition(), SLOW).not.toEqual(entrance);
  await bo.page.keyboard.up('s');
  // With software rendering, every pixel costs time.
  await bo.page.setViewportSize({ width: 200, height: 300 });

  await owner.pick('gltf-placer');
  await owner.setCamera(EYE, FLOOR);
  await owner.press('Game');
  await owner.swipe([[await owner.centerOf('gltf_Chest'), { x: 120, y: 380 }]]);
  await visitor.expectRendered('GLTFPlacer_TagComponent', ['Chest']);

  await owner.pick('paint');
  await owner.swipe([
    [
      { x: 80, y: 200 },
      { x: 300, y: 260 },
    ],
  ]);
  await visitor.expectRendered('InstancedGeometryComponent', ['Paint Spline']);

  await owner.pick('text');
  await owner.frame.getByPlaceholder('Type something here!').fill('Hello');
  await owner.tap({ x: 280, y: 420 });
  await visitor.expectRendered('TextGeometryComponent', ['Hello']);

  await owner.pick('spatial-notes');
  await owner.swipe([[await owner.centerOf('spatial-notes-create-button'), { x: 195, y: 330 }]]);
  await owner.frame.getByTestId('spatial-notes-editable-title').fill('A cracked tile');
  await owner.press('SAVE');
  await owner.frame.getByRole('button', { name: 'SAVE' }).waitFor({ state: 'detached' });

  await owner.pick('filter');
  await owner.press('Aurora');
  await ada.press('save_button', 'not_now_button');
  await ada.waitForScreen('SPACE_FEED');

  await enterNewestSpace(ada, 'ENTER AR');
  await ada.pressButton('Edit');
  const ar = new Viewer(ada.page);
  await ar.pick('basketball');
  await ada.page.getByPlaceholder('Name...').fill('Ada');
  await ar.swipe([
    [
      { x: 60, y: 240 },
      { x: 20, y: 120 },
    ],
  ]);
  await ar.press('Place Hoop');
  await ar.waitFrames(5);
  await ar.tap({ x: 195, y: 600 });
  await ar.press('Join Game');
  await ar.press('Shoot');
  await ada.page.getByRole('status', { name: /^Ada: \d/ }).waitFor();
  await expect
    .poll(() => visitor.entities('BasketballHoop_TagComponent'), SLOW)
    .toMatchObject([{ isRendered: true }]);
  await ada.leaveAR();

  // Notes, the atmosphere and the crop reach a visitor on arrival.
  await bo.press('close_player_button');
  await bo.waitForScreen('SPACE_FEED');
  await bo.page.setViewportSize(PHONE);
  await enterNewestSpace(bo, 'EXPLORE');
  const returned = await Viewer.insideApp(bo.page);
  await returned.frame.getByText('A cracked tile').waitFor();
  await returned.expectRendered('GLTFPlacer_TagComponent', ['Chest']);
  await expect
    .poll(() => returned.entities('AtmosphericsGround_TagComponent'), SLOW)
    .toMatchObject([{ isRendered: true }]);
  expect(await cropSize(returned)).toEqual(crop?.map((size) => expect.closeTo(size)));

  for (const { errors, warnings, outsideRequests } of [phone, second]) {
    expect({ errors, warnings, outsideRequests }).toEqual({ errors: [], warnings: [], outsideRequests: [] });
  }
});
