import { useContext, useState } from 'react';
import { VeskContext } from '#/app/legacy/VeskContext';
import { createImageAsset } from '#/app/photo/uploadImage';
import { useProfilePhoto } from '#/app/photo/useProfilePhoto';
import { Refusal, refusalOf, SIGN_UP_TEXTS } from '../refusals';
import type { Step } from '../views/useStep';
import { defaultPicture } from './defaultPicture';

/** The new user's profile photo. It uploads while they fill in the rest of the form. */
export function usePicture(step: Step) {
  const { client } = useContext(VeskContext).halcyra;
  const [url, setUrl] = useState<string>();
  const [defaultUrl, setDefaultUrl] = useState<string>();
  const photo = useProfilePhoto({
    onImageUpload: step.onAnswer((key) => key && setUrl(key)),
    onFailure: (message) => step.run(() => Promise.reject(new Refusal(message))),
  });

  async function uploadDefault(): Promise<string> {
    const key = await createImageAsset(client, defaultPicture).catch((error) => {
      throw refusalOf(error, SIGN_UP_TEXTS);
    });
    setDefaultUrl(key);
    return key;
  }

  return { ...photo, url, getProfileUrl: async () => url ?? defaultUrl ?? uploadDefault() };
}
