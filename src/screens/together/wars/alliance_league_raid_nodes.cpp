/*
 * Draws one base of a war map, either to attack or to defend. Both kinds begin with ShowKeeper,
 * which fills in the name, the castle pictures and the attacks, and then switch groups of objects
 * by the state of the base. A node to attack takes its state from the player's wins and strikes
 * and from the war; one to defend only asks whether anybody has won there. The maps set up the
 * same node repeatedly, so each Setup switches every state group on or off and leaves none from
 * before.
 */
#include "screens/together/wars/alliance_league_raid_nodes.h"

#include <algorithm>

#include "config/entities/buildings.h"
#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "foundation/math/rounding.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/alliance/alliance_roles.h"
#include "model/contests/war_stages.h"
#include "model/profile/player_name.h"
#include "records/config/meta.h"
#include "screens/shared/portraits/load_portrait.h"
#include "screens/together/wars/raid_strike_component.h"
#include "screens/together/wars/war_node_attacks.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/faction_specific_component.h"

namespace vorn {

const config::FactionConfig* GetFaction(const WarProgress::Side* side) {
  // Gives null for a missing side or alliance, so callers can pass in the result of a lookup
  // without testing it.
  return side && side->alliance ? Data().GetFactionConfigById(side->alliance->faction) : nullptr;
}

// ---- Any of them ----

void WarMapNode::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("playerName", playerName_);
  settings.Require("castles", castles_);
  settings.Add("attacks", attacks_);
}

void WarMapNode::ShowKeeper(const WarContestStage& war, const WarProgress::Side& attackers,
                            const WarProgress::Node& node) {
  playerName_->SetText(ShownName(node.playerName));
  const WarProgress::Side* keepers = war.Progress().GetProgressOfAlliance(node.participantId);
  // Not every server names them.
  if (!keepers) keepers = war.Progress().GetRivalOf(attackers.alliance->id);
  // A castle level below 1 is looked up as level 1. The keepers' faction may be null here if
  // neither lookup found a side.
  const Portrait castle =
      PortraitOf(FindCastle(Data(), std::max(node.castleLevel, 1)), GetFaction(keepers));
  for (const auto& picture : castles_) LoadPortraitInto(picture, castle);
  if (attacks_) attacks_->Setup(war, node.nodeId);
}

// ---- To attack ----

void AllianceLeagueRaidMapNode::Declare(Settings& settings) {
  WarMapNode::Declare(settings);
  settings.Add("falling", falling_);
  settings.Add("playerRole", playerRole_);
  settings.Require("playerRoleIcon", playerRoleIcon_);
  settings.Add("pointsPerStrike", pointsPerStrike_);
  settings.Require("strikes", strikes_);
  settings.Add("enableOnlyCurrent", enableOnlyCurrent_);
  settings.Add("enableOnlyWon", enableOnlyWon_);
  settings.Add("enableOnlyLost", enableOnlyLost_);
  settings.Add("enableOnlyFuture", enableOnlyFuture_);
}

void AllianceLeagueRaidMapNode::Setup(const WarContestStage& war, const WarProgress::Player* player,
                                      const WarProgress::Side& side, int32_t nodeIndex,
                                      bool isCurrent) {
  const WarProgress::Node& node = side.nodes[static_cast<size_t>(nodeIndex)];
  ShowKeeper(war, side, node);
  // A role that isn't in the config gives an empty name and an empty icon id.
  const auto* role = Data().GetAllianceRoleConfigById(node.role);
  PopulateUtil::Populate(playerRole_,
                         role ? GetLocalisedRoleSingular(Data(), role, /*female=*/false) : "");
  PopulateUtil::Activate(playerRoleIcon_, role && role->icon() ? role->icon()->id : "");
  PopulateUtil::Populate(
      pointsPerStrike_,
      Lang::Tran("n-points-each", {{"Points", AddCommasToLong(node.rewardPoints)}},
                 "[Points] points each"));

  const int32_t strikes = Saturate(war.Progress().GetStrikeCap());
  const int32_t spent = player ? player->strikes : 0;
  const int32_t wins = player ? player->wins : 0;
  // Without any progress of the player nothing has been spent, so the full cap is shown.
  strikes_->SetStrikes(
      player ? war.Progress().GetStrikesLeftForNode(*player, node.nodeId, isCurrent) : strikes);
  // Strikes appear on the bases won and on the next one: after 2 wins on nodes 0, 1 and 2, but not
  // on node 3.
  strikes_->Object().SetActive(nodeIndex <= wins);

  const bool isBeaten = nodeIndex < wins;
  // A base that isn't beaten is lost once the strikes are used up or the war has ended, and this
  // holds for all the bases still ahead. With 2 wins and no strikes left, nodes 0 and 1 count as
  // won and those from 2 on as lost.
  const bool isLost = !isBeaten && (spent >= strikes || !war.IsInProgress() || war.IsExpired());
  const auto show = SceneObjectUtils::SetAllActive<Objects>;
  // Exactly one of the four conditions holds for a base. Lost takes precedence over current, and
  // current over won and future, so a current base whose war has ended shows as lost.
  show(isLost, enableOnlyLost_);
  show(isCurrent && !isLost, enableOnlyCurrent_);
  show(isBeaten && !isCurrent, enableOnlyWon_);
  show(!isBeaten && !isLost && !isCurrent, enableOnlyFuture_);
}

void AllianceLeagueRaidMapNode::ShowFall() {
  // Only switches the object on, if the template has one. The map calls it after Setup for a base
  // taken since the user's last look.
  SceneObjectUtils::SetActiveIfExists(falling_, true);
}

REGISTER_COMPONENT(AllianceLeagueRaidMapNode);

// ---- To defend ----

void AllianceLeagueRaidDefenceNode::Declare(Settings& settings) {
  WarMapNode::Declare(settings);
  settings.Require("enableOnlyDefence", enableOnlyDefence_);
  settings.Require("enableOnlyDefenceLost", enableOnlyDefenceLost_);
}

void AllianceLeagueRaidDefenceNode::Setup(const WarContestStage& war,
                                          const WarProgress::Side& attackers, int32_t nodeIndex) {
  const WarProgress::Node& node = attackers.nodes[static_cast<size_t>(nodeIndex)];
  ShowKeeper(war, attackers, node);
  // One winner is enough for the base to count as lost, however many others have failed there.
  const bool isLost = !war.Progress().GetPlayersWonAtNode(node.nodeId).empty();
  SceneObjectUtils::SetAllActive(!isLost, enableOnlyDefence_);
  SceneObjectUtils::SetAllActive(isLost, enableOnlyDefenceLost_);
  SetUpFactionVisuals(Object(), GetFaction(&attackers));  // whose flag flies there
}

REGISTER_COMPONENT(AllianceLeagueRaidDefenceNode);

}  // namespace vorn
