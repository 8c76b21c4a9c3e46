/*
 * Draws the user's collection: rank and places, a card for each troop group, and six blocks of
 * figures. OnCreated fills all three parts from the model at hand and then queues a command to the
 * server. After that only the rank part is drawn again, each time the collection reports an
 * update; cards and figures stay as they were at opening. The cards are drawn from CollectionTeam
 * objects that the dialog keeps in shownTeams_, because a click on a card comes back to them
 * later.
 */
#include "screens/army/collections/collections_overview_dialog.h"

#include <algorithm>
#include <tuple>

#include "config/entities/troops.h"
#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/collections/collection_rules.h"
#include "model/collections/player_collections.h"
#include "model/profile/player_faction.h"
#include "net/commands/players/lookup_commands.h"
#include "records/config/meta.h"
#include "records/config/ui.h"
#include "screens/army/collections/collections_ranks_dialog.h"
#include "screens/army/collections/collections_team_dialog.h"
#include "screens/shared/portraits/load_portrait.h"
#include "screens/shared/portraits/troop_star_component.h"
#include "screens/together/rankings/single_leaderboard_dialog.h"
#include "session/session.h"
#include "ui/bars/bar_symbol.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/content_filler.h"
#include "ui/symbols/label_symbol.h"
#include "ui/tables/generic_selector_grid.h"

namespace vorn {

using SceneObjectUtils::SetActiveIfExists;

// ---- CollectionsDetailsGroup ----

void CollectionsDetailsGroup::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("heading", heading_);
  settings.Require("rowTemplate", rowTemplate_);
}

void CollectionsDetailsGroup::SetDetails(std::string title,
                                         const std::vector<CollectionStat>& stats) {
  heading_->SetText(std::move(title));
  ContentFiller::ContentFill(Object(), *rowTemplate_, rows_, stats,
                             [](LabelSymbol& row, const CollectionStat& stat) {
                               // The star component is optional in the row template, so it may be
                               // null. SetStars also runs for 0 stars, so that a row doesn't go on
                               // showing those of an earlier figure.
                               auto* drawn = row.Object().GetInChildren<TroopStarComponent>();
                               if (drawn) drawn->SetStars(stat.stars);
                               // A figure about a star level shows its stars in place of a name,
                               // and label 0 is blanked. Where there are no stars, or the row
                               // can't draw them, label 0 gets the translated key. Label 1 holds
                               // the numbers in both cases.
                               const bool isDrawn = drawn && stat.stars > 0;
                               row.SetText(isDrawn ? "" : Lang::Tran(stat.key, stat.key), 0);
                               row.SetText(stat.FormattedString(), 1);
                             });
}

// ---- CollectionsTeamGridItem ----

void CollectionsTeamGridItem::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("troops", troops_);
  settings.Require("nameLabel", nameLabel_);
  settings.Require("collectionCount", collectionCount_);
  settings.Require("collectionBar", collectionBar_);
}

// The owned ones first, whatever their stars.
void CollectionsTeamGridItem::Populate(const CollectionTeam& team) {
  nameLabel_->SetText(team.TranslatedName());
  collectionCount_->SetText(team.Stat().FormattedString());
  // The maximum is held at 1 or more so that the bar has no empty range: a team with 0 of 0 is
  // drawn as 0 of 1, an empty bar.
  collectionBar_->SetValue(static_cast<float>(team.Stat().current),
                           static_cast<float>(std::max(team.Stat().max, 1)));
  TroopList troops;
  for (const auto& [stars, shuttle] : team.Shuttles()) {
    for (const config::TroopTemplate* troop : shuttle.TroopTemplates()) {
      // The same troop can turn up under several shuttles and as different templates, so templates
      // are compared by identity and not by pointer. The first one met stands for the troop and
      // supplies its portrait.
      const bool isKnown = std::ranges::any_of(troops, [troop](const config::TroopTemplate* other) {
        return GetTroopIdentity(other) == GetTroopIdentity(troop);
      });
      if (!isKnown) troops.push_back(troop);
    }
  }
  // Being stable, it keeps the order in which the troops were gathered within both halves. If A
  // and C are lacking and B and D owned, A B C D becomes B D A C, and three sprites show B, D and
  // a grey A.
  std::stable_partition(troops.begin(), troops.end(), [&](const config::TroopTemplate* troop) {
    return !team.IsTroopUnavailable(troop);
  });
  ContentFiller::ContentActivate(troops_, troops,
                                 [&](UIScalingSprite& sprite, const config::TroopTemplate* troop) {
                                   LoadPortraitInto(&sprite, PortraitOf(troop));
                                   sprite.SetGrey(team.IsTroopUnavailable(troop));
                                 });
}

