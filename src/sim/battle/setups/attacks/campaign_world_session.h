// The session of a campaign level. It keeps no log, and unless the level says otherwise it leaves
// the showing of the HUD to the level's script.
#pragma once

#include "sim/battle/setups/world_session.h"

namespace vorn {

class CampaignWorldSetup;

class CampaignWorldSession : public WorldSessionTyped<CampaignWorldSetup> {
 public:
  using WorldSessionTyped::WorldSessionTyped;

  TickRoutine OnBeforeWorldViewLoaded() override;
  TickRoutine OnAfterWorldViewLoaded() override;
  TickRoutine OnWorldViewArrival() override;
  void OnEndOfSession() override;

 private:
  bool CampaignGoesOn() const;
};

}  // namespace vorn
