/*
 * Fills the slots of two maps with bases: those that the user's side attacks and those that it
 * defends. FillSlots serves both and reuses nodes that are in place, so a repeated Setup updates
 * them instead of building them anew. The attack map also draws the current base a second time and
 * lets a newly taken one fall, for which the count of wins last seen is kept in the session. The
 * defence map remembers what it is given and fills its slots only while it is enabled.
 */
#include "screens/together/wars/alliance_league_raid_maps.h"

#include <utility>

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/ui_utils.h"
#include "model/contests/war_stages.h"
#include "screens/together/wars/alliance_league_raid_nodes.h"
#include "session/session.h"
#include "ui/symbols/faction_specific_component.h"

namespace vorn {
namespace {

// `setUp(node, index)` for each base that has a slot. One that is there already stays, with the
// list that the player may have open.
template <class Node, class SetUp>
void FillSlots(SceneObject& slots, const ObjectTemplate& look, const WarProgress::Side* side,
               SetUp setUp) {
  // Slots and bases are matched by position. Without a side, or when the bases run out, a slot is
  // emptied: with 10 slots and 8 bases the last two lose their children. Bases beyond the last
  // slot aren't shown.
  int32_t index = 0;
  for (const auto& slot : slots.Children()) {
    if (!side || index >= std::ssize(side->nodes)) {
      SceneObjectUtils::DestroyChildren(&*slot, /*removeFromParent=*/true);
      continue;
    }
    auto* node = slot->GetInChildren<Node>();
    setUp(node ? *node : *UIUtils::AddChild(*slot, look).Get<Node>(), index++);
  }
}

// How many bases the user had taken when he last looked at that war: one that he has taken since
// falls before his eyes.
struct SeenWarWins {
  std::string warId;
  int32_t wins = 0;
};

bool IsNewWin(const WarContestStage& war, int32_t wins) {
  Session& session = Session::Instance();
  auto* kept = session.Get<SeenWarWins>();
  SeenWarWins& seen = kept ? *kept : session.Keep<SeenWarWins>();
  // Asking changes the state: the new count replaces the old, so a second call with the same wins
  // returns false. With 2 wins kept for this war and 3 now it returns true. If another war was
  // kept, or none, it returns false however many wins there are.
  const SeenWarWins before = std::exchange(seen, {war.Id(), wins});
  return before.warId == war.Id() && before.wins < wins;
}

// The land belongs to those whose bases stand there.
void ShowLand(SceneObject& land, const WarProgress::Side* keepers) {
  SetUpFactionVisuals(land, GetFaction(keepers));
}

}  // namespace

void AllianceLeagueRaidMap::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("nodePrefab", nodePrefab_);
  settings.Require("nodesContainer", nodesContainer_);
  settings.Require("connectionsContainer", connectionsContainer_);
  settings.Require("currentNode", currentNode_);
}

void AllianceLeagueRaidMap::Setup(const WarContestStage& war, const std::string& allianceId,
                                  const std::string& playerClide) {
  const WarProgress& progress = war.Progress();
  // The side is that of the attackers; its nodes are the bases that they have to take, in order.
  const WarProgress::Side* side = progress.GetProgressOfAlliance(allianceId);
  const WarProgress::Player* player = progress.FindPlayerProgress(playerClide, allianceId);
  // The number of wins doubles as the index of the next base: after 3 wins it is node 3. Once wins
  // reaches the number of bases, or the war has expired, there is no current one.
  const bool hasCurrent = side && player && !war.IsExpired() && player->wins >= 0 &&
                          player->wins < std::ssize(side->nodes);
  // Asked once for the whole map, not for each node, because IsNewWin forgets the old count when
  // it is called.
  const bool hasNewWin = player && IsNewWin(war, player->wins);
  FillSlots<AllianceLeagueRaidMapNode>(
      *nodesContainer_, *nodePrefab_, side, [&](AllianceLeagueRaidMapNode& node, int32_t index) {
        node.Setup(war, player, *side, index, hasCurrent && index == player->wins);
        // Only the last base won falls, even if several were taken since the last look.
        if (hasNewWin && index == player->wins - 1) node.ShowFall();
      });
  currentNode_->Object().SetActive(hasCurrent);
  if (hasCurrent) currentNode_->Setup(war, player, *side, player->wins, /*isCurrent=*/true);
  ShowLand(*connectionsContainer_, progress.GetRivalOf(allianceId));
  connectionsContainer_->SetActive(side && !side->nodes.empty());
}

REGISTER_COMPONENT(AllianceLeagueRaidMap);

void AllianceLeagueRaidDefence::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("nodePrefab", nodePrefab_);
  settings.Require("nodesContainer", nodesContainer_);
  settings.Require("connectionsContainer", connectionsContainer_);
}

void AllianceLeagueRaidDefence::Setup(const WarContestStage& war, const std::string& rivalId) {
  // Only the address is kept, so the war has to live for as long as this component may show it.
  war_ = &war;
  rivalId_ = rivalId;
  if (IsActiveAndEnabled()) Show();
}

void AllianceLeagueRaidDefence::OnEnabled() {
  if (war_) Show();
}

void AllianceLeagueRaidDefence::Show() {
  // Here the rival attacks, so the nodes on its side are the user's own bases. The callback can
  // dereference attackers because FillSlots calls it only when there is a side.
  const WarProgress::Side* attackers = war_->Progress().GetProgressOfAlliance(rivalId_);
  FillSlots<AllianceLeagueRaidDefenceNode>(*nodesContainer_, *nodePrefab_, attackers,
                                           [&](AllianceLeagueRaidDefenceNode& node, int32_t index) {
                                             node.Setup(*war_, *attackers, index);
                                           });
  ShowLand(*connectionsContainer_, war_->Progress().GetRivalOf(rivalId_));
  connectionsContainer_->SetActive(attackers && !attackers->nodes.empty());
}

REGISTER_COMPONENT(AllianceLeagueRaidDefence);

}  // namespace vorn
