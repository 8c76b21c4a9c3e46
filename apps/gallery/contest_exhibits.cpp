// What the contests' screens are still to be made of.
#include "gallery/gallery.h"
#include "model/alliance/alliance_registry.h"
#include "screens/contests/league_promotion_confirmation.h"
#include "session/session.h"

namespace vorn {
namespace {

const Exhibit kLeague("league", [](Gallery& gallery) {
  Alliance& alliance = Online().Context().Alliances().GetOrCreate("lamps", "The Lamplighters");
  alliance.info.leagueLevel = 1;
  // Find below looks up this same clide, so the member has to be in the list before the user can
  // be given the membership.
  alliance.Members().PopulateFromTO({{.clide = User().clide, .name = "Ada"}});
  User().SetAllianceMembership(alliance.Members().Find(User().clide));
  // Refreshed only now that the alliance and its league level are in place for it to read.
  gallery.Show("samples/contests/promotion")
      .GetInChildren<LeaguePromotionConfirmation>()
      ->Refresh();
  gallery.Shot("promotion");
});

}  // namespace
}  // namespace vorn
