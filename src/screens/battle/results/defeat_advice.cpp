// What the player might do better, after an attack that he has lost. Who hurt his troops is known
// from the HUD's BattleReport.
#include <algorithm>

#include "config/entities/names.h"
#include "engine/scene/scene.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "foundation/math/rounding.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/army/troops/power_level.h"
#include "model/events/points_event_config.h"
#include "model/profile/player_env.h"
#include "model/progress/battle_zone_utils.h"
#include "model/requirements/requirements.h"
#include "records/config/combat.h"
#include "records/config/meta.h"
#include "screens/battle/hud/battle_report.h"
#include "screens/battle/results/battle_result_info.h"
#include "screens/battle/selection/battle_choice.h"
#include "session/session.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/world/tile_world.h"
#include "ui/labels/own_label.h"

namespace vorn {
namespace {

// With a squad of 1000, a battle that asks for 1200 counts as much stronger, and one that asks for
// 1100 does not.
constexpr float kMuchStronger = 1.15f;  // times the squad

// What the battle asked of a squad; 0 for one that doesn't say.
float PowerOf(const WorldSetup& setup) {
  // A campaign node's own difficulty goes before the battle zone's power.
  if (const config::CampaignNode* node = setup.GetCampaignNode()) {
    return static_cast<float>(node->difficultyPower);
  }
  return BattleZoneUtils::GetPower(setup.battleZone, User());
}

// Where he may try next; after an event's battle, that event's own.
std::vector<const config::BattleZoneTemplate*> GetPlacesLike(
    const config::BattleZoneTemplate* fought) {
  // Without a zone, or with one that belongs to no event, the general list is used. So it is when
  // the event has stopped running in the meantime.
  const bool wasEvents = fought && GetEventZone(User().Context().Data(), *fought);
  const auto* event =
      wasEvents ? Online().Context().PointsEvents().GetCurrentRunningPointsEvent() : nullptr;
  auto zones = event ? GetBattleZones(User(), *event) : GetBattleZones(User());
  // Zones whose requirements the user doesn't meet are dropped, so that the advice can't name a
  // place that is closed to him.
  std::erase_if(zones, [](const config::BattleZoneTemplate* zone) {
    return !Requirements::Eval(zone->requirements(), {User()});
  });
  return zones;
}

// Names a zone suggested for the squad's power. If none is found, another text is used and the
// zone's name is left empty.
std::string AdviseAnotherPlace(const WorldSetup& setup, float needed, int32_t power) {
  const config::BattleZoneTemplate* zone =
      FindSuggestedBattleZone(GetPlacesLike(setup.battleZone), User(), power);
  return Lang::Tran(zone ? "defeat-advice-power-zone" : "defeat-advice-power",
                    {{"needed", AddCommasToNumber(RoundToEvenInt(needed))},
                     {"power", AddCommasToNumber(power)},
                     {"zone", zone ? Lang::Tran(zone->name) : std::string()}});
}

// Who hurt the squad most; null if nobody has seen it.
const config::EntityTemplate* FindWorstEnemy(const TileWorld& battle) {
  const BattleReport& report = Service<BattleReport>();
  const auto& damage = report.damageTaken;
  // The report is a shared service and may tell of another battle, so its battle is compared by
  // address. The check for an empty list must stay ahead of max_element, whose result is
  // dereferenced.
  if (report.battle != &battle || damage.empty()) return nullptr;
  return std::ranges::max_element(damage, {}, [](const auto& each) { return each.second; })->first;
}

// Goes from the plainest cause to the subtlest and returns the first that applies: nothing landed,
// giant unused, enemy too strong, troops held back, one fallen alone, worst enemy, and techniques
// when nothing else is known. Moving a check changes which advice wins when several apply.
std::string GetDefeatAdvice(const BattleDirector& director) {
  const TileWorld& battle = director.World();
  const WorldAttackerState* attacker = battle.AttackerState();
  // A squad that sent down nothing but its giant has landed too. Without an attacker state, both
  // checks on the giant are passed over.
  const bool giantHasLanded = attacker && attacker->HasSpentCombiner();
  if (!director.HasDeployedTroops() && !giantHasLanded) return Lang::Tran("defeat-advice-land");
  if (attacker && attacker->Combiner() && !giantHasLanded) {
    return Lang::Tran("defeat-advice-giant",
                      {{"giant", GetName(GetQueryEnv(User()), attacker->Combiner())}});
  }
  // Adds up the whole squad of the setup, deployed or not, so troops held back don't make the
  // battle look too strong. They get their own advice below.
  int32_t power = 0;
  for (const auto* troop : battle.Setup().GetTroops()) power += GetTroopPower(User(), troop);
  const float needed = PowerOf(battle.Setup());
  // A needed power of 0, from a battle that doesn't state one, never exceeds the squad's, so this
  // advice is then skipped.
  if (needed > static_cast<float>(power) * kMuchStronger) {
    return AdviseAnotherPlace(battle.Setup(), needed, power);
  }
  if (!director.AreAllTroopsDeployed()) return Lang::Tran("defeat-advice-land-all");
  const BattleReport& report = Service<BattleReport>();
  if (report.battle == &battle && report.fellAlone) {
    return Lang::Tran("defeat-advice-alone",
                      {{"troop", GetName(GetQueryEnv(User()), report.firstToFall)}});
  }
  if (const config::EntityTemplate* enemy = FindWorstEnemy(battle)) {
    return Lang::Tran("defeat-advice-enemy", {{"enemy", GetName(GetQueryEnv(User()), enemy)}});
  }
  return Lang::Tran("defeat-advice-techniques");
}

}  // namespace

// Puts the advice on a result screen, and hides its object unless the user has just fought and
// lost.
class BattleResultInfoAdvice : public BattleResultInfo {
 public:
  void Declare(Settings& settings) override {
    BattleResultInfo::Declare(settings);
    settings.Add("label", label_);
  }

  void OnRead(Reading& /*reading*/) override { BindOwnLabel(label_, *this); }

 private:
  void Setup(const BattleDirector& director) override {
    const bool hasLost = HasUserJustFought(director) && !director.UserWon();
    Object().SetActive(hasLost);
    // The advice is worked out for a lost battle alone; otherwise the label keeps its old text
    // under the hidden object.
    if (hasLost) label_->SetText(GetDefeatAdvice(BattleOf(director)));
  }

  Handle<Label> label_;  // left out: the first on or below its object
};
REGISTER_COMPONENT(BattleResultInfoAdvice);

}  // namespace vorn
