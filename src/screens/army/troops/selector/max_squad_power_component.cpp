// Shows how strong the strongest squad is that the player could field.
#include <string>

#include "engine/scene/component.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "model/army/troops/player_troops.h"
#include "model/profile/user_profile.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"

namespace vorn {
namespace {

class MaxSquadPowerComponent : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("powerLabel", powerLabel_);
  }

 private:
  void OnCreated() override {
    if (Session::HasProfile()) Listen(User().Troops().troopsChanged, [this] { ShowPower(); });
  }
  void OnEnabled() override { ShowPower(); }  // also after a technique was raised over this dialog
  void ShowPower() {
    if (!Session::HasProfile()) return;
    PopulateUtil::Populate(powerLabel_, int64_t{User().Troops().GetMaxSquadPower()});
  }

  Handle<Label> powerLabel_;
};

}  // namespace

REGISTER_COMPONENT(MaxSquadPowerComponent);

}  // namespace vorn
