/*
 * Shows what each contributor has done to one raid base. The dialog opens first with a loading
 * text and then asks the server for the board. When the reply is there, it waits for the
 * alliance's member list if that isn't loaded yet, and only then fills the table. A refusal or
 * failure at either step leaves a status text instead of rows, and a missing alliance closes the
 * dialog.
 */
#include "screens/together/raids/alliance_raid_zone_leaderboard.h"

#include <utility>

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/number_text.h"
#include "model/alliance/alliance.h"
#include "model/alliance/alliance_members.h"
#include "net/client/refusal.h"
#include "net/commands/raids/raid_base_commands.h"
#include "records/config/enums.h"
#include "records/config/ui.h"
#include "screens/together/rankings/leaderboard_item.h"
#include "session/session.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/labels/populate_util.h"
#include "ui/stats/stat_descriptions.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {

// A leaderboard row with two more labels: the share of the damage and the number of attempts. The
// base row is filled first, from the same record.
class AllianceRaidZoneLeaderboardItem : public LeaderboardItem {
 public:
  void Show(const model::PlayerLeaderBoardItemTO& contributor, int32_t positionIndex) {
    constexpr float kScoreOfOnePercent = 100;
    SetLeaderboardType(config::LeaderboardType::PointsEventLeaderboard);
    Populate(contributor, positionIndex, {.ofMembers = true, .countsAttacks = true});
    // The score counts hundredths of a percent: 1234 becomes 12.34, and 50 becomes 0.50.
    const std::string percent =
        FormatFixed(static_cast<float>(contributor.score) / kScoreOfOnePercent, 2);
    percentageLabel_->SetText(TranValue(percent, config::StatUnit::Percent));
    PopulateUtil::Populate(attemptsLabel_, contributor.score2);
  }

  void Declare(Settings& settings) override {
    LeaderboardItem::Declare(settings);
    settings.Require("percentageLabel", percentageLabel_);
    settings.Require("attemptsLabel", attemptsLabel_);
  }

 private:
  Handle<Label> percentageLabel_, attemptsLabel_;
};

REGISTER_COMPONENT(AllianceRaidZoneLeaderboardItem);

// Returns as soon as the request is made, so the table is still to be filled. The title is moved
// into the frame.
AllianceRaidZoneLeaderboardDialog* AllianceRaidZoneLeaderboardDialog::Show(
    std::string title, const std::string& eventId, const std::string& baseId) {
  auto* dialog = RootUI::LoadShowDialog<AllianceRaidZoneLeaderboardDialog>(
      &config::UIConfig::allianceRaidZoneLeaderboardDialog);
  if (!dialog) return nullptr;
  dialog->Frame()->SetTitle(std::move(title));
  dialog->Request(eventId, baseId);
  return dialog;
}

void AllianceRaidZoneLeaderboardDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("table", table_);
  settings.Require("status", status_);
}

void AllianceRaidZoneLeaderboardDialog::Request(const std::string& eventId,
                                                const std::string& baseId) {
  Say("loading");
  const auto asked =
      AllianceRaidBaseContributionLeaderboardCommand::Enqueue(Online(), eventId, baseId);
  // Without a queued command no reply would ever come, and the loading text would stay. Show still
  // returns the dialog in this case.
  if (!asked) return Close();
  // Asks for the queue to be sent soon, since the player is already looking at the loading text.
  Online().FlushASAP();
  const auto read = [this](const VornServiceResp& resp) {
    if (WasRefused(resp)) return Say("offline");
    const auto* reply = resp.raidBaseDamageContributionLeaderboard.get();
    // A reply without a board is treated as an empty board, so it takes the same path as any
    // other.
    ShowWhenMembersAreKnown(reply && reply->leaderboard ? *reply->leaderboard
                                                        : model::LeaderboardDataTO());
  };
  // The callbacks use the dialog directly, so their subscription is kept in a member that goes
  // when the dialog does. The same holds for members_ below.
  reply_ = asked->Then(read, [this] { Say("offline"); });
}

// Who has left the alliance is marked.
void AllianceRaidZoneLeaderboardDialog::ShowWhenMembersAreKnown(model::LeaderboardDataTO board) {
  // Looked up again now, because the player may have left the alliance while the reply was on its
  // way.
  Alliance* alliance = User().GetAlliance();
  if (!alliance) return Close();
  if (alliance->Members().Loaded()) return Populate(board);
  // The board is moved into the callback, as the parameter is gone by the time the members arrive.
  members_ = alliance->Members().Load(
      [this, board = std::move(board)](bool online) { online ? Populate(board) : Say("offline"); });
}

void AllianceRaidZoneLeaderboardDialog::Populate(const model::LeaderboardDataTO& board) {
  Say("ranking-empty");
  table_->Populate(board.items, [](CellSlot& slot, const model::PlayerLeaderBoardItemTO& item) {
    slot.Take<AllianceRaidZoneLeaderboardItem>().Show(item, slot.Index());
  });
}

void AllianceRaidZoneLeaderboardDialog::Say(std::string_view key) {
  PopulateUtil::Tran(status_, key);
}

REGISTER_COMPONENT(AllianceRaidZoneLeaderboardDialog);

}  // namespace vorn
