// On a cameraWidget: the face of the character who guides players of the user's faction.
//
//   <cameraWidget ...><GuideFace lumarch="npc-halden" vorthane="npc-sable"/></cameraWidget>
#include "config/access/config.h"
#include "config/entities/assets.h"
#include "config/entities/factions.h"
#include "config/entities/query_env.h"
#include "config/game_data.h"
#include "content/device/vorn_device.h"
#include "engine/templates/settings.h"
#include "model/profile/player_faction.h"
#include "records/config/ui.h"
#include "screens/shared/portraits/qv_ui_camera_widget.h"
#include "session/session.h"

namespace vorn {
namespace {

// Decides once, in the first frame: it picks one of the two character ids by the user's faction
// and passes that character's model to the camera widget on the same object. A later change of
// faction isn't followed.
class GuideFace : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("lumarch", lumarch_);
    settings.Require("vorthane", vorthane_);
  }

 private:
  void OnFirstFrame() override {
    if (!Session::HasProfile()) return;
    // Whatever doesn't resolve to Vorthane gets the `lumarch` character; there is no third case.
    const bool isVorthane = ResolveFaction(User().Faction().Faction()) == Factions::Vorthane;
    const auto* guide = GetCharacterTemplate({.data = Data(), .baked = &Config::SharedBaked()},
                                             isVorthane ? vorthane_ : lumarch_);
    auto* face = Object().Get<QVUICameraWidget>();
    // Without a character or a camera widget, this component shows nothing.
    if (!guide || !face) return;
    // The model may depend on how fast the device is, the zoom only on the character.
    face->Show({.modelId = std::string(GetPrefabId(*guide, Service<VornDevice>().isLowPerformance)),
                .shot = Shot::kBust,
                .zoom = guide->portraitScale});
  }

  std::string lumarch_, vorthane_;  // ids of characters
};

}  // namespace

REGISTER_COMPONENT(GuideFace);

}  // namespace vorn
