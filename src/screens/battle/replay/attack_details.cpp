/*
 * Fills the panel that presents the attacker of a replayed battle, all of it drawn from the
 * replay's setup.
 */
#include "screens/battle/replay/attack_details.h"

#include "config/operations/battle_results.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/time/time_span_text.h"
#include "model/alliance/alliance.h"
#include "model/profile/player_name.h"
#include "screens/player/emblems/emblem_symbol.h"
#include "session/session.h"
#include "sim/battle/setups/replays/replay_world_setup.h"
#include "ui/labels/populate_util.h"

namespace vorn {

void AttackDetails::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("nameLabel", nameLabel_);
  settings.Add("allianceLabel", allianceLabel_);
  settings.Add("defenceAgeLabel", defenceAgeLabel_);
  settings.Add("emblem", emblem_);
}

void AttackDetails::Populate(const ReplayWorldSetup& setup) {
  const WorldPlayerInfo& attacker = setup.players[WorldSetup::ATTACKER_IDX];
  PopulateUtil::Populate(nameLabel_, ShownName(attacker.name));
  PopulateUtil::Activate(allianceLabel_,
                         attacker.alliance ? attacker.alliance->Name() : std::string());

  // Measured from the time of the battle itself, not from when its replay was opened.
  const std::string age =
      CreateFriendlyTimeSpanString(Online().Context().Now() - GetTimestamp(setup.Result()), "");
  PopulateUtil::Populate(defenceAgeLabel_,
                         Lang::Tran("battle-log-time-ago", {{"Time", age}}, "[Time] ago"));
  if (!emblem_) return;
  // The first source that exists wins: the attacker's own flag, then his alliance, then the first
  // of his troops, then the fallback. An attacker without flag or alliance who brought two troops
  // is shown by the first of them. In a masked setup the troops are passed over, so he gets the
  // fallback instead.
  if (attacker.flag) {
    emblem_->Setup(attacker.flag.get(), attacker.clide);
  } else if (attacker.alliance) {
    emblem_->Setup(*attacker.alliance);
  } else if (const auto troops = setup.GetOffensiveTroops(); !troops.empty() && !setup.masked) {
    emblem_->Setup(*troops.front());
  } else {
    emblem_->EnableFallback(true);
  }
}

REGISTER_COMPONENT(AttackDetails);

}  // namespace vorn
