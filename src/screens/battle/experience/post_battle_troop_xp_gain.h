// Counts what one troop has earned into its bar, level by level, and celebrates each with the troop
// on the stage.
#pragma once

#include <cstdint>
#include <optional>

#include "engine/scene/scene_object.h"
#include "screens/battle/experience/experience_count.h"

namespace vorn {

class Label;
class Troop3DContainer;
class XPPanel;

class PostBattleTroopXPGain : public Component {
 public:
  // `before` is the troop's record from before the battle. Without one there is nothing to see.
  void Setup(const model::TroopLevelTO* before, int32_t xpEarned, Troop3DContainer* troop);
  void StartUpdate();
  // The bar has come to its end, the player has had time to look, and the troop has celebrated.
  bool HasFinished() const { return !updating_ && levelUpSecondsLeft_ <= 0; }

  // ---- For a player in a hurry ----
  bool IsCounting() const { return updating_ && count_.IsCounting(); }
  void SpeedUpBar();
  void SkipBar(std::optional<float> secondsToShow = {});  // [s] for a look at its end
  void DoFinish();                                        // but the troop celebrates to its end

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override { ShowPanel(nullptr); }
  void OnFrame() override;
  void OnDisabled() override { StopCounterSound(); }

  void ShowPanel(XPPanel* panel);
  void ShowProgress();
  void CelebrateLevel();
  static void StopCounterSound();

  // At most one of them shows.
  Handle<XPPanel> progressPanel_, levelUpPanel_, maxReachedPanel_;
  Handle<XPPanel> currentPanel_;
  Handle<Label> xpToNextLevel_, upgradeRequired_;
  Handle<SceneObject> levelUpNote_;  // from the first new level on

  Handle<Troop3DContainer> troop_;
  ExperienceCount count_;
  bool updating_ = false;
  bool skipsBar_ = false;
  float speedMultiplier_ = 1;
  float secondsToShow_ = 0;       // once the bar stands still
  float levelUpSecondsLeft_ = 0;  // of the troop's celebration
  bool hasCelebrated_ = false;    // which it does once, however many levels it gains
};

}  // namespace vorn
