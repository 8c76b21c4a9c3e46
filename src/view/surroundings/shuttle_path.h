// For whoever authors the shuttles' paths in the canvas config: it flies its object along one of
// them, over and over. See samples/shuttle_path.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "config/features/game_features.h"
#include "engine/scene/component.h"
#include "sim/movement/shuttles/path_description.h"

namespace vorn {

class GameData;

class ShuttlePath : public Component {
 public:
  enum class Path { kBattle, kReturn, kApproach, kLanding, kLaunch };
  friend constexpr std::string_view NamesOf(Path) {
    return "battle return approach landing launch";
  }

  ShuttlePath();
  ~ShuttlePath() override;
  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void OnFrame() override;
  std::unique_ptr<PathProvider> MakeProvider() const;

  Path path_ = Path::kReturn;
  std::string canvasLayout_;  // without one, the config's first
  std::string landingZone_;   // "12,4 4x2": its centre and its size; else the layout's first

  std::unique_ptr<const GameData> data_;  // as it is packaged, for there may be no game around it
  GameFeatures tunables_;
  std::unique_ptr<PathDescription> description_;
};

}  // namespace vorn
