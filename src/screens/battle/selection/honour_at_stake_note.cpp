// Tells the player what honour he may lose before he sets out. Hidden while there is none to lose.
// The text goes to the label below it.

#include <algorithm>
#include <string>

#include "config/operations/pvp_battle_config.h"
#include "engine/scene/scene_object.h"
#include "engine/templates/component_class.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/rewards/user_records.h"
#include "records/config/combat.h"
#include "session/session.h"

namespace vorn {

class HonourAtStakeNote : public Component {
 private:
  void OnCreated() override {
    const int32_t wins = User().Records().battleStreak;
    const auto* stakes = FindPvpBattleConfig(Data(), User().CastleLevel(), wins);
    const int32_t owned = User().resources.Get(config::ResourceType::Honour);
    const int32_t loss = stakes ? std::min(stakes->attackLossHonor, owned) : 0;
    Object().GetInChildren<Label>()->SetText(
        Lang::Tran("battle-honour-at-stake",
                   {{"wins", std::to_string(wins)}, {"amount", std::to_string(loss)}}));
    Object().SetActive(loss > 0);
  }
};

REGISTER_COMPONENT(HonourAtStakeNote);

}  // namespace vorn
