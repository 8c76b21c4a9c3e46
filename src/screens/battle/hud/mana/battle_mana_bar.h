// The attacker's mana, as a number and a row of lit slots. Over the slots stands a marker for each
// price of a technique that his troops on the field can still use.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "engine/scene/scene_object.h"
#include "engine/templates/object_template.h"

namespace vorn {

class ChangeEmphasisLabel;
class ManaBarTechniqueIndicator;
class TileEntity;
class TileWorld;
class Tweener;

class BattleManaBar : public Component {
 public:
  void Populate(TileWorld& world);          // which outlasts it
  void Glow();                              // mana has arrived
  const SceneObject& AmountObject() const;  // to which it flies

  bool winFromCastleDestroy = true;  // then nothing flies to the bar once the castle has fallen

  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;

  void SetManaPoints(int32_t points);
  void HandleManaAdded(int32_t points, TileEntity* giver);
  void Track(TileEntity& unit);
  void RefreshTechniqueIndicators();

  Handle<SceneObject> manaSlotHolder_;
  Handle<const ObjectTemplate> slot_, techniqueIndicator_;
  int32_t maxSlots_ = 30;  // otherwise one for each point that he can hold
  Handle<ChangeEmphasisLabel> amount_;
  Handle<Tweener> glow_;

  struct Slot {
    Handle<SceneObject> object, lit;
  };
  struct TrackedUnit {
    TileEntity* unit;
    Subscription onTechnique;
  };

  TileWorld* world_ = nullptr;
  std::vector<Subscription> onWorld_;
  std::vector<Slot> slots_;
  std::optional<int32_t> manaPoints_;  // as shown
  bool showMana_ = true;
  std::vector<TrackedUnit> units_;
  std::map<int32_t, Handle<ManaBarTechniqueIndicator>> indicatorByCost_;
  bool indicatorsStale_ = false;
};

}  // namespace vorn
