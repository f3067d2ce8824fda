import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { settings } from '#/core/config/settings';
import { createDummySpaceMin } from '#/data/dummyCreators';
import { alerts } from '#/platform/alerts';
import { clipboard } from '#/platform/clipboard';
import { deepLinks } from '#/platform/deepLinks';
import { files } from '#/platform/files';
import { links } from '#/platform/links';
import { otherApps } from '#/platform/otherApps';
import { photoLibrary } from '#/platform/photoLibrary';
import { shareSheet } from '#/platform/shareSheet';
import { replace } from '#/platform/testing/replace';
import { SpaceContext } from '../state/SpaceContext';
import { ME, renderSignedIn } from '../testing/renderSignedIn';
import { ConnectedShareSheet } from './ConnectedShareSheet';
import { Share, type ShareProps } from './Share';
import { getShareArgs } from './shareArgs';
import { createAppLinkURI } from './shareTargets';

const ID = '9f1c2b7e-3d4a-4b5c-8d6e-7f8091a2b3c4';
const SPACE = { ...createDummySpaceMin(ID, undefined, 'other', 'Fish & chips?', 'plain'), mapID: 'map' };
const ERROR = 'ERROR. PLEASE TRY AGAIN';

const fail = () => Promise.reject(new Error('refused'));
const succeed = () => vi.fn(async (..._: string[]) => {});
const press = async (text: string) => fireEvent.click(await screen.findByText(text));

function openSheet({ space = SPACE, isInPublish = false } = {}) {
  const close = vi.fn();
  const view = renderSignedIn(
    <ConnectedShareSheet isOpen space={space} close={close} isInPublish={isInPublish} />,
    {
      flags: { enableMobileMeshDownload: true },
      respond: ({ variables: { key } }) =>
        key.name === 'obj-zip'
          ? new Error('attachment not found')
          : { getAttachment: `https://files/${key.name}` },
    },
  );
  return { ...view, close };
}

test.each([
  [true, 'twitter', `${settings.tweetIntentUrl}?hashtags=tag&source=webclient&text=a%3Ab`],
  [true, 'messenger', 'fb-messenger://share?hashtags=tag&link=a%3Ab'],
  [true, 'whatsapp', 'whatsapp://send?hashtags=tag&text=%28%C3%A9%27%26%21%29%20'],
  [true, 'text', 'sms:?hashtags=tag&body=%28%C3%A9%27%26%21%29%20&addresses=null'],
  [false, 'text', 'sms:&hashtags=tag&body=%28%C3%A9%27%26%21%29%20'],
  [true, 'instagram', undefined],
] as const)('Android %s, %s: %s', (isAndroid, platform, url) => {
  expect(createAppLinkURI(isAndroid, platform, 'a:b', "(é'&!) ", { hashtags: 'tag' })).toBe(url);
});

test('an app-only link sends no phone to the web, and a cancelled share still resolves', async () => {
  const createShortUrl = vi.fn<typeof deepLinks.createShortUrl>(async () => 'short');
  replace(deepLinks, { createShortUrl });
  replace(shareSheet, { open: async () => 'cancelled' });
  const child = vi.fn<(share: ShareProps) => null>();
  const { events } = renderSignedIn(<Share>{child}</Share>);
  const share = child.mock.lastCall?.[0] as ShareProps;
  const args = { ...getShareArgs(SPACE), imageUrl: '' };

  await share.getDeepLink(args, true);
  expect(await act(() => share.shareNative(args))).toBe('cancelled');
  const [appOnly, anywhere] = createShortUrl.mock.calls.map(([, parameters]) => parameters);
  const web = expect.stringMatching(/^https:\/\/view\.example\.com\/s\/\w{22}$/);
  expect(appOnly).toMatchObject({ $desktop_url: web, $og_image_url: settings.shareBannerUrl });
  expect(appOnly).not.toHaveProperty('$android_url');
  expect(anywhere).toEqual({ ...appOnly, $ios_url: web, $android_url: web });
  expect(events).toEqual([['create_deeplink', { eventPayload: SPACE, shareResult: 'cancelled' }]]);
});

test.each([false, true])(
  'copying the link closes the sheet unless it is in publish mode (%s)',
  async (isInPublish) => {
    const copy = succeed();
    replace(clipboard, { copy });
    const { close } = openSheet({ isInPublish });
    await act(async () => fireEvent.click(screen.getByText('Copy Link')));
    expect(copy).toHaveBeenCalledWith(expect.stringContaining('/s/'));
    expect(close).toHaveBeenCalledTimes(isInPublish ? 0 : 1);
    expect(screen.queryAllByText('COPIED TO CLIPBOARD')).toHaveLength(isInPublish ? 1 : 0);
  },
);

