/*
 * Shows a small activity indicator, labelled "Loading" for assistive technology, without any
 * props.
 */
import { memo } from 'react';
import { ActivityIndicator } from 'react-native';
import { Colors } from './Colors';

export const Spinner = memo(function Spinner() {
  return <ActivityIndicator aria-label="Loading" size="small" color={Colors.spinnerColor} />;
});
