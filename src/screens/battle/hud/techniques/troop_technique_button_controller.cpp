/*
 * Builds one group of buttons for each troop of the squad and gathers the buttons in use into a
 * single list. The controller picks the group's template and creates it under its own object; the
 * holder in it gives each button its technique and returns those that have one. The list grows
 * with every Setup, so a second call would add the squad again.
 */
#include "screens/battle/hud/techniques/troop_technique_button_controller.h"

#include <fmt/format.h>

#include "config/entities/techniques.h"
#include "engine/templates/settings.h"
#include "model/army/squads/troop_shuttle.h"

namespace vorn {

// One troop's group of buttons.
class TechniqueButtonHolder : public Component {
 public:
  // Gives those for which the troop has a technique, and hides the rest.
  std::vector<DeployTechniqueButton*> Setup(const config::TroopTemplate& troop,
                                            int32_t techniqueLevel) {
    std::vector<DeployTechniqueButton*> used;
    int32_t index = 0;
    for (DeployTechniqueButton* button : techniqueButtons_) {
      // The index moves on for hidden buttons too, so a button's place in the group is its
      // technique's place in the troop.
      const config::TechniqueTemplate* technique = GetTechnique(&troop, index++);
      button->Object().SetActive(technique != nullptr);
      if (!technique) continue;
      button->SetTroop(troop, techniqueLevel, *technique);
      used.push_back(button);
    }
    return used;
  }

  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("techniqueButtons", techniqueButtons_);
  }

 private:
  std::vector<Handle<DeployTechniqueButton>> techniqueButtons_;
};
REGISTER_COMPONENT(TechniqueButtonHolder);

void TroopTechniqueButtonController::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("oneTechnique", oneTechnique_);
  settings.Require("twoTechniques", twoTechniques_);
}

void TroopTechniqueButtonController::Setup(std::span<const ShuttleTroop> troops) {
  int32_t number = 0;
  for (const ShuttleTroop& member : troops) {
    // Counts troops and not buttons, from 1: both buttons of the first troop share
    // "Spells/Troop1".
    const std::string highlightKey = fmt::format("Spells/Troop{}", ++number);
    // Only exactly two techniques take the larger group; every other number takes the smaller one.
    const auto& group = GetTechniques(member.troop).size() == 2 ? twoTechniques_ : oneTechnique_;
    auto& holder = group->Instantiate(&Object()).GetOrAdd<TechniqueButtonHolder>();
    for (DeployTechniqueButton* button : holder.Setup(*member.troop, member.to.techniqueLevel)) {
      button->SetHighlightKey(highlightKey);
      buttons_.emplace_back(button);
    }
  }
}

REGISTER_COMPONENT(TroopTechniqueButtonController);

}  // namespace vorn
