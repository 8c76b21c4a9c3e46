// The technique buttons of a squad: a row with a group for each troop, in the deploy bar's order.
#pragma once

#include <span>
#include <vector>

#include "engine/templates/object_template.h"
#include "screens/battle/hud/techniques/deploy_technique_button.h"

namespace vorn {

struct ShuttleTroop;

class TroopTechniqueButtonController : public Component {
 public:
  void Setup(std::span<const ShuttleTroop> troops);  // once
  const std::vector<Handle<DeployTechniqueButton>>& DeployTechniqueButtons() const {
    return buttons_;
  }

  void Declare(Settings& settings) override;

 private:
  Handle<const ObjectTemplate> oneTechnique_, twoTechniques_;  // the groups
  std::vector<Handle<DeployTechniqueButton>> buttons_;
};

}  // namespace vorn
