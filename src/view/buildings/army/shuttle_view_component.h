// Flies the model of a squad's shuttle along with its entity. The model has a child for each
// faction, named by its id, and a clip player with "take_off" and "land", which fold its legs and
// light its jets.
#pragma once

#include <optional>

#include "records/forward.h"
#include "view/entities/view_component.h"

namespace vorn {

class ShuttleNavigation;

class ShuttleViewComponent : public ViewComponent {
 public:
  // These need no entity.
  void ShowFaction(const config::FactionConfig* faction);
  void ShowLegs(bool grounded, bool atOnce);

 private:
  void OnCreated() override;
  void OnInit() override;
  void OnUpdate() override;

  void ShowGrounded(bool grounded);

  const ShuttleNavigation* flight_ = nullptr;
  std::optional<bool> grounded_;
};

}  // namespace vorn
