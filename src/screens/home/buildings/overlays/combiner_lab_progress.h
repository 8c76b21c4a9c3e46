// What becomes of the user's combiners in the lab, for the overlay over it.
#pragma once

#include "screens/home/buildings/overlays/progress_overlay.h"

namespace vorn {

class PlayerCombiners;

class CombinerLabProgress : public IProgressOverlay {
 public:
  explicit CombinerLabProgress(PlayerCombiners& combiners);

  JobProgress ResolveState() const override;
  void OnReadyClicked() override;

 private:
  JobProgress FindNextReady() const;

  PlayerCombiners& combiners_;
  Subscription onUpdated_, onActivated_;
};

}  // namespace vorn