// ---- CollectionsOverviewDialog ----

CollectionsOverviewDialog* CollectionsOverviewDialog::Show() {
  return RootUI::LoadShowDialog<CollectionsOverviewDialog>(&config::UIConfig::collectionsDialog);
}

// Widgets under Require are used directly through their handles. Those under Add are only handed
// to helpers such as SetActiveIfExists and PopulateUtil. Keep to this when adding one: a widget
// that is called with -> belongs under Require.
void CollectionsOverviewDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Add("rankImage", rankImage_);
  settings.Add("rank", rank_);
  settings.Add("points", points_);
  settings.Require("rankProgress", rankProgress_);
  settings.Add("worldRank", worldRank_);
  settings.Add("allianceRank", allianceRank_);
  settings.Add("globalRankParent", globalRankParent_);
  settings.Add("allianceRankParent", allianceRankParent_);
  settings.Add("nextRankParent", nextRankParent_);
  settings.Add("topRank", topRank_);
  settings.Add("nextRankImage", nextRankImage_);
  settings.Add("nextRank", nextRank_);
  settings.Add("remainingPts", remainingPts_);
  settings.Require("teamGrid", teamGrid_);
  settings.Require("totals", totals_);
  settings.Require("combiners", combiners_);
  settings.Require("stars", stars_);
  settings.Require("teams", teams_);
  settings.Require("altTeams", altTeams_);
  settings.Require("powerCores", powerCores_);
  settings.Action("OpenRanksDialog", this, &CollectionsOverviewDialog::OpenRanksDialog);
  settings.Action("OpenLeaderboard", this, &CollectionsOverviewDialog::OpenLeaderboard);
}

void CollectionsOverviewDialog::OnCreated() {
  BaseDialog::OnCreated();
  // Set up before the command below is queued, so that an update which follows from it finds the
  // listener in place. ShowTeams isn't called again here: it would add a further set of teams to
  // shownTeams_ each time.
  Listen(User().Collections().updated, [this] { ShowRank(); });
  ShowRank();
  ShowTeams();
  ShowDetails();
  CollectionsOverviewCommand::Enqueue(Online());
}

// At the top rank the bar is full, and nothing comes next. A place is hidden until the server has
// told it, and where nobody would want to know.
void CollectionsOverviewDialog::ShowRank() {
  const PlayerCollections& collection = User().Collections();
  const config::CollectionRank* rank = collection.GetCurrentRank();
  // Without a rank nothing is touched, so the places further down aren't refreshed either.
  if (!rank) return;
  const config::CollectionRank& next = collection.GetNextRank(*rank);
  const int64_t points = collection.Points();
  // GetNextRank returns a reference, so there is no null to tell the top by. A next rank that
  // needs no more points than the present one means there is none above.
  const bool isTop = next.minPoints <= rank->minPoints;
  LoadPortraitInto(rankImage_, PortraitOf(rank->icon()));
  PopulateUtil::Tran(rank_, rank->name);
  PopulateUtil::Populate(points_,
                         Lang::Tran("collections-points", {{"points", AddCommasToNumber(points)}}));
  // The bar covers only the stretch between the two ranks. With ranks at 100 and 250 and 160
  // points it stands at 60 of 150, and 90 points remain. At the top that stretch would be 0 or
  // less, so the bar gets 1 of 1 instead.
  const auto cap = static_cast<float>(isTop ? 1 : next.minPoints - rank->minPoints);
  rankProgress_->SetValue(isTop ? cap : static_cast<float>(points - rank->minPoints), cap);

  SetActiveIfExists(nextRankParent_, !isTop);
  SetActiveIfExists(topRank_, isTop);
  LoadPortraitInto(nextRankImage_, PortraitOf(next.icon()));
  PopulateUtil::Tran(nextRank_, next.name);
  // Held at 0 or more, since the points can already exceed the next threshold while the rank is
  // still the old one: 260 points against 250 would otherwise read -10.
  PopulateUtil::Populate(
      remainingPts_,
      Lang::Tran("collections-points-to",
                 {{"points", AddCommasToNumber(std::max<int64_t>(next.minPoints - points, 0))}}));

  // A place of 0 counts as not told yet, and a lowest of 0 as no limit. With a lowest of 100,
  // place 40 is shown, while 101 and 0 are hidden. The label is filled in any case; only its
  // parent decides whether it is seen.
  const auto showPlace = [](SceneObject* parent, Label* label, int64_t place, int32_t lowest) {
    SetActiveIfExists(parent, place > 0 && (lowest == 0 || place <= lowest));
    PopulateUtil::Populate(label, place);
  };
  const config::CollectionsTemplate& rules = CollectionRules(User()).Template();
  showPlace(globalRankParent_, worldRank_, collection.WorldRank(),
            rules.minimumRankToDisplayPlayer);
  showPlace(allianceRankParent_, allianceRank_, collection.AllianceRank(),
            rules.minimumRankToDisplayAlliance);
}

