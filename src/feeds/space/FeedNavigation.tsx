/*
 * Draws the bar at the bottom of a feed, in one of two shapes. With `backOnly` it is a single
 * centred button; otherwise that button stands between profile and search on one side and
 * invitations and notifications on the other. The bar has no state: taps go to the callbacks in
 * its props, and its outer style is computed from the screen's dimensions and `enableHideFeedMap`.
 * The profile count is a prop, while the notification count is supplied by a wrapper around that
 * one button.
 */
import { memo, type ReactNode, useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import type { Analytics } from '#/core/types/Analytics';
import type { User } from '#/data/types';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { GradientPill } from '#/ui/appKit/GradientPill';
import { Icon } from '#/ui/appKit/icons/Icon';
import type { IconName } from '#/ui/appKit/icons/Icons';
import { Touchable } from '#/ui/appKit/Touchable';
import { UserAvatar } from '#/ui/appKit/UserAvatar';
import { getFeedNavigationStyleValues, NAVIGATION_CELL } from './getFeedNavigationStyleValues';
import { NotificationCountWithAppState } from './NotificationCountWithAppState';
import { SquircleButton } from './SquircleButton';

export interface FeedNavigationProps {
  myUser?: Pick<User, 'profileUrl'>;
  /**
   * Zero or undefined shows no pill.
   */
  numProfileNotifications?: number;
  onTapUserAvatar?(): void;
  /**
   * Required, unlike the other callbacks, because the middle button is there in both shapes. With
   * `backOnly` it has to go back.
   */
  onTapCappingButton(): void;
  onTapNotifications?(): void;
  onTapSearch?(): void;
  onTapInviteFriends?(): void;
  analytics?: Pick<Analytics, 'logEvent'>;
  /** Disables the buttons that need a network. */
  disableNavigation?: boolean;
  /**
   * Also shrinks the avatar from 40 to 32.
   */
  enableHideFeedMap?: boolean;
  /** Shows only the middle button, as a back button. */
  backOnly?: boolean;
}

interface CellProps {
  testID: string;
  label: string;
  onPress?(): void;
  disabled?: boolean;
  count?: number;
  icon?: IconName;
  children?: ReactNode;
}

/**
 * One button of the bar, showing an icon or, for the profile, its children. A count of 3 adds a
 * pill and turns the label into "Notifications, 3", so the number is in the accessible name too; 0
 * leaves the plain label. Without `onPress` the button stays enabled but does nothing.
 */
function Cell({ testID, label, onPress, disabled, count = 0, icon, children }: CellProps) {
  return (
    <Touchable
      testID={testID}
      label={count ? `${label}, ${count}` : label}
      onPress={() => onPress?.()}
      disabled={disabled}
      style={styles.cell}
    >
      {icon && <Icon name={icon} size={26} color={disabled ? Colors.White30 : Colors.White} />}
      {children}
      {count > 0 && <GradientPill text={count} height={16} style={PILL} />}
    </Touchable>
  );
}

/** The bar at the bottom of a feed. */
export const FeedNavigation = memo(function FeedNavigation(props: FeedNavigationProps) {
  // `disabled` goes to search, invitations and notifications. The profile and middle buttons work
  // regardless.
  const { backOnly, enableHideFeedMap, disableNavigation: disabled } = props;
  const Dimensions = useContext(DimensionsContext);
  const { style } = getFeedNavigationStyleValues({ Dimensions, enableHideFeedMap });
  const avatar = enableHideFeedMap ? 32 : 40;
  const middleButton = (
    <SquircleButton
      testID="middle_button"
      icon={backOnly ? 'back' : 'add'}
      label={backOnly ? 'Back' : 'Capture a space'}
      onPress={props.onTapCappingButton}
      style={styles.cell}
    />
  );
  // Returning here also leaves the notification wrapper unmounted, so a back-only bar does not
  // query the unread count.
  if (backOnly) return <View style={[styles.bar, styles.centered, style]}>{middleButton}</View>;

  return (
    <View role="navigation" style={[styles.bar, style]}>
      <Cell
        testID="my_user_button"
        label="My profile"
        onPress={props.onTapUserAvatar}
        count={props.numProfileNotifications}
      >
        <UserAvatar
          profileUrl={props.myUser?.profileUrl}
          style={{ width: avatar, height: avatar, borderColor: Colors.White }}
        />
      </Cell>
      <Cell
        testID="search_button"
        label="Search"
        icon="search"
        onPress={props.onTapSearch}
        disabled={disabled}
      />
      {middleButton}
      <Cell
        testID="invite_friends_button"
        label="Invite friends"
        icon="invite-friends"
        onPress={props.onTapInviteFriends}
        disabled={disabled}
      />
      <NotificationCountWithAppState>
        {({ count }) => (
          <Cell
            testID="notification_button"
            label="Notifications"
            icon="bell"
            count={count}
            disabled={disabled}
            onPress={() => {
              // Logs the count on show at the moment of the tap. Both calls are optional, so
              // missing analytics does not stop the navigation.
              props.analytics?.logEvent('unread_notifications', count);
              props.onTapNotifications?.();
            }}
          />
        )}
      </NotificationCountWithAppState>
    </View>
  );
});

/** The bar of the single-list feeds. */
export function FeedNavigationBackOnly({
  back,
  enableHideFeedMap,
}: {
  /**
   * The bar is memoized on its props, so a function created anew at each render makes it render
   * again.
   */
  back(): void;
  enableHideFeedMap?: boolean;
}) {
  return <FeedNavigation backOnly onTapCappingButton={back} enableHideFeedMap={enableHideFeedMap} />;
}

/**
 * `box-none` leaves the gaps between the buttons open to touches on the feed behind. The centred
 * variant overrides only the spacing.
 */
const styles = StyleSheet.create({
  bar: {
    position: 'absolute',
    left: 24,
    right: 24,
    bottom: 0,
    flexDirection: 'row',
    justifyContent: 'space-between',
    pointerEvents: 'box-none',
  },
  centered: { justifyContent: 'center' },
  cell: { width: NAVIGATION_CELL, height: NAVIGATION_CELL, alignItems: 'center', justifyContent: 'center' },
  pill: { position: 'absolute', right: 3, bottom: 5 },
  pillText: { top: 0, fontSize: 10 },
});

/**
 * Has to come after `styles`, which it reads as the module loads. `Cell` reads it only when
 * rendering, by which time it is set.
 */
const PILL = { pill: styles.pill, text: styles.pillText };
