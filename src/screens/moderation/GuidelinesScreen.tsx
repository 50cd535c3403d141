import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Rise } from '#/components/form';
import { GlassSegment } from '#/components/glass/GlassSegment';
import { Panel } from '#/components/page/Panel';
import { useOpening } from '#/components/page/useOpening';
import { CHILD_SAFETY } from './guidelines/ChildSafety';
import { COMMUNITY_RULES } from './guidelines/CommunityRules';

type Tab = 'rules' | 'child';

interface Props {
  open: boolean;
  onClose: () => void;
  initialTab?: Tab;
}

const TABS = [
  ['rules', 'Community rules'],
  ['child', 'Child safety'],
] as const;
const FIRST_MS = 200;
const STEP_MS = 90;
const MOST_STEPS = 8;

/** The rules of the place and its standards on the safety of children. */
export function GuidelinesScreen({ open, onClose, initialTab = 'rules' }: Props) {
  const opening = useOpening(open);
  // The page keeps its tab while it slides out.
  const [entry, setEntry] = useState(initialTab);
  if (open && entry !== initialTab) setEntry(initialTab);
  return (
    <Panel open={open} title="Community & safety" onBack={onClose}>
      <Article key={`${entry} ${opening}`} initialTab={entry} />
    </Panel>
  );
}

function Article({ initialTab }: { initialTab: Tab }) {
  const insets = useSafeAreaInsets();
  const [tab, setTab] = useState(initialTab);
  const sections = tab === 'rules' ? COMMUNITY_RULES : CHILD_SAFETY;
  return (
    <>
      <Rise delay={120} from={12}>
        <GlassSegment items={TABS} value={tab} onChange={setTab} />
      </Rise>
      <ScrollView
        key={tab}
        showsVerticalScrollIndicator={false}
        contentContainerStyle={[styles.article, { paddingBottom: insets.bottom + 48 }]}
      >
        {sections.map(([key, section], index) => (
          <Rise key={key} from={26} delay={FIRST_MS + STEP_MS * Math.min(index, MOST_STEPS)}>
            <View style={styles.section}>{section}</View>
          </Rise>
        ))}
      </ScrollView>
    </>
  );
}

const styles = StyleSheet.create({
  article: { paddingHorizontal: 22, paddingTop: 20 },
  section: { marginBottom: 28 },
});
