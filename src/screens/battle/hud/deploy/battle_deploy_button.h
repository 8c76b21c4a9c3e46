// The base of every control that puts something into a battle: a troop, a technique, a boost, the
// combiner. BattleDeployer selects one of them, and asks it to deploy where the player taps.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/scene/scene_object.h"
#include "engine/tweens/tween.h"
#include "foundation/math/vector2.h"
#include "records/forward.h"

namespace vorn {

class ActionHighlightUi;
class ButtonSymbol;
class DeployRadiusView;

// The failures differ only in what the player is told.
enum class TryDeployResult : uint8_t {
  Success,
  FailGeneric,
  FailBusy,  // for a moment
  FailStunned,
  FailHacked,
  FailNoRoom,  // not at that place
  FailNoTarget,
  FailOutOfRange,
  FailNoneChosen,  // there are troops left, but none is selected
};

class BattleDeployButton : public Component {
 public:
  // A selected button is enlarged, and takes no clicks.
  virtual void SetSelection(bool selected);
  virtual bool CanDeploy() const { return true; }
  // At that point [tiles]. On success the input is recorded, and takes effect in the next tick.
  virtual TryDeployResult TryDeploy(Vector2 tile) = 0;
  // Follows the mouse, until its object is destroyed. May be null.
  virtual DeployRadiusView* MakeReach() const { return nullptr; }

  bool Selected() const { return selected_; }
  bool HaveSpent() const { return haveSpent_; }
  const config::TroopTemplate* TroopTemplate() const { return troopTemplate_; }  // may be null

  std::function<void(BattleDeployButton&)> onClick;

  void Declare(Settings& settings) override;

 protected:
  void OnCreated() override;  // who overrides it calls it too

  // These serve before it is created, too.
  ButtonSymbol& Button() const;  // that of its object
  void SetHighlightKey(std::string key);
  void AllowHighlight(bool allowed);  // by a script's arrow
  void ShowSelection(bool selected);  // sets the flag and the look; the button stays as it is

  // ---- For a unit that lands ----
  // At that point or near it [tiles]. Not where something stands, nor too far from the zone.
  static std::optional<Vector2> FindLanding(const config::EntityTemplate& unit, Vector2 tile);
  static void ShowLanding(const config::EntityTemplate& unit, Vector2 place,
                          std::string_view voice);

  bool selected_ = false;
  bool haveSpent_ = false;
  const config::TroopTemplate* troopTemplate_ = nullptr;
  float selectedScale_ = 1.1f;  // 1 for no change
  float selectedScaleSeconds_ = 0.2f;

 private:
  Handle<SceneObject> selectedOverlay_;
  Handle<SceneObject> selectedScaleObject_;  // left out: its own
  Tween scaling_;
};

}  // namespace vorn
