import { AvatarCropHost } from '#/components/media/AvatarCropper';
import { Guarded } from '#/components/overlay/Guarded';
import { closeAdminActions } from '#/lib/adminSession';
import { cropRequest } from '#/lib/avatarCropper';
import { AdminActionsHost } from './moderation/AdminActionsHost';
import { RestrictionPopup } from './moderation/RestrictionPopup';

/** What any screen may ask for, and lies over all of them. */
export function AppHosts() {
  return (
    <>
      <Guarded close={closeAdminActions}>
        <AdminActionsHost />
      </Guarded>
      <Guarded close={() => cropRequest.get()?.answer(null)}>
        <AvatarCropHost />
      </Guarded>
      <Guarded>
        <RestrictionPopup />
      </Guarded>
    </>
  );
}
