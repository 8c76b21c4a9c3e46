// A league for who can't start it, and all ways in which one can end.
#include <string>

#include "gallery/gallery.h"
#include "model/alliance/alliance_registry.h"
#include "model/contests/contest_stage.h"
#include "model/contests/user_contests.h"
#include "screens/together/contests/contest_dialogs.h"
#include "session/session.h"

namespace vorn {
namespace {

using commands::AllianceLeagueChangeTO;

// Puts the user into an alliance with the given league level and progress towards the next. The
// member list is filled before Find looks for the user in it.
void JoinAlliance(int32_t league, int32_t stars) {
  Alliance& alliance = Online().Context().Alliances().GetOrCreate("lamps", "The Lamplighters");
  alliance.info.leagueLevel = league;
  alliance.info.leagueLevelProgress = stars;
  alliance.Members().PopulateFromTO({{.clide = User().clide, .name = "Ada"}});
  User().SetAllianceMembership(alliance.Members().Find(User().clide));
}

const Exhibit kMember("league_member", [](Gallery& gallery) {
  JoinAlliance(1, 0);
  ShowMainDialog(User().Contests().Get(config::ContestType::KingdomLeague));
  gallery.Shot("before");
});

const Exhibit kLeagueResults("league_results", [](Gallery& gallery) {
  JoinAlliance(2, 1);
  // The alliance id is the one that JoinAlliance used, so the result with its 3 wins is that of
  // the user's own alliance. The contest's id, "league", comes back as contestId in each change
  // below, and the state has to be in place before the contest is fetched.
  User().Contests().UpdateState(
      {.id = "league",
       .contestTemplateId = "league-2",
       .contestStage = "result",
       .klProgress =
           model::KLProgressTO{
               .klProgressItems = {{.alliance = model::AllianceTO{.id = "lamps"}, .wins = 3}}}},
      ContestStateUpdatePeriod::Load);
  ContestStageBase& league = User().Contests().Get(config::ContestType::KingdomLeague);
  // Takes two pictures of each ending: the dialog as it waits for the change, then 2 seconds after
  // the change has come in. Clear closes it, so the next ending starts with a fresh dialog.
  const auto show = [&](const std::string& name, const AllianceLeagueChangeTO& change) {
    ShowContestDialog(league.StageTemplate().notificationDialog(), league);
    gallery.Shot(name + "_awaited");
    User().Contests().ProcessLeagueChangeNotification(change);
    gallery.Shot(name, 2);
    gallery.Clear();
  };
  // What differs is the step between the leagues: 2 to 3 here, and 2 to 1 for the fall.
  show("risen",
       {.newLeague = 3, .previousLeague = 2, .previousLeagueProgress = 2, .contestId = "league"});
  show("fallen", {.newLeague = 1, .previousLeague = 2, .contestId = "league"});
  // The league is 2 before and after, and only the progress moves, from 1 to 2.
  show("stayed", {.newLeague = 2,
                  .previousLeague = 2,
                  .newLeagueProgress = 2,
                  .previousLeagueProgress = 1,
                  .contestId = "league"});
  // The league is still 2, but the progress goes from 2 to 3 and the promotion is marked as
  // earned, which sets this apart from merely staying.
  show("may_rise", {.newLeague = 2,
                    .previousLeague = 2,
                    .newLeagueProgress = 3,
                    .previousLeagueProgress = 2,
                    .contestId = "league",
                    .newLeaguePromotionEarned = true});
});

}  // namespace
}  // namespace vorn
