import { expect } from 'vitest';
import { placesFolder } from '../service/places';
import { test } from './app';
import { Viewer } from './Viewer';

const EYE = { x: 2.4, y: 3, z: 3.4 };

test('the owner adds a note with an image; a visitor taps it, the camera moves there and the image loads', {
  timeout: 180_000,
}, async ({ phone, service }) => {
  const { page } = phone;
  const owner = await Viewer.openAsOwner(page, service, { editMode: true });
  await page.getByTestId('picker_spatial-notes').click();
  await owner.setCamera(EYE, { x: 0.4, y: 0, z: 2.4 });
  await owner.swipe([[await owner.centerOf('spatial-notes-create-button'), { x: 195, y: 400 }]]);
  await page.getByTestId('spatial-notes-editable-title').fill('A cracked tile');
  const chooser = page.waitForEvent('filechooser');
  await owner.press('Pick an image to add to your note!');
  await (await chooser).setFiles(`${placesFolder}/courtyard/texture-2048.jpg`);
  await page.getByRole('button', { name: 'Image 1' }).waitFor();
  await owner.press('SAVE');
  await page.getByRole('button', { name: 'SAVE' }).waitFor({ state: 'detached' });

  // Leaving saves what was typed, and reports it if that fails.
  await page.getByTestId('spatial-notes-editable-body').fill('Spares at www.example.com/tiles');
  await page.route('**/graphql', (route) => route.abort());
  expect(await owner.requestSave()).toBe('failed');
  await page.unroute('**/graphql');
  await owner.save();
  await page.close();

  const visitor = await Viewer.openAsVisitor((await phone.openAnother()).page, service);
  // The oldest note opens automatically.
  await visitor.page.getByText('The fountain').waitFor();
  await visitor.press('Close note');
  await visitor.page.getByText('The fountain').waitFor({ state: 'detached' });
  await visitor.setCamera({ x: -2, y: 2.5, z: 3 }, { x: 0.4, y: 0, z: 2.4 });
  const markers = await visitor.entities('SpatialNoteComponent');
  await visitor.tap(markers.find(({ name }) => name === 'Note - A cracked tile')?.screen ?? { x: 0, y: 0 });
  await visitor.page.getByRole('link', { name: 'www.example.com/tiles' }).waitFor();
  expect(await visitor.cameraPosition()).toMatchObject({
    x: expect.closeTo(EYE.x),
    y: expect.closeTo(EYE.y),
    z: expect.closeTo(EYE.z),
  });

  await visitor.press('Image 1');
  const image = visitor.page.getByRole('button', { name: 'Next image' }).locator('img');
  await expect.poll(() => image.evaluate(({ naturalWidth }: HTMLImageElement) => naturalWidth)).toBe(1000);
});