test.each([
  ['the download fails', SPACE, fail, succeed()],
  ['the library refuses', SPACE, succeed(), fail],
  ['there is no trailer', { ...SPACE, trailerPlaybackID: null }, succeed(), succeed()],
])('a save ends in the error notice when %s', async (_, space, download, saveVideo) => {
  replace(files, { download });
  replace(photoLibrary, { saveVideo });
  const { close, events } = openSheet({ space });
  await press('Download Video');
  await screen.findByText(ERROR);
  expect(events.at(-1)?.[0]).toBe('share_unexpected_error');
  expect(close).not.toHaveBeenCalled();
});

test('a saved video leaves no copy in the cache', async () => {
  const steps: string[][] = [];
  const step = (name: string) => async (path: string) => void steps.push([name, path]);
  replace(files, { download: succeed(), remove: step('remove') });
  replace(photoLibrary, { saveVideo: step('save') });
  const { close } = openSheet();
  await press('Download Video');
  await waitFor(() => expect(close).toHaveBeenCalled());
  const path = '/caches/Fish-chips-9f1c2b7e.mp4';
  expect(steps).toEqual([
    ['save', path],
    ['remove', path],
  ]);
});

test('a download that ends after the sheet was closed leaves the next one open', async () => {
  let endDownload = () => {};
  const download = () =>
    new Promise<void>((resolve) => {
      endDownload = resolve;
    });
  replace(files, { download, remove: succeed() });
  replace(photoLibrary, { saveVideo: succeed() });
  const { close } = openSheet();
  await press('Download Video');
  await press('Cancel');
  endDownload();
  await screen.findByText('DOWNLOAD SUCCESSFUL');
  expect(close).toHaveBeenCalledOnce();
});

test('Instagram is offered once installed, and gets the watermarked trailer', async () => {
  const [download, saveVideo, shareVideo] = [succeed(), succeed(), vi.fn(fail)];
  replace(files, { download, url: async (path) => path });
  replace(photoLibrary, { saveVideo });
  replace(otherApps, {
    shareVideo,
    isInstalled: (app) => (app.includes('instagram') ? Promise.resolve(true) : fail()),
  });
  const { close } = openSheet({ space: { ...SPACE, name: '../a b', watermarkTrailerPlaybackID: 'marked' } });
  await press('Instagram');
  await waitFor(() => expect(close).toHaveBeenCalled());
  expect(download).toHaveBeenCalledWith(`${settings.streamUrl}/marked/high.mp4`, '/caches/a-b-9f1c2b7e.mp4');
  expect(shareVideo).toHaveBeenCalledWith(expect.objectContaining({ uri: '/caches/a-b-9f1c2b7e.mp4' }));
  expect(screen.queryByText('Whatsapp')).toBeNull();
});

test('meshes are for their creator; a failed share stays on the mesh page, and a sent one returns', async () => {
  const others = openSheet();
  await press('Download Mesh');
  await screen.findByText('ONLY AVAILABLE ON YOUR OWN SPACES');
  expect(others.requests).toEqual([]);
  others.unmount();

  const open = vi.fn<typeof shareSheet.open>().mockImplementationOnce(fail).mockResolvedValue('shared');
  replace(shareSheet, { open });
  openSheet({ space: { ...SPACE, creator: ME }, isInPublish: true });
  expect(screen.queryByText('Report this user')).toBeNull();
  await press('Download Mesh');
  await screen.findByTestId('obj-zip_disabled_button');
  fireEvent.click(screen.getByTestId('gltf-zip_button'));
  await screen.findByText(ERROR);
  fireEvent.click(screen.getByTestId('gltf-zip_button'));
  await screen.findByText('Copy Link');
  expect(open).toHaveBeenLastCalledWith({ url: 'https://files/gltf-zip' });
});

test('a report continues after blocking has unmounted the sheet and failed', async () => {
  const open = vi.fn<typeof links.open>(fail);
  const show = vi.fn<typeof alerts.show>((_title, _text, buttons) => buttons?.[0]?.onPress?.());
  replace(links, { open });
  replace(alerts, { show });
  const close = vi.fn();
  const blockSpaceById = vi.fn(() => {
    view.unmount();
    return fail();
  });
  const view = renderSignedIn(
    <SpaceContext value={{ blockedSpaces: [], blockSpaceById }}>
      <ConnectedShareSheet isOpen space={SPACE} close={close} />
    </SpaceContext>,
  );
  await press('Report this capture');
  await press('EMAIL US');
  await waitFor(() => expect(close).toHaveBeenCalledOnce());
  expect(blockSpaceById).toHaveBeenCalledWith(ID);
  const fields = new URL(open.mock.calls[0]?.[0] ?? '').searchParams;
  expect(fields.get('subject')).toBe('Moderation for Fish & chips?');
  expect(fields.get('body')).toMatch(
    /^Hi, I’m reporting Fish & chips\? by @foo, .+\s+with ID: 9f1c.+Guidelines\.$/,
  );
  expect(show.mock.calls[0]?.[0]).toBe('Oops!');
});
