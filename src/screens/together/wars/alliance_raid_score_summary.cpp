/*
 * Fills the two score panels of a war, either from the running war or from the stored record of a
 * past one. The running war is followed: its pointer is kept, and both of its signals redraw the
 * panels. A past war is drawn once, from a copy of its record, with its result and the league's
 * icon. Both ways end in the summary of a single alliance, which writes name, emblem and points. A
 * tap leads on only for a past war, as Populate alone sets the alliance that the tap checks.
 */
#include "screens/together/wars/alliance_raid_score_summary.h"

#include <charconv>

#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "foundation/collections/lists.h"
#include "model/alliance/alliance.h"
#include "model/contests/leagues.h"
#include "model/contests/war_stages.h"
#include "records/config/meta.h"
#include "screens/player/emblems/emblem_symbol.h"
#include "screens/together/wars/alliance_war_history_dialog.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/faction_specific_component.h"

namespace vorn {
namespace {

// The first number in it; 0 for none.
int32_t ReadLeagueLevel(std::string_view contestTemplateId) {
  // For "league12_b3" the search stops at index 6, and the reading takes 12 and ends at the
  // underscore.
  const size_t start = contestTemplateId.find_first_of("0123456789");
  int32_t level = 0;
  // Without this check substr would throw for an id that has no digits.
  if (start != std::string_view::npos) {
    const std::string_view digits = contestTemplateId.substr(start);
    // A number too large for int32_t leaves the level at 0, because from_chars doesn't write on
    // overflow.
    std::from_chars(digits.data(), digits.data() + digits.size(), level);
  }
  return level;
}

}  // namespace

// ---- One alliance ----

void AllianceScoreSummary::Declare(Settings& settings) {
  // The required parts are used below without a null check; the two optional components are tested
  // before each use.
  Component::Declare(settings);
  settings.Require("name", name_);
  settings.Require("score", score_);
  settings.Add("icon", icon_);
  settings.Add("factionComponent", factionComponent_);
  settings.Add("faction", faction_);
  settings.Add("colorWon", colorWon_);
  settings.Add("colorLost", colorLost_);
}

void AllianceScoreSummary::Setup(const Alliance& alliance, const WarProgress::Side& progress) {
  name_->SetText(alliance.Name());
  if (icon_) icon_->Setup(alliance);
  PopulateUtil::Populate(score_, progress.points);
}

// The side must have its alliance, which is read here unchecked; Populate skips a rival's side
// that has none.
void AllianceScoreSummary::Setup(const WarProgress::Side& progress) {
  name_->SetText(progress.alliance->name);
  if (icon_) icon_->Setup(*progress.alliance);
  PopulateUtil::Populate(score_, progress.points);
}

// Leaves faction_ alone, so Faction() goes on telling whose place this is rather than who stands
// in it.
void AllianceScoreSummary::ShowPastResult(Factions faction, bool hasWon) {
  if (factionComponent_) factionComponent_->SetForFaction(faction);
  score_->SetColor(hasWon ? colorWon_ : colorLost_);
}

REGISTER_COMPONENT(AllianceScoreSummary);

// ---- The war that runs ----

void AllianceRaidScoreSummary::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("myAllianceSummary", myAllianceSummary_);
  settings.Require("rivalAllianceSummary", rivalAllianceSummary_);
  settings.Add("useFaction", useFaction_);
  settings.Add("leagueSprite", leagueSprite_);
  settings.Add("historyMarker", historyMarker_);
  settings.Action("ViewWarHistory", this, &AllianceRaidScoreSummary::ViewWarHistory);
}

void AllianceRaidScoreSummary::Setup(WarContestStage& war) {
  war_ = &war;
  // The old subscriptions go first, so that a second Setup leaves only those of the war now shown.
  onWar_.clear();
  onWar_.push_back(war.changed.Subscribe([this] { Repopulate(); }));
  onWar_.push_back(war.progressUpdated.Subscribe([this] { Repopulate(); }));
  Repopulate();
}

