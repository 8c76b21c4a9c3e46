// One place of a squad: the card of its troop, and the pad on the stage that shows it in 3D.
// Without a pad the card alone must do.
#pragma once

#include <functional>

#include "engine/scene/scene_object.h"
#include "records/forward.h"

namespace vorn {

class BattleSelectedTroopOverlay;
class Troop3DContainer;

class ShuttleTroopSlot : public Component {
 public:
  // Puts that troop there without a sound. Each may be null.
  void Setup(const config::TroopTemplate* troop, Troop3DContainer* pad);
  std::function<void()> tapped;

  const config::TroopTemplate* TroopTemplate() const { return troop_; }  // null for none
  bool HasTroop() const { return troop_ != nullptr; }
  const Troop3DContainer* Pad() const { return troop3DContainer_; }

  void SetTroop(const config::TroopTemplate* troop);
  void Refresh() { UpdateTroopStatus(/*arrives=*/false); }  // its power or its core has changed
  // On the card of a place that is empty, who is away and could have stood there; null for nobody.
  void ShowAbsent(const config::TroopTemplate* troop);
  void Lock();  // empty, and not to be filled, until the next SetTroop
  void SetFaction(const config::FactionConfig* faction);

  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;
  void Tapped();
  bool IsTroopAvailable() const;  // true for none; false while it rests
  void UpdateTroopStatus(bool arrives);

  Handle<SceneObject> empty_;
  Handle<BattleSelectedTroopOverlay> infoOverlay_;

  const config::TroopTemplate* troop_ = nullptr;
  Handle<Troop3DContainer> troop3DContainer_;
  bool isAvailable_ = true;
  bool locked_ = false;
};

}  // namespace vorn
