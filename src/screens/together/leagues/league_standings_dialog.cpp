// How the alliances of a league stand, ui/together/leagues/standings. When it is over, that stays
// until the next one can begin.
#include "engine/templates/settings.h"
#include "model/alliance/alliance_registry.h"
#include "model/contests/kingdom_league_stages.h"
#include "records/config/enums.h"
#include "screens/together/contests/contest_dialogs.h"
#include "screens/together/rankings/leaderboard_item.h"
#include "session/session.h"
#include "ui/counters/countdown.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {
namespace {

// Shows one row for each alliance in the stage's progress list, and fills the table again whenever
// the stage reports a change. It closes itself when the stage is left.
class LeagueStandingsDialog : public ContestStageDialog {
 public:
  void Setup(ContestStageBase& stage) override {
    // The cast is made once, when the lambda is created, and throws std::bad_cast for a stage of
    // another kind. The lambda keeps a reference, so the stage must outlive the listening.
    const auto show = [this, &league = dynamic_cast<const KingdomLeagueStage&>(stage)] {
      table_->Populate(league.Progresses(), &LeagueStandingsDialog::ShowRow);
    };
    show();
    Listen(stage.changed, show);
    // The countdown is hidden while the stage is in progress, and also if it has no expiry.
    countdown_->Object().SetActive(stage.HasExpireTime() && !stage.IsInProgress());
    countdown_->SetTargetTime(stage.ExpireTime());
    Listen(stage.transitionedOut, [this](ContestStageBase&) { Close(); });
  }

  void Declare(Settings& settings) override {
    ContestStageDialog::Declare(settings);
    settings.Require("table", table_);
    settings.Require("countdown", countdown_);
  }

 private:
  static void ShowRow(CellSlot& slot, const model::KLProgressItemTO& entry) {
    // Returns before a row is taken, so such an entry leaves its slot bare, while those after it
    // keep their index.
    if (!entry.alliance) return;
    auto& row = slot.Take<LeaderboardItem>();
    row.SetLeaderboardType(config::LeaderboardType::AllianceWarsWon);
    row.Populate(Online().Context().Alliances().PopulateFromTO(*entry.alliance), slot.Index(),
                 entry.wins);
  }

  Handle<QVPooledUITable> table_;
  Handle<Countdown> countdown_;
};
REGISTER_COMPONENT(LeagueStandingsDialog);

}  // namespace
}  // namespace vorn
