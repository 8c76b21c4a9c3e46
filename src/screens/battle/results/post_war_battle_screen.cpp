/*
 * Shows what an attack on a base has brought to a war, and decides whether it was the end of the
 * user's raid. SetUpFor fills in the opponent once, then ShowProgress draws the user's part at
 * once and again whenever the war's progress or his alliance changes. The node id from the
 * battle's setup ties the battle to that progress. The endsRaid setting of a template makes the
 * same class serve as the raid's last dialog, with another way out in GoOn.
 */
#include "screens/battle/results/post_war_battle_screen.h"

#include <algorithm>

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/contests/user_contests.h"
#include "model/contests/war_stages.h"
#include "model/profile/player_name.h"
#include "screens/battle/results/battle_result_info.h"
#include "screens/player/emblems/emblem_symbol.h"
#include "screens/together/wars/raid_strike_component.h"
#include "session/session.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/battle/setups/world_session.h"
#include "sim/world/tile_world.h"
#include "ui/labels/populate_util.h"

namespace vorn {

const std::string& GetWarNode(const BattleDirector& director) {
  // The result is a reference, so the empty id has to live on after the call. Any other id belongs
  // to the battle's setup: copy it if it is to outlast the world.
  static const std::string kNone;
  const auto* battle = dynamic_cast<const PVPWorldSetup*>(&BattleOf(director).World().Setup());
  return battle ? battle->contestNodeId : kNone;
}

// ---- The end of a raid ----

PostBattleScreen* PostWarBattleScreen::ShowEndOfRaid(TileWorld& world) {
  const BattleDirector* director = world.BattleDirector();
  if (!director || GetWarNode(*director).empty() || !Session::HasProfile()) return nullptr;
  const WarContestStage& war = User().Contests().War();
  const WarProgress::Side* own = war.GetProgressOfPlayerAlliance();
  // The test for empty nodes is also what allows back() to be called below.
  if (!own || own->nodes.empty() || !war.FindPlayerProgress()) return nullptr;
  const WarProgress& progress = war.Progress();
  const std::string& node = GetWarNode(*director);
  if (director->UserWon()) {
    // Take a side with the nodes a, b and c. A win at b gives null, for there is more to do, and
    // so does a win at c that has earned 0 points. A win at c with points above 0 shows the
    // completed raid.
    const bool hasLast = own->nodes.back().nodeId == node &&
                         progress.GetPointsPlayerEarnedForNode(User().clide, node) > 0;
    return hasLast ? Show(world, &config::UIConfig::raidCompleteDialog) : nullptr;
  }
  // After a defeat only the strikes count: with 1 left the raid goes on and this gives null, with
  // 0 it has failed.
  const bool isOut = progress.GetNumberOfStrikesRemainingForPlayer(User().clide) <= 0;
  return isOut ? Show(world, &config::UIConfig::raidFailedDialog) : nullptr;
}

// The troops have had their turn before.
void PostWarBattleScreen::GoOn(TileWorld& world) {
  // An ordinary war result goes on like other battles. The raid's last dialog ends the session of
  // the primary world instead, so that the sequence for experience isn't run a second time.
  if (!endsRaid_) return PostBattleScreen::GoOn(world);
  if (TileWorld* primary = PrimaryWorld()) primary->WorldSession().OnEndOfSession();
}

// ---- What it shows ----

void PostWarBattleScreen::Declare(Settings& settings) {
  PostBattleScreen::Declare(settings);
  settings.Require("allianceName", allianceName_);
  settings.Require("opponentName", opponentName_);
  settings.Require("emblem", emblem_);
  settings.Add("victoryVfx", victoryVfx_);
  settings.Add("lostVfx", lostVfx_);
  settings.Require("progress", progress_);
  settings.Require("noPart", noPart_);
  settings.Require("noPartReason", noPartReason_);
  settings.Require("nodePointsEarnedLabel", nodePointsEarnedLabel_);
  settings.Require("nodePointsNote", nodePointsNote_);
  settings.Require("pointsValueText", pointsValueText_);
  settings.Require("strikesText", strikesText_);
  settings.Require("strikeComponent", strikeComponent_);
  settings.Add("victoryColor", victoryColor_);
  settings.Add("endsRaid", endsRaid_);
}

void PostWarBattleScreen::SetUpFor(BattleDirector& director) {
  // The base's SetUpFor is not called, so its reward areas, faction visuals and rating dialog are
  // left out here. The sounds and the record of the last battle are still wanted, and come from
  // this call.
  TellOutcome(director);
  const WorldPlayerInfo& defender = *director.World().Setup().Defender();
  opponentName_->SetText(ShownName(defender.name));
  // An opponent may be in no alliance; then the name is blank and the emblem is hidden rather than
  // set up.
  allianceName_->SetText(defender.alliance ? defender.alliance->Name() : "");
  emblem_->Object().SetActive(defender.alliance);
  if (defender.alliance) emblem_->Setup(*defender.alliance);

  const bool didWin = director.DidUserOrAllyWin();
  for (const auto& object : victoryVfx_) object->SetActive(didWin);
  for (const auto& object : lostVfx_) object->SetActive(!didWin);
  // After a defeat the label keeps the colour that its template gave it.
  if (didWin) nodePointsEarnedLabel_->SetColor(victoryColor_);

  // The war may end, and the user lose his part in it, before or while this is shown.
  progress_->SetActive(false);
  noPart_->SetActive(false);
  // Without a profile there is no war to ask, and both parts stay hidden.
  if (!Session::HasProfile()) return;
  WarContestStage& war = User().Contests().War();
  // The lambda is called long after this method has returned, so it holds its own copy of the node
  // id and the outcome and doesn't touch the director again.
  const auto show = [this, &war, didWin, nodeId = GetWarNode(director)] {
    ShowProgress(war, nodeId, didWin);
  };
  Listen(war.progressUpdated, show);
  Listen(User().allianceMembershipChanged, show);
  // The listeners tell only of changes, so the present state has to be drawn by hand.
  show();
}

void PostWarBattleScreen::ShowProgress(const WarContestStage& war, const std::string& nodeId,
                                       bool didWin) {
  const WarProgress::Player* player = war.FindPlayerProgress();
  progress_->SetActive(player);
  noPart_->SetActive(!player);
  if (!player) {
    // Two losses look alike in the progress, and the alliance tells them apart: who is still in
    // one was too late for the war, who is in none has left. The labels below need a player and
    // are skipped.
    return noPartReason_->SetText(
        User().InAlliance()
            ? Lang::Tran("war-battle-too-late", "The war was already over")
            : Lang::Tran("war-no-alliance", "No points: you are no longer in that alliance"));
  }
  const WarProgress& progress = war.Progress();
  const std::string& clide = User().clide;
  constexpr float kSecondsToCount = 1;
  const int32_t nodePoints = progress.GetPointsPlayerEarnedForNode(clide, nodeId);
  // This runs again on each update, so points that arrive later become a new target for the
  // counter, which draws itself through DrawNodePoints.
  nodePoints_.CountTo(nodePoints, kSecondsToCount);
  // All three must hold. A win that shows 0 points while the war is still fought keeps the usual
  // note, as an update may yet bring them.
  const bool wasTooLate = didWin && nodePoints == 0 && !war.IsFought();
  nodePointsNote_->SetText(wasTooLate
                               ? Lang::Tran("war-battle-too-late", "The war was already over")
                               : Lang::Tran("war-points-for-base", "Points for this base"));
  // The same label has two meanings: after a win the user's points so far, after a defeat those
  // that he can still get.
  PopulateUtil::Populate(pointsValueText_,
                         didWin ? progress.GetNumberOfPointsForPlayer(clide)
                                : progress.GetPossiblePointsRemainingForPlayer(clide));
  // Who has won may be at the next base already, with all his strikes.
  const int32_t strikes = progress.GetStrikesLeftForNode(*player, nodeId, /*isFought=*/!didWin);
  // With 2 strikes left and a cap of 3, the fallback text reads "2/3 Strikes Remain".
  strikesText_->SetText(Lang::Tran(
      "war-strike-remaining",
      {{"now", std::to_string(strikes)}, {"total", std::to_string(progress.GetStrikeCap())}},
      "[now]/[total] Strikes Remain"));
  strikeComponent_->SetStrikes(strikes);
}

void PostWarBattleScreen::DrawNodePoints() {
  // Draws the number that the counter has reached, not the one that it is heading for.
  PopulateUtil::Populate(nodePointsEarnedLabel_, nodePoints_.Shown());
}

REGISTER_COMPONENT(PostWarBattleScreen);

}  // namespace vorn
