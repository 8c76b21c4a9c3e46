// The badge of the rank that the user's collection has, for a menu that leads there:
//
//   <scalingSprite id="badge" mode="fit" width="96"
//   height="96"><CollectionRankSymbol/></scalingSprite>

#include "engine/templates/settings.h"
#include "model/collections/player_collections.h"
#include "model/profile/user_profile.h"
#include "records/config/meta.h"
#include "screens/portraits/load_portrait.h"
#include "session/session.h"

namespace vorn {

class CollectionRankSymbol : public Component {
 private:
  // It may have risen since.
  void OnEnabled() override {
    if (!Session::HasProfile()) return;
    const config::CollectionRank* rank = User().Collections().GetCurrentRank();
    if (rank) LoadPortraitInto(Object().Get<UIScalingSprite>(), PortraitOf(rank->icon()));
  }
};

REGISTER_COMPONENT(CollectionRankSymbol);

}  // namespace vorn
