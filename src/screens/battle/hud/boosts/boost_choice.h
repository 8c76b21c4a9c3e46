// The one boost of a battle. Until that begins, its button asks which one to take, and two arrows
// page through them; then it selects the boost, to be cast by a tap.
#pragma once

#include <cstdint>
#include <functional>

#include "records/forward.h"
#include "view/world/world_dependent.h"

namespace vorn {

class BattleDeployButton;
class DeployBoostButton;

class BoostChoice : public WorldDependent {
 public:
  void Setup(std::function<void(BattleDeployButton&)> onSelect);
  DeployBoostButton* Button() const { return deployBoostButton_; }  // may be null

  void Declare(Settings& settings) override;

 private:
  void OnFrame() override { Refresh(); }

  bool HasBattleBegun() const;
  void ChangeBoost();
  void NextBoost() { SelectBoost(selectedBoostIndex_ + 1); }
  void PrevBoost() { SelectBoost(selectedBoostIndex_ - 1); }
  void OnBoostSelected(const config::BattleBoost* boost);  // one that he lacks changes nothing
  void SelectBoost(int32_t index);
  void Refresh();

  Handle<DeployBoostButton> deployBoostButton_;
  Handle<SceneObject> deployBoostContainer_;  // holds the next and the button
  Handle<SceneObject> selectBoostContainer_;  // the arrows

  int32_t selectedBoostIndex_ = 0;  // among the available ones
};

}  // namespace vorn
