import { useState } from 'react';
import { NotBuiltSheet } from '#/components/page/NotBuilt';
import { useRestriction } from '#/lib/restriction';

/** Tells that the account is suspended or on a time-out. */
export function RestrictionPopup() {
  const restriction = useRestriction();
  const [seen, setSeen] = useState(restriction);
  return (
    <NotBuiltSheet
      title="The notice about this restriction"
      open={restriction !== null && restriction !== seen}
      onClose={() => setSeen(restriction)}
    />
  );
}
