// Tells the player that a battle with another player counts for his tournament. Hidden while none
// does. The text goes to the label below it.

#include <cstdint>
#include <string>

#include "engine/scene/scene_object.h"
#include "engine/templates/component_class.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/contests/personal_tournament_stages.h"
#include "model/contests/user_contests.h"
#include "session/session.h"

namespace vorn {

class TournamentFightNote : public Component {
 private:
  void OnCreated() override { Refresh(); }
  void OnFrame() override { Refresh(); }

  void Refresh() {
    const PersonalTournamentStage& tournament = User().Contests().PersonalTournament();
    const model::PTProgressItemTO* own = tournament.FindPlayerProgress(User().clide);
    const bool isOn = own && tournament.IsInProgress() && !tournament.IsExpired();
    const int64_t left = isOn ? own->fightsRemaining : 0;
    Object().GetInChildren<Label>()->SetText(
        Lang::Tran("battle-counts-for-tournament", {{"count", std::to_string(left)}}));
    Object().SetActive(left > 0);
  }
};

REGISTER_COMPONENT(TournamentFightNote);

}  // namespace vorn
