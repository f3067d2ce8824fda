import * as Contacts from 'expo-contacts/legacy';
import * as ImagePicker from 'expo-image-picker';
import * as Location from 'expo-location';
import * as Notifications from 'expo-notifications';
// biome-ignore lint/correctness/useReactNativePlatformComponents: called only on Android
import { PermissionsAndroid, Platform } from 'react-native';
import type { PermissionName, PermissionStatus, Permissions } from './types';

interface PermissionResponse {
  granted: boolean;
  canAskAgain: boolean;
  status: string;
}

const HANDLERS: Record<
  PermissionName,
  { check(): Promise<PermissionResponse>; request(): Promise<PermissionResponse> }
> = {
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

function status(response: PermissionResponse): PermissionStatus {
  if (response.granted) return 'authorized';
  if (response.status === 'undetermined') return 'undetermined';
  // Android allows asking again after a first denial; the app still treats it as denied.
  return 'denied';
}

export const permissions: Permissions = {
  check: async (name) => status(await HANDLERS[name].check()),
  async request(name, rationale) {
    // Only React Native's own request can show a rationale.
    if (rationale && name === 'camera' && Platform.OS === 'android') {
      const result = await PermissionsAndroid.request('android.permission.CAMERA', {
        ...rationale,
        buttonPositive: 'OK',
      });
      return result === 'granted' ? 'authorized' : 'denied';
    }
    return status(await HANDLERS[name].request());
  },
};
