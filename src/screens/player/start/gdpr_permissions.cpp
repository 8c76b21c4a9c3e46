/*
 * Holds up start-up until the player accepts the consent dialog, by checking once a frame the
 * stored setting that its button sets and saves.
 */
#include "screens/player/start/gdpr_permissions.h"

#include "config/settings/device_settings.h"
#include "screens/player/start/gdpr_dialog.h"

namespace vorn {

bool GdprPermissions::HasAcceptedGDPR() const {
  return settings_.gdprDialogCompleted.Get();
}

FrameRoutine GdprPermissions::Ask(const BakedText& texts) {
  GDPRDialog::Show(texts, [&settings = settings_] {
    settings.gdprDialogCompleted.Set(true);
    settings.Save();
  });
  while (!HasAcceptedGDPR()) co_await NextFrame();
  justAccepted_ = true;
}

}  // namespace vorn
