// A squad as a row of places, one for each slot of its shuttle. Each stands below its pad on the
// stage.
#pragma once

#include <vector>

#include "engine/scene/scene_object.h"
#include "records/forward.h"
#include "screens/battle/setup/shuttle_troop_slot.h"

namespace vorn {

class ObjectTemplate;
class Troop3DContainer;
class TroopShuttle;

class ShuttleWidget : public Component {
 public:
  // The places with the squad's troops. Each pad shows that of its place; there may be too few.
  void Setup(const TroopShuttle& shuttle, const std::vector<Troop3DContainer*>& pads);
  Event<ShuttleTroopSlot&> tapped;  // a place, its pad or its card

  const std::vector<Handle<ShuttleTroopSlot>>& TroopSlots() const { return troopSlots_; }
  std::vector<const config::TroopTemplate*> GetBattleTroops() const;  // without the empty places
  void ExplainEmptyPlaces();  // as far as troops are in the workshop
  void SetFaction(const config::FactionConfig* faction);

  void Declare(Settings& settings) override;

 private:
  void OnLateFrame() override;

  Handle<ObjectTemplate> slotPrefab_;
  Handle<SceneObject> slotsContainer_;  // places without a pad stand in it as they come

  std::vector<Handle<ShuttleTroopSlot>> troopSlots_;
};

}  // namespace vorn
