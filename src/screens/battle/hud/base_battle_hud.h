// What the HUDs of a battle and of a replay share: the clock, the loot, the way out, and what
// follows when the battle has finished. A template may leave out any of its widgets.
#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "foundation/math/color.h"
#include "records/config/enums.h"
#include "screens/shared/hud/base_hud_ui.h"
#include "sim/battle/battle_director.h"

namespace vorn {

class EventPointsAmountSymbol;
class ExitBattleButton;
class Label;
class ResourceAmountSymbol;
class TileWorld;

class BaseBattleHud : public BaseHudUi {
 public:
  bool canExit = true;  // counts until its first frame

  void Declare(Settings& settings) override;

 protected:
  // Who overrides one of these calls it too.
  virtual void SetUpHud();  // in its first frame
  void OnFrame() override;
  virtual void HandleBattleStageChanged(BattleDirectorStage stage);

  virtual std::string GetExitText() const = 0;        // the question
  virtual std::string GetExitButtonText() const = 0;  // the answer that leaves
  virtual void RetreatBattle();
  virtual void ShowPostBattleScreen();

  // From its first frame on.
  TileWorld& World() const { return *world_; }
  BattleDirector& Director() const;

  Handle<ExitBattleButton> exitButton_;

 private:
  void OnFirstFrame() final;
  void SetUpLoot();
  void SetUpExitButton();
  void SetUpStakes();
  void UpdateResources(bool animate);
  void UpdateResourceBar(ResourceAmountSymbol* bar, config::ResourceType type, bool animate);
  void UpdatePurse(ResourceAmountSymbol* purse, config::ResourceType type, bool animate);
  int32_t OwnedAfterBattle(config::ResourceType type) const;
  void UpdateTime();
  void UpdateTimeColor();
  bool RunClosingDialogue();

  Handle<Label> timeRemaining_;
  Handle<SceneObject> timeRemainingPanel_;
  Handle<ResourceAmountSymbol> goldTotalBar_, alloyTotalBar_, allianceRaidTokenBar_;
  Handle<ResourceAmountSymbol> goldReceivingBar_, alloyReceivingBar_;  // what the player owns
  Handle<EventPointsAmountSymbol> eventPointsBar_;
  Color timeLimitColorHardLimit_{1, 0, 0, 1};

  TileWorld* world_ = nullptr;
  std::map<config::ResourceType, int32_t> totalRaidable_;
  bool resourceChanged_ = false;
  bool hidesEmptyBars_ = false;
  Color timeLimitColorDefault_;
  bool isHardLimitEngaged_ = false;
  float timeAtLastColorChange_ = 0;  // [s] remaining
  int32_t secondsShown_ = -1;
  bool finishImminent_ = false;
};

}  // namespace vorn
