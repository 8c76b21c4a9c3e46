// Who of the alliance has done how much damage to a raid base, ui/together/raids/contributions.
#pragma once

#include "records/net/contest.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Label;
class QVPooledUITable;

class AllianceRaidZoneLeaderboardDialog : public BaseDialog {
 public:
  // Asks the server for it. Null without a template.
  static AllianceRaidZoneLeaderboardDialog* Show(std::string title, const std::string& eventId,
                                                 const std::string& baseId);

  void Declare(Settings& settings) override;

 private:
  void Request(const std::string& eventId, const std::string& baseId);
  void ShowWhenMembersAreKnown(model::LeaderboardDataTO board);
  void Populate(const model::LeaderboardDataTO& board);
  void Say(std::string_view key);

  Handle<QVPooledUITable> table_;
  Handle<Label> status_;

  Subscription reply_, members_;
};

}  // namespace vorn
