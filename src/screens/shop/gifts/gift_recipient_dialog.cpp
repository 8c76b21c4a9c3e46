/*
 * Lists the members of an alliance, without the player, and passes the one who is tapped to a
 * callback. Show opens the dialog, gives its loader the two functions that it needs and only then
 * has the members loaded. The loader fills a cell for each member that ShowItem lets through, and
 * the cell's tap leads back through onChosen.
 */
#include "screens/shop/gifts/gift_recipient_dialog.h"

#include <utility>

#include "config/game_data.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "model/alliance/alliance.h"
#include "model/alliance/alliance_member.h"
#include "records/config/ui.h"
#include "screens/together/rankings/member_leaderboard_loader.h"
#include "session/session.h"

namespace vorn {

// All but himself.
class GiftRecipientLoader : public MemberLeaderboardLoader {
 public:
  // Both functions must be set before a cell is filled or tapped, as calling an empty
  // std::function throws.
  std::function<bool(const AllianceMember&)> canAcceptGift;
  OnItemClicked onChosen;

 private:
  // Compares clides, not pointers, to leave out the player himself.
  bool ShowItem(AllianceMember* const& member) const override {
    return member->clide != User().clide;
  }
  void Fill(LeaderboardItem& cell, AllianceMember* const& member, int32_t positionIndex) override {
    cell.PopulateForGifting(*member, positionIndex, canAcceptGift(*member),
                            [this, member] { onChosen(*member); });
  }
};
REGISTER_COMPONENT(GiftRecipientLoader);

AllianceChooseGiftRecipientDialog* AllianceChooseGiftRecipientDialog::Show(
    Alliance& alliance, std::function<bool(const AllianceMember&)> canAcceptGift,
    std::function<void(AllianceMember&)> onChosen) {
  if (dynamic_cast<AllianceChooseGiftRecipientDialog*>(RootUI::Instance().GetCurrentDialog())) {
    return nullptr;
  }
  auto* dialog = RootUI::LoadShowDialog<AllianceChooseGiftRecipientDialog>(
      &config::UIConfig::allianceChooseGiftRecipientDialog);
  if (!dialog) return nullptr;
  // The template must have a GiftRecipientLoader as its list: a cast to a reference throws on any
  // other type.
  auto& members = dynamic_cast<GiftRecipientLoader&>(dialog->Members());
  members.canAcceptGift = std::move(canAcceptGift);
  members.onChosen = [dialog, onChosen = std::move(onChosen)](AllianceMember& member) {
    dialog->Close();
    onChosen(member);
  };
  dialog->ShowMembersOf(alliance);
  return dialog;
}

void AllianceChooseGiftRecipientDialog::Declare(Settings& settings) {
  MemberListDialog::Declare(settings);
  settings.Require("nobody", nobody_);
}

void AllianceChooseGiftRecipientDialog::OnCreated() {
  MemberListDialog::OnCreated();
  Listen(Members().loaded, [this] {
    // The user's alliance is asked for afresh, as he may have left it by now. The count includes
    // himself: with 1 member the note shows, with 2 there is somebody to choose.
    const Alliance* alliance = User().GetAlliance();
    nobody_->SetActive(!alliance || alliance->Members().All().size() < 2);
  });
}

REGISTER_COMPONENT(AllianceChooseGiftRecipientDialog);

}  // namespace vorn
