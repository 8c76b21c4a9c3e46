// The rank that the user's collection has, for a menu that leads there: its badge, and its name
// below.

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/fill_places.h"
#include "foundation/text/lang.h"
#include "model/collections/player_collections.h"
#include "model/profile/user_profile.h"
#include "records/config/meta.h"
#include "screens/shared/portraits/load_portrait.h"
#include "session/session.h"

namespace vorn {

class CollectionRankSymbol : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("rankIcon", rankIcon_);
    settings.Require("rankName", rankName_);
  }

 private:
  // It may have risen since.
  void OnEnabled() override {
    if (!Session::HasProfile()) return;
    const config::CollectionRank* rank = User().Collections().GetCurrentRank();
    if (!rank) return;
    LoadPortraitInto(rankIcon_, PortraitOf(rank->icon()));
    rankName_->SetText(
        FillPlaces(Lang::Tran("hubdialog-collectionlevel", "{0}"), {Lang::Tran(rank->name)}));
  }

  Handle<UIScalingSprite> rankIcon_;
  Handle<Label> rankName_;
};

REGISTER_COMPONENT(CollectionRankSymbol);

}  // namespace vorn