// Needs war_, so it runs from Setup or later. If an alliance or its side can't be found, the
// panels keep what they showed before.
void AllianceRaidScoreSummary::Repopulate() {
  const Alliance* own = User().GetAlliance();
  const Alliance* rival = war_->GetRivalAlliance();
  if (!own || !rival) return;
  const WarProgress::Side* ownSide = war_->Progress().GetProgressOfAlliance(own->Id());
  const WarProgress::Side* rivalSide = war_->Progress().GetProgressOfAlliance(rival->Id());
  if (!ownSide || !rivalSide) return;
  // Of two alliances of one faction the own one stays where it belongs.
  const Factions faction = ResolveFaction(own->info.GetFactionConfig(Data()));
  // Say the own alliance is Lumarch, the first place Vorthane's and the second Lumarch's: then
  // they swap. If the first place is Lumarch's too, or neither is, nothing moves.
  const bool isSwapped = useFaction_ && faction != myAllianceSummary_->Faction() &&
                         faction == rivalAllianceSummary_->Faction();
  (isSwapped ? rivalAllianceSummary_ : myAllianceSummary_)->Setup(*own, *ownSide);
  (isSwapped ? myAllianceSummary_ : rivalAllianceSummary_)->Setup(*rival, *rivalSide);
}

// ---- A past war ----

void AllianceRaidScoreSummary::Populate(Alliance& alliance, const model::ContestTO& pastWar) {
  alliance_ = &alliance;
  // Has to be set before ShowLeagueIcon, which reads it. The record is copied, but the alliance is
  // kept by pointer and must outlive its use in a later tap.
  pastWar_ = pastWar;
  ShowLeagueIcon(alliance);
  SceneObjectUtils::SetActiveIfExists(historyMarker_, &alliance == User().GetAlliance());
  // Must last through the loop, since the winner is found by comparing the address of each side
  // with that of the leader.
  WarProgress war(/*strikeCap=*/0);
  if (pastWar.warProgress) war.SetSides(pastWar.warProgress->warProgressItems);
  for (const WarProgress::Side& side : war.Sides()) {
    const bool isOwn = WarProgress::IsOf(side, alliance);
    if (!isOwn && !side.alliance) continue;
    // The given alliance takes the first panel whatever useFaction_ says. It is drawn from its own
    // record, the rival from what the war has stored of it.
    AllianceScoreSummary& summary = isOwn ? *myAllianceSummary_ : *rivalAllianceSummary_;
    isOwn ? summary.Setup(alliance, side) : summary.Setup(side);
    // A leader without points doesn't count as the winner, so a war that ended 0 to 0 shows both
    // in the colour of the lost.
    summary.ShowPastResult(ResolveFaction(Data().GetFactionConfigById(side.alliance->faction)),
                           side.points > 0 && &side == war.GetLeader());
  }
}

void AllianceRaidScoreSummary::ShowLeagueIcon(const Alliance& alliance) {
  const model::WarProgressTO* war = pastWar_.warProgress.get();
  // The way to the icon goes from the war to the league it belonged to, from that league's
  // template id to a level, and from the level to its record. Where a step finds nothing, the
  // empty id is passed on.
  const auto* league =
      !war ? nullptr : Find(alliance.warHistory.recentLeagues, [war](const auto& each) {
        return each.id == war->associatedContestId;
      });
  const config::LeagueLevelConfig* record =
      league ? FindLeagueLevel(Data(), ReadLeagueLevel(league->contestTemplateId)) : nullptr;
  PopulateUtil::Activate(leagueSprite_, record && record->icon() ? record->icon()->id : "");
}

void AllianceRaidScoreSummary::ViewWarHistory() {
  // Asked anew at the tap, as the user's alliance may have changed since the marker was set.
  if (alliance_ && alliance_ == User().GetAlliance()) {
    AllianceWarHistoryDialog::Show(*alliance_, pastWar_);
  }
}

REGISTER_COMPONENT(AllianceRaidScoreSummary);

}  // namespace vorn
