// The main section of a hangar's panel: how many troops its shuttles hold, and the user's squads.
#pragma once

#include "screens/home/buildings/panel/canvas_context_base.h"

namespace vorn {

class Label;
class SimpleStatBarSymbol;

class CanvasCtxShuttle : public CanvasContextBase {
 public:
  void Populate(TileEntity& entity) override;
  void Declare(Settings& settings) override;

 private:
  void ChangeClicked();  // opens the squad screen

  Handle<Label> capacityLabel_, squadsLabel_;
  Handle<SimpleStatBarSymbol> squadSizeIncrease_;
};

}  // namespace vorn
