// Shows one troop in 3D on a stage behind a dialog, and lets it change its form at a tap.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/scene/scene_object.h"
#include "records/config/enums.h"
#include "records/forward.h"

namespace vorn {

class Animator;
class Asset;
class ObjectTemplate;
class TroopViewComponent;

// How a troop is to be shown.
struct TroopShow {
  bool locked = false;  // as a hologram
  bool lowDetail = false;
  bool instant = false;  // loaded within the call
  std::string trigger;   // of its animators, once it is there
};

class Troop3DContainer : public Component {
 public:
  // False if it showed that troop in that way already. Null empties it.
  bool SetupTroop(const config::TroopTemplate* troop, const TroopShow& how = {});
  const config::TroopTemplate* Troop() const { return troop_; }
  bool HasTroop() const { return Troop() != nullptr; }

  void HandleTap();                    // the next form
  std::function<void()> tapIntercept;  // instead of it

  // These are for the troop's main form.
  void SetAnimationTrigger(std::string_view name);
  void PlayLevelledUp();
  void PlayVictory() { SetAnimationTrigger("victory"); }
  void SetSpeed(float speed);
  std::optional<int32_t> numIdleAnims;  // of those that it has, from the next troop on

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;

  void Show(const ObjectTemplate& model);
  void Dress(SceneObject& model);
  void StartAnimators();
  void LimitIdleAnims();
  bool IsTransforming() const;
  Animator* MainAnimator() const;

  Handle<SceneObject> container_;  // left out, its own object

  const config::TroopTemplate* troop_ = nullptr;
  const config::PowerCoreTemplate* core_ = nullptr;  // null unless it changes the troop's look
  TroopShow how_;
  int32_t loads_ = 0;  // tells a stale one

  Handle<SceneObject> loadedTroop_;
  Handle<TroopViewComponent> view_;
  Subscription onSubviewChanged_;
};

}  // namespace vorn
