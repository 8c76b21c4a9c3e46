// Puts a world on the screen of a SteppedClient without a journey and without screens: for
// pictures, benchmarks and tests. Each Show runs frames until the view is ready, and the world has
// not ticked then. It needs a session that was connected by Connect.
#pragma once

#include <memory>
#include <optional>
#include <string_view>

#include "foundation/collections/event.h"
#include "foundation/math/vector2.h"
#include "records/forward.h"

namespace vorn {

class RecordedBattle;
class Session;
class SteppedClient;
class TileWorld;

class WorldPreview {
 public:
  static void Connect(Session& session);  // before its player is loaded

  explicit WorldPreview(SteppedClient& client);
  ~WorldPreview();

  // One of demo/battles, played as the validator plays it. It lasts until the next battle is shown.
  RecordedBattle& ShowBattle(std::string_view name);
  TileWorld& ShowHome();
  // The player's home base is replaced by the defender's of that battle.
  static void BuildHomeLike(std::string_view battle);
  void ShowWorld(TileWorld& world);

  // Puts the camera over that point at once [tiles]. Without either it shows the whole
  // ground. The height may lie outside the range that a player has.
  void LookAt(std::optional<Vector2> target = {}, std::optional<float> height = {});

 private:
  SteppedClient& client_;
  std::unique_ptr<RecordedBattle> battle_;
  Subscription onEnding_;
};

}  // namespace vorn
