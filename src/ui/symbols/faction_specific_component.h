// Shows the objects that are made for one faction, and hides those of the others:
//
//   <FactionSpecificComponent lumarch="spire" vorthane="spikes, smoke" decideFaction="shuttle"/>
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "config/entities/factions.h"
#include "engine/scene/component.h"

namespace vorn {

class FactionSpecificComponent : public Component {
 public:
  // Whose faction it takes on its first frame, unless it was given one. Where there is no shown
  // world or no squad, the user's.
  enum class FactionDecider { kUserProfile, kCanvasWorld, kShuttle };
  friend constexpr std::string_view NamesOf(FactionDecider) {
    return "userProfile canvasWorld shuttle";
  }

  void SetForFaction(Factions faction);

  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override { ShowFaction(); }
  void OnFirstFrame() override;
  const config::FactionConfig* DecideFaction() const;
  void ShowFaction();

  std::vector<Handle<SceneObject>> lumarch_, vorthane_, neutral_;
  FactionDecider decider_ = FactionDecider::kUserProfile;

  std::optional<Factions> faction_;
};

// Gives the faction to all of them on and below the object, hidden or not.
void SetUpFactionVisuals(const SceneObject& root, const config::FactionConfig* faction);

}  // namespace vorn