void CollectionsOverviewDialog::ShowTeams() {
  std::vector<const CollectionTeam*> teams;
  for (const config::CollectionsTroopGroup& row : CollectionRules(User()).Template().troopGroup) {
    // The pointers stay good because a deque doesn't move its elements when it grows at the end; a
    // vector would. The grid's click handler uses them long after this method has returned, so the
    // teams must live as long as the dialog.
    teams.push_back(&shownTeams_.emplace_back(User(), row));
  }
  // False sorts before true, so the user's own faction leads: (false, 5) comes before (true, 1).
  // Within a faction sortOrder decides, with 0 for a team without a group, and ties keep the order
  // of the config.
  std::ranges::stable_sort(teams, {}, [](const CollectionTeam* team) {
    return std::tuple(!team->IsMyFaction(), team->Group() ? team->Group()->sortOrder : 0);
  });
  teamGrid_->Populate(
      teams,
      [](CollectionsTeamGridItem& cell, const CollectionTeam* team) { cell.Populate(*team); },
      [](CollectionsTeamGridItem&, const CollectionTeam* team) {
        // A card without a group has nothing to open, so a click on it does nothing.
        if (team->Group()) CollectionsTeamDialog::Show(*team->Group());
      });
}

void CollectionsOverviewDialog::ShowDetails() {
  const CollectionPoints& figures = User().Collections().Figures();
  // Fills the faction's name into a heading, or an empty text when there is no faction. This lets
  // the same key serve as heading for the user's teams and for the opposite ones.
  const auto tran = [](const char* key, const config::FactionConfig* faction) {
    return Lang::Tran(key, {{"ForcedFaction", faction ? Lang::Tran(faction->name) : ""}});
  };
  const config::FactionConfig* own = User().Faction().Faction();
  const config::FactionConfig* other = GetOppositeFaction(Online().Context());
  // The order of this list is the order of the rows: all bots first, then count and points of the
  // user's faction, then those of the other.
  totals_->SetDetails(Lang::Tran("collections-robots"),
                      {figures.AllBotsStat(), figures.FactionBotsStat(), figures.FactionPoints(),
                       figures.AltFactionBotsStat(), figures.AltFactionPoints()});
  // The sum over all combiners goes into the heading, next to its name, and the rows below it hold
  // the single figures.
  const CollectionStat giants = figures.CombinerStarsTotal();
  combiners_->SetDetails(Lang::Tran(giants.key) + "  " + giants.FormattedString(),
                         figures.CombinerStars());
  stars_->SetDetails(tran("collections-stars", own), figures.TroopStars());
  teams_->SetDetails(tran("collections-teams", own), figures.TroopGroups().GetStats(own));
  altTeams_->SetDetails(tran("collections-teams", other), figures.TroopGroups().GetStats(other));
  powerCores_->SetDetails(Lang::Tran("collections-cores"), figures.PowerCoreCategories());
}

void CollectionsOverviewDialog::OpenRanksDialog() {
  CollectionsRanksDialog::Show();
}

void CollectionsOverviewDialog::OpenLeaderboard() {
  using enum config::LeaderboardType;
  // One dialog gets both boards, the one for players first and then the one for alliances.
  SingleLeaderboardDialog::Show({CollectionPointsLeaderboard, CollectionPointsAllianceLeaderboard});
}

REGISTER_COMPONENT(CollectionsDetailsGroup);
REGISTER_COMPONENT(CollectionsTeamGridItem);
REGISTER_COMPONENT(CollectionsOverviewDialog);

}  // namespace vorn
