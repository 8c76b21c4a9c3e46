// Speeds a battle or a replay up, step by step to a ceiling: for as long as it is held, or from one
// click to the next. Once nobody of the player's fights any more, a battle goes on at its own pace:
// its clock runs while he chooses who comes next.

#include <algorithm>
#include <utility>

#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "screens/battle/hud/controls/click_or_hold.h"
#include "session/session.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/world/tile_world.h"
#include "ui/buttons/button_symbol.h"
#include "view/world/world_view.h"

namespace vorn {

class FastForwardButton : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Add("whileFaster", whileFaster_);
    settings.Add("hint", hint_);
  }

 private:
  static constexpr float kSpeedUpMin = 2;
  static constexpr float kSpeedUpIntervalSeconds = 0.25f;
  static constexpr float kHintSeconds = 2;
  static constexpr float kLastSecondsAtSpeed = 1;  // of a battle that is about to end

  void OnFirstFrame() override {
    const config::BattleConfig& rules = Data().WorldConfig();
    if (rules.fastForwardSpeedIncrement != 0) speedUpIncrement_ = rules.fastForwardSpeedIncrement;
    if (rules.fastForwardSpeedMax != 0) speedMax_ = rules.fastForwardSpeedMax;
    Listen(Object().GetOrAdd<ButtonSymbol>().pressed, [this](bool pressed) { OnPress(pressed); });
  }

  void OnPress(bool pressed) {
    if (pressed) {
      press_.Press();
      wasFaster_ = speed_ > 1;
      if (!wasFaster_) SetSpeed(kSpeedUpMin);
    } else if (wasFaster_ || !press_.IsClick()) {
      SetSpeed(1);
    } else {
      hintSecondsLeft_ = kHintSeconds;  // how to end it
    }
  }

  void OnDisabled() override { SetSpeed(1); }

  void OnFrame() override {
    const float seconds = SceneClock().UnscaledDeltaTime();
    const bool fights = PlayerFights();
    if (std::exchange(fought_, fights) && !fights) SetSpeed(1);
    if (speed_ > 1) SpeedUp(seconds);
    hintSecondsLeft_ = std::max(hintSecondsLeft_ - seconds, 0.0f);
    SceneObjectUtils::SetActiveIfExists(hint_, hintSecondsLeft_ > 0);
  }

  void SpeedUp(float seconds) {
    if (IsBattleEnding()) return SetSpeed(1);
    if (speed_ >= speedMax_) return;
    timeToNextSpeedUp_ -= seconds;
    if (timeToNextSpeedUp_ > 0) return;
    timeToNextSpeedUp_ = kSpeedUpIntervalSeconds;
    SetSpeed(std::min(speed_ + speedUpIncrement_, speedMax_));
  }

  static bool IsBattleEnding() {
    const BattleDirector* director = PrimaryWorld() ? PrimaryWorld()->BattleDirector() : nullptr;
    return director && (director->TimeSincePotentialFinish() > kLastSecondsAtSpeed ||
                        director->Stage() == BattleDirectorStage::Finished);
  }

  static bool PlayerFights() {
    const TileWorld* world = PrimaryWorld();
    const BattleDirector* director = world ? world->BattleDirector() : nullptr;
    const WorldAttackerState* attacker = director ? world->AttackerState() : nullptr;
    return attacker && director->UserOnAttack() && !world->Setup().IsReplay() &&
           attacker->HasAnybodyOnField();
  }

  void SetSpeed(float speed) {
    speed_ = speed;
    SceneObjectUtils::SetActiveIfExists(whileFaster_, speed > 1);
    WorldView* view = WorldView::Current();
    if (!view) return;
    if (speed > 1) {
      view->AddTickRateMultiplier(TickRateModifier::FastForward, speed);
    } else {
      view->RemoveTickRateMultiplier(TickRateModifier::FastForward);
    }
  }

  Handle<SceneObject> whileFaster_, hint_;
  float speedUpIncrement_ = 0.25f, speedMax_ = 3;  // unless the config has its own

  ClickOrHold press_;
  bool wasFaster_ = false;  // before that
  bool fought_ = false;     // the player, in the last frame
  float speed_ = 1;
  float timeToNextSpeedUp_ = 0, hintSecondsLeft_ = 0;  // [s]
};

REGISTER_COMPONENT(FastForwardButton);

}  // namespace vorn
