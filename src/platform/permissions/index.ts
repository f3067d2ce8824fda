import * as Contacts from 'expo-contacts/legacy';
import * as ImagePicker from 'expo-image-picker';
import * as Location from 'expo-location';
import * as Notifications from 'expo-notifications';
// biome-ignore lint/correctness/useReactNativePlatformComponents: called only on Android
import { PermissionsAndroid, Platform } from 'react-native';
import type { PermissionName, PermissionStatus, Permissions } from './types';

interface Answer {
  granted: boolean;
  canAskAgain: boolean;
  status: string;
}

const ASK: Record<PermissionName, { check(): Promise<Answer>; request(): Promise<Answer> }> = {
  camera: {
    check: ImagePicker.getCameraPermissionsAsync,
    request: ImagePicker.requestCameraPermissionsAsync,
  },
  photo: {
    check: () => ImagePicker.getMediaLibraryPermissionsAsync(),
    request: () => ImagePicker.requestMediaLibraryPermissionsAsync(),
  },
  location: {
    check: Location.getForegroundPermissionsAsync,
    request: Location.requestForegroundPermissionsAsync,
  },
  contacts: { check: Contacts.getPermissionsAsync, request: Contacts.requestPermissionsAsync },
  notification: {
    check: Notifications.getPermissionsAsync,
    request: () => Notifications.requestPermissionsAsync(),
  },
};

function status(answer: Answer): PermissionStatus {
  if (answer.granted) return 'authorized';
  if (answer.status === 'undetermined') return 'undetermined';
  // Android allows asking again after a first denial; the app still treats it as denied.
  return 'denied';
}

export const permissions: Permissions = {
  check: async (name) => status(await ASK[name].check()),
  async request(name, rationale) {
    // Only React Native's own request can show a rationale.
    if (rationale && name === 'camera' && Platform.OS === 'android') {
      const result = await PermissionsAndroid.request('android.permission.CAMERA', {
        ...rationale,
        buttonPositive: 'OK',
      });
      return result === 'granted' ? 'authorized' : 'denied';
    }
    return status(await ASK[name].request());
  },
};
