import { Component, type ReactNode } from 'react';
import { Pressable, StyleSheet } from 'react-native';
import { ChannelLogger } from '#/runtime/logging/log';
import type { TrackingSession } from './localizationTypes';
import { StatusLabel } from './StatusLabel';
import { renewToken, subscribeToAnchor } from './useAnchor';

const log = new ChannelLogger('Localization');

interface Props {
  /** Must not change. */
  anchor: string;
  arSession: TrackingSession;
  setLocalized(isLocalized: boolean): void;
  /** Offers a control that skips localization. */
  showLocalizationCheat: boolean;
  useFaissLocalizer: boolean;
  children?: ReactNode;
}

/** Requests tracking to an anchor, and shows its children once tracking is under way. */
export class SimpleLocalizationHelper extends Component<Props> {
  override state = { isTrackingAnchor: false, isLocalized: false, loadingMessage: '...Loading' };
  private isCancelled = false;
  private handle: number | undefined;
  private unsubscribe: (() => void) | undefined;

  override async componentDidMount(): Promise<void> {
    this.isCancelled = false;
    const isTrackingAnchor = await this.requestTracking().catch((error) => {
      log.warn('Could not request tracking', error);
      return false;
    });
    if (this.isCancelled) return;
    if (!isTrackingAnchor) {
      this.handle = undefined;
      this.setState({ loadingMessage: 'Something went wrong' });
    }
    this.setState({ isTrackingAnchor });
    this.unsubscribe = subscribeToAnchor(this.props.arSession, this.props.anchor, this.report);
  }

  override componentDidUpdate(previous: Props): void {
    if (previous.anchor !== this.props.anchor) throw new Error('Not supported.');
  }

  override componentWillUnmount(): void {
    this.cancelTracking();
  }

  private async requestTracking(): Promise<boolean> {
    const { arSession, anchor, useFaissLocalizer: useFaiss } = this.props;
    await renewToken(arSession);
    if (this.isCancelled) return false;
    return arSession.requestTrackingToAnchor(anchor, { useFaiss }, (handle) => {
      this.handle = handle;
    });
  }

  private cancelTracking(): void {
    this.isCancelled = true;
    if (this.handle !== undefined) this.props.arSession.rescindTrackingRequest(this.handle);
    this.handle = undefined;
    this.unsubscribe?.();
  }

  private readonly report = (isLocalized: boolean): void => {
    this.props.setLocalized(isLocalized);
    this.setState({ isLocalized });
  };

  private readonly skip = (): void => {
    this.report(true);
    this.cancelTracking();
  };

  override render() {
    const { isTrackingAnchor, isLocalized, loadingMessage } = this.state;
    if (!isTrackingAnchor) return <StatusLabel text={loadingMessage} />;
    return (
      <>
        {this.props.children}
        {!isLocalized && this.props.showLocalizationCheat && (
          <Pressable role="button" aria-label="Skip localization" onPress={this.skip} style={styles.skip} />
        )}
      </>
    );
  }
}

const styles = StyleSheet.create({
  skip: {
    position: 'absolute',
    top: 46,
    alignSelf: 'center',
    width: 44,
    height: 44,
    borderRadius: 22,
    backgroundColor: '#80808080',
  },
});
