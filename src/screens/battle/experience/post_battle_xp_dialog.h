// The last screen of an attack that has brought a troop to a new level: each such troop shows it,
// one after the other, in 3D. Then the player leaves the battle.
#pragma once

#include <cstdint>
#include <deque>

#include "screens/battle/experience/earned_levels.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Label;
class PostBattleTroopXPGain;
class TileWorld;
class Troop3DContainer;

class PostBattleXPDialog : public BaseDialog {
 public:
  // Behind a curtain; it takes the battle's view down. If there is nothing to show it with, the
  // player leaves at once.
  static void Show(TileWorld& world);

  void CloseFromEscKey() override {}
  bool HasBlurredBackground() const override { return false; }
  void Declare(Settings& settings) override;

 private:
  // What a tap does while a troop is shown.
  enum class SkipType {
    kSkipImmediateWithCooldown,  // its bar jumps to the end, and soon comes the next
    kSpeedUpUntilNext,           // its bar runs
    kOneTapSkipBarTwoTapSkipTroop
  };
  friend constexpr std::string_view NamesOf(SkipType) {
    return "skipImmediateWithCooldown speedUpUntilNext oneTapSkipBarTwoTapSkipTroop";
  }

  static FrameRoutine ShowTask(TileWorld& world);

  void Setup(const std::vector<TroopGain>& gains);
  void OnEnabled() override;
  FrameRoutine ShowAll();
  void ShowTroop(const TroopGain& gain);
  FrameRoutine Leave();

  void Tapped();
  void UpdateFooter();

  Handle<PostBattleTroopXPGain> troopXP_;
  Handle<Label> xpRecieved_;    // what each troop has earned
  Handle<SceneObject> earned_;  // holds that
  Handle<SceneObject> footer_;  // tells that a tap skips
  SkipType skipType_ = SkipType::kSkipImmediateWithCooldown;

  Handle<Troop3DContainer> trackedTroopContainer_;
  std::deque<TroopGain> gains_;  // the first is shown, the others are to come
  bool isReady_ = false;
  bool isLeaving_ = false;
  int32_t tapCount_ = 0;  // while this troop is shown
  bool skippedThisTroop_ = false;
};

}  // namespace vorn
