// The buttons of a result screen that play the battle again and show it to the alliance. The latter
// is there only for a player who has one.
#pragma once

#include "engine/scene/component.h"

namespace vorn {

class ButtonSymbol;
class TileWorld;

class ShareReplayHandler : public Component {
 public:
  void SetUpShareReplayButtons(TileWorld& world);

  void Declare(Settings& settings) override;

 private:
  void ShowReplay();
  void ShareReplay();

  Handle<ButtonSymbol> replayButton_, shareButton_;

  TileWorld* world_ = nullptr;  // null once it has ended
};

}  // namespace vorn
