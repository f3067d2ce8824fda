/*
 * Renders one caption string in two read-only views and an editable field, so an edit in the field
 * shows up in both views at once. Taps on mentions and hashtags are written to a status line
 * instead of navigating. A second input at the bottom gets no value from the page and places its
 * suggestions above the field rather than below.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { settings } from '#/core/config/settings';
import { createGraphQLClient } from '#/data/client/createGraphQLClient';
import { GraphQLClientProvider } from '#/data/client/GraphQLClientContext';
import { fonts } from '#/platform/fonts';
import { AppUIKit } from '#/ui/appKit/AppUIKit';

const { Colors, RichTextInput, RichTextInputController, RichTextSuggestions, RichTextView, Text } = AppUIKit;

// Runs once when the module is evaluated, before the page can render.
fonts.load();

/**
 * Created outside the component so that re-renders and remounts share one client.
 */
const client = createGraphQLClient({ uri: settings.graphqlUrl });

/**
 * The mention of Gardener differs in case from the username in MENTIONS, and nobody has no entry
 * there, so the sample covers both a match that must ignore case and a mention without a user.
 */
const CAPTION =
  'Morning light in the #courtyard with @Gardener and @nobody. More at https://example.com/walks #spring';
const MENTIONS = [{ user: { id: '1', username: 'gardener' } }];

/** Rich text with mentions and hashtags: input and display. */
export default function RichTextGallery() {
  const [caption, setCaption] = useState(CAPTION);
  const [tapped, setTapped] = useState('nothing yet');
  // Shared by both views, so that they differ only in their text and in scrollable.
  const viewProps = {
    size: 16,
    lineHeight: 22,
    color: Colors.GreyDark,
    parseLinks: true,
    enableHashTags: true,
    mentions: MENTIONS,
    goToUserProfile: (id: string) => setTapped(`person ${id}`),
    goToHashTagSpaceFeed: (tag: string) => setTapped(`tag ${tag}`),
  };
  // The comment field stays outside the ScrollView and so remains at the bottom while the content
  // scrolls. With taps persisted as "handled", a suggestion can be pressed while the keyboard is
  // open, instead of the first tap just closing the keyboard.
  return (
    <GraphQLClientProvider client={client}>
      <View style={styles.page}>
        <ScrollView contentContainerStyle={styles.content} keyboardShouldPersistTaps="handled">
          <Text color={Colors.Grey}>Shown</Text>
          <RichTextView {...viewProps}>{caption}</RichTextView>
          <Text color={Colors.Grey}>{`Tapped: ${tapped}`}</Text>
          <Text color={Colors.Grey}>Scrolls when long</Text>
          <RichTextView {...viewProps} scrollable>
            {`${caption} `.repeat(8)}
          </RichTextView>
          <Text color={Colors.Grey}>Caption, suggestions below</Text>
          <RichTextInputController
            value={caption}
            maxLength={200}
            multiline
            enableHashTags
            suggestionsBelow
            placeholder="Write a caption..."
            onChangeText={setCaption}
          >
            {(fields) => (
              <>
                <RichTextInput {...fields} numberOfLines={4} />
                {fields.suggestions.length > 0 && <RichTextSuggestions {...fields} />}
              </>
            )}
          </RichTextInputController>
        </ScrollView>
        <RichTextInputController placeholder="Add a comment" enableHashTags>
          {(fields) => (
            <View>
              <View>{fields.suggestions.length > 0 && <RichTextSuggestions {...fields} />}</View>
              <View style={styles.bar}>
                <RichTextInput {...fields} />
              </View>
            </View>
          )}
        </RichTextInputController>
      </View>
    </GraphQLClientProvider>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.White },
  content: { padding: 24, gap: 14 },
  bar: { padding: 24, borderTopWidth: 1, borderTopColor: Colors.GreyLight2 },
});
