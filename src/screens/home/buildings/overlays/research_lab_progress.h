// The upgrades of troops in the user's workshop, for the overlay over it.
#pragma once

#include "screens/home/buildings/overlays/progress_overlay.h"

namespace vorn {

class UserProfile;

class ResearchLabProgress : public IProgressOverlay {
 public:
  ResearchLabProgress(const TileEntity& workshop, UserProfile& user);

  JobProgress ResolveState() const override;
  void OnReadyClicked() override;

 private:
  bool CanStartUpgrade() const;

  const TileEntity& workshop_;
  UserProfile& user_;
  Subscription onStarted_, onFinished_;
};

}  // namespace vorn
