// Lets the remedy for an unmet requirement point at a building. The screens derive from it.
#pragma once

#include "sim/home/home_base.h"
#include "ui/dialog_player_ui.h"
#include "view/highlights/world_highlights.h"

namespace vorn {

class WorldPlayerUi : public DialogPlayerUi {
 public:
  using DialogPlayerUi::DialogPlayerUi;

  bool CanPointToBuilding() override { return WorldHighlights::CanPointToWorldEntity(); }
  void PointToBuilding(int32_t id) override {
    if (TileEntity* building = FindHomeBuilding(User(), id)) {
      WorldHighlights::PointToWorldEntity(*building);
    }
  }
};

}  // namespace vorn
