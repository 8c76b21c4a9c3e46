// The last of the presenters: it forwards to the screens what a world's session asks of them.
#pragma once

#include "view/travel/travel_presenter.h"

namespace vorn {

class ClientPresenter : public TravelPresenter {
 public:
  void LoadHomeHud() override;
  bool SetHomeHudVisible(bool visible) override;
  void ShowLanguageTabIfChanged() override;
  void ShowReplayHud(TileWorld& world) override;
  void ShowVisitHud(TileWorld& world) override;
};

}  // namespace vorn
