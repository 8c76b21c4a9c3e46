// What dialogs share that list the members of an alliance by their honour: the list is on its way,
// or can't be had, or is there.
#pragma once

#include "records/forward.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Alliance;
class MemberLeaderboardLoader;

class MemberListDialog : public BaseDialog {
 public:
  void Declare(Settings& settings) override;

 protected:
  void OnCreated() override;
  MemberLeaderboardLoader& Members() const { return *members_; }
  void ShowMembersOf(Alliance& alliance);

 private:
  Handle<MemberLeaderboardLoader> members_;
  Handle<SceneObject> loadingMembersList_, offlineMembersList_;
};

// All members, ui/together/rankings/members.
class AllianceProfileLeaderboardDialog : public MemberListDialog {
 public:
  static AllianceProfileLeaderboardDialog* Show(Alliance& alliance);
};

}  // namespace vorn
