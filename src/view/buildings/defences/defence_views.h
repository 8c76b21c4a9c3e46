// The small views of defences, and of buildings that arm themselves.
#pragma once

#include "view/buildings/building_aspect.h"

namespace vorn {

class EntityBuildingCharges;

// Hides a trap from attackers and visitors until it goes off.
class TrapViewComponent : public BuildingAspect {
  void OnInit() override;
};

// Plays "activate" on the first clip player of its model when the outpost sends its troop out.
class OutpostViewComponent : public ViewComponent {
  void OnInit() override;
};

// Plays "activate" while the castle has a living target in range.
class CastleViewComponent : public BuildingAspect {
  void OnLateFrame() override;
};

// Plays "Arm" while the building holds a charge.
class ChargeViewComponent : public BuildingAspect {
  void OnInit() override;
  void OnLateFrame() override;

  const EntityBuildingCharges* charges_ = nullptr;
};

}  // namespace vorn
