// The session of a replay. At its end it checks that the battle went as it did the first time.
#pragma once

#include "sim/battle/setups/world_session.h"

namespace vorn {

class ReplayWorldSetup;

class ReplayWorldSession : public WorldSessionTyped<ReplayWorldSetup> {
 public:
  using WorldSessionTyped::WorldSessionTyped;

  bool RecordDeterminismLogs() const override;  // only for the validator
  TickRoutine OnBeforeWorldViewLoaded() override;
  TickRoutine OnAfterWorldViewLoaded() override;
  void ShowPostBattleScreen() override;
  void OnEndOfSession() override;

 private:
  void LookAtLanding();
  void CompareWithSource() const;
  std::string DescribeMismatch(int32_t destruction) const;
};

}  // namespace vorn
