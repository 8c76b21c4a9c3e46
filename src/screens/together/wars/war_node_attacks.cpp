/*
 * Turns the war's record of one base into a counter, a mark for taken or not, and a table of
 * attackers that opens at a tap. Setup gathers the attacks, sizes the panel by their number and
 * hands them to the table. After that touches drive the panel: OnClick selects this control and
 * toggles the panel, and OnSelect closes it when the selection goes elsewhere.
 */
#include "screens/together/wars/war_node_attacks.h"

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/touch/touch_router.h"
#include "foundation/collections/lists.h"
#include "model/contests/war_stages.h"
#include "screens/together/wars/defensive_replay_item.h"
#include "ui/labels/populate_util.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {
namespace {

constexpr int32_t kMostRowsShown = 4;  // one scrolls to the others

// Holds player and replay by value, so that the table's rows don't point into lists of the war's
// progress.
struct WarNodeAttack {
  WarProgress::Player player;
  std::optional<BattleReplayId> replay;
  bool won = false;
};

std::vector<WarNodeAttack> ListAttacks(const WarProgress& war, const std::string& nodeId) {
  const std::vector<BattleReplayId> replays = war.FindReplaysForNode(nodeId);
  std::vector<WarNodeAttack> attacks;
  for (const WarProgress::Player* player : war.GetPlayersFoughtAtNode(nodeId)) {
    WarNodeAttack& attack = attacks.emplace_back(WarNodeAttack{*player});
    // The first replay with the attacker's id is taken; without one the row gets no button.
    const auto* own = Find(replays, [&](auto& each) { return each.attackClide == player->clide; });
    if (own) attack.replay = *own;
    const auto* node = Find(player->progress, [&](auto& each) { return each.nodeId == nodeId; });
    // Judged by his own progress at this base; if that has no entry for it, he counts as beaten
    // back.
    attack.won = node && node->state == model::WarNodeState::Won;
  }
  // The war has them by their last attack: a list by that would change under the player's hand.
  std::ranges::sort(attacks, {}, [](const WarNodeAttack& each) { return each.player.name; });
  return attacks;
}

}  // namespace

void WarNodeAttacks::Declare(Settings& settings) {
  Control::Declare(settings);
  settings.Require("attacksCounter", attacksCounter_);
  settings.Require("tooltipWonColor", tooltipWonColor_);
  settings.Require("tooltipLostColor", tooltipLostColor_);
  settings.Require("replayPanel", replayPanel_);
  settings.Require("table", table_);
  settings.Require("rowHeight", rowHeight_);
  settings.Require("panelPadding", panelPadding_);
}

void WarNodeAttacks::Setup(const WarContestStage& war, const std::string& nodeId) {
  std::vector<WarNodeAttack> attacks = ListAttacks(war.Progress(), nodeId);
  // One winner among the attackers is enough.
  const bool isTaken = !war.Progress().GetPlayersWonAtNode(nodeId).empty();
  Object().SetActive(!attacks.empty());
  PopulateUtil::Populate(attacksCounter_, std::ssize(attacks));
  tooltipWonColor_->SetActive(isTaken);
  tooltipLostColor_->SetActive(!isTaken);
  // With 6 attacks, rows of 50 and a padding of 20 the panel is 4 * 50 + 20 = 220 high, while the
  // table still gets all 6.
  const int32_t rowsShown = std::min<int32_t>(attacks.size(), kMostRowsShown);
  replayPanel_->SetHeight(rowsShown * rowHeight_ + panelPadding_);
  table_->Populate(std::move(attacks), [](DefensiveReplayItem& row, const WarNodeAttack& attack) {
    row.Repopulate(attack.player, attack.replay, attack.won);
  });
}

void WarNodeAttacks::OnClick() {
  Service<TouchRouter>().Select(&Object());  // to hear of a touch elsewhere
  SceneObject& panel = replayPanel_->Object();
  panel.SetActive(!panel.IsActive());
}

void WarNodeAttacks::OnSelect(bool selected) {
  SceneObject& panel = replayPanel_->Object();
  // Gaining the selection needs no work, nor does losing it with the panel closed.
  if (selected || !panel.IsActive()) return;
  TouchRouter& router = Service<TouchRouter>();
  // Relies on the router naming the new selection already. A touch on something within the panel,
  // such as a replay button, keeps it open, and the selection is taken back so that the next touch
  // outside is heard too. With nothing selected the panel closes.
  const bool isInside = router.Selected() && router.Selected()->IsWithin(panel);
  isInside ? router.Select(&Object()) : panel.SetActive(false);
}

REGISTER_COMPONENT(WarNodeAttacks);

}  // namespace vorn
