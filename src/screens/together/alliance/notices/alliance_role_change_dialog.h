// Tells the player what he is now in his alliance, or that he is in none:
// ui/together/alliance/notices/notice.
#pragma once

#include <string>
#include <vector>

#include "records/forward.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class EmblemSymbol;
class Label;
class Sprite;

class AllianceRoleChangeDialog : public BaseDialog {
 public:
  // ---- Each gives null without a template ----

  // He is in, as a member or as the founder. It leads on to the screens of his alliance. Null if he
  // has left it since.
  static AllianceRoleChangeDialog* ShowJoined(const model::AllianceMembershipRequestTO& change);
  // Null, too, for a role that the config doesn't have.
  static AllianceRoleChangeDialog* ShowRoleChanged(
      const model::AllianceMembershipRequestTO& change);
  static AllianceRoleChangeDialog* ShowKicked(const std::string& allianceName,
                                              const config::AllianceFlag* flag,
                                              const std::string& comment);
  static AllianceRoleChangeDialog* ShowLeave(const std::string& allianceName,
                                             const config::AllianceFlag* flag);
  // He has applied, and is still to be answered.
  static AllianceRoleChangeDialog* ShowRequest(const std::string& allianceName,
                                               const config::AllianceFlag* flag);

  void Declare(Settings& settings) override;

 private:
  using Objects = std::vector<Handle<SceneObject>>;

  static AllianceRoleChangeDialog* Open();
  void ShowOnly(const Objects& shown);
  void ShowRole(const config::AllianceRole& role);
  void ShowMembership(std::string about, std::string detail, const config::AllianceFlag* flag);

  Objects promoted_, demoted_, kicked_, joined_, requested_;  // one of these is shown
  Handle<Label> joinedTitle_, kickedTitle_;
  Handle<Label> roleName_;  // of a new role; for all else there is `about`
  Handle<Label> about_, roleDesc_;
  Handle<Sprite> roleSprite_;
  Handle<EmblemSymbol> emblemSymbol_;  // in its place where it isn't about a role
  Handle<SceneObject> continueButton_, visitAllianceButton_;
};

}  // namespace vorn
