/*
 * Shows the strikes left by switching the swords of two parallel lists on or off by their index.
 */
#include "screens/together/wars/raid_strike_component.h"

#include <iterator>

#include "engine/scene/scene_object.h"
#include "engine/templates/settings.h"

namespace vorn {

void RaidStrikeComponent::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("present", present_);
  settings.Add("absent", absent_);
}

void RaidStrikeComponent::SetStrikes(int32_t strikes) {
  // With 2 strikes and 3 swords, present_ goes on, on, off and absent_ off, off, on.
  const auto show = [strikes](const std::vector<Handle<SceneObject>>& swords, bool whenLeft) {
    for (int32_t i = 0; i < std::ssize(swords); ++i) {
      swords[static_cast<size_t>(i)]->SetActive((i < strikes) == whenLeft);
    }
  };
  show(present_, true);
  show(absent_, false);
}

REGISTER_COMPONENT(RaidStrikeComponent);

}  // namespace vorn
