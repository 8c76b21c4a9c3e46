// The choice of a member for a role, ui/together/alliance/member_choice.
#pragma once

#include <functional>
#include <vector>

#include "records/forward.h"
#include "screens/together/alliance/own_alliance_dialog.h"

namespace vorn {

class AllianceMember;
class MemberLeaderboardLoader;
class RoleSummary;

class RoleMemberSelectDialog : public OwnAllianceDialog {
 public:
  // The candidates are members of one alliance, and there is at least one. A tap closes the dialog,
  // and then tells of the choice, or the player that this one has left.
  static RoleMemberSelectDialog* Show(const config::AllianceRole& role,
                                      const std::vector<AllianceMember*>& candidates,
                                      std::function<void(AllianceMember&)> onChosen);

  void Declare(Settings& settings) override;

 private:
  Handle<RoleSummary> summary_;
  Handle<MemberLeaderboardLoader> members_;
};

void ExplainThatMemberLeft(const AllianceMember& member);

}  // namespace vorn
