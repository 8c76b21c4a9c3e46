// A gift between friends, ui/shop/gifts/gift: the one that the player has sent, or one for him,
// with its sender's words.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "model/rewards/reward_dialog_collection.h"
#include "screens/shop/rewards/done_callback.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class AllianceMember;
class ButtonSymbol;
class EmblemSymbol;
class Label;
class RewardInfo;

class CrystalGiftDialog : public BaseDialog {
 public:
  // `done` is called once, as that of a RewardDialog. Escape stores the gift too.
  static CrystalGiftDialog* ShowReceived(std::shared_ptr<RewardDialogCollection> gift,
                                         std::function<void()> done);
  static CrystalGiftDialog* ShowSent(const config::ShopChestItem& chest,
                                     const AllianceMember& recipient);

  void Close() override;
  void CloseFromEscKey() override { Accept(); }

  void Declare(Settings& settings) override;

 private:
  static CrystalGiftDialog* Open(bool received);
  void OnDestroyed() override;
  void SetUpReceived();
  void Accept();
  void GoToSpaceBridge();

  std::vector<Handle<SceneObject>> received_, sent_;  // those of one are shown
  Handle<RewardInfo> reward_;
  Handle<EmblemSymbol> sender_, recipient_;
  Handle<Label> senderName_, message_;
  Handle<SceneObject> ok_;
  Handle<ButtonSymbol> spaceBridge_;  // for a crystal, with `later` beside it
  Handle<SceneObject> later_;

  std::shared_ptr<RewardDialogCollection> gift_;  // null for one that was sent
  DoneCallback done_;
};

}  // namespace vorn
