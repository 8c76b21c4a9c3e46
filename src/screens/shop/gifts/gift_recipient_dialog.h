// The player chooses the member of his alliance who is to get a gift, ui/shop/gifts/recipients.
#pragma once

#include <functional>

#include "screens/together/rankings/member_list_dialog.h"

namespace vorn {

class AllianceMember;

class AllianceChooseGiftRecipientDialog : public MemberListDialog {
 public:
  // A tap on a member closes the dialog, and then tells of him. Null if one is open already.
  static AllianceChooseGiftRecipientDialog* Show(
      Alliance& alliance, std::function<bool(const AllianceMember&)> canAcceptGift,
      std::function<void(AllianceMember&)> onChosen);

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;

  Handle<SceneObject> nobody_;  // told only once the list has come
};

}  // namespace vorn
