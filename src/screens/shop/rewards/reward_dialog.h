// Shows the rewards of one collection, one after another. Its buttons claim or stash them; closed
// in any other way it leaves them with the server, which tells of them again at the next login.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "model/rewards/reward_dialog_collection.h"
#include "screens/shop/rewards/done_callback.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class ButtonSymbol;
class Label;
class QVUIGrid;
class RewardInfo;

class RewardDialog : public BaseDialog {
 public:
  static void Preload(const RewardDialogCollection& collection);

  // `done` is called once, unless the session ends first: when the dialog is closed or destroyed,
  // or at once if there is none for these rewards. Then the result is null.
  static RewardDialog* Show(std::shared_ptr<RewardDialogCollection> collection,
                            std::function<void()> done = {});

  // The most particular one that has a translation.
  static std::string TitleKey(const RewardDialogCollection::RewardCount& group);

  void Close() override;
  void CloseFromEscKey() override;

  void Declare(Settings& settings) override;

 private:
  void OnDestroyed() override;

  const RewardDialogCollection::RewardCount& First() const { return collection_->Counts().front(); }
  void ShowRewards();
  void ShowButtons();
  void OfferSpaceBridge(const config::ChestReward& chest);
  void OfferQuest(const config::QuestTemplate& quest);
  // A click takes the first group in that way and closes the dialog before `then` runs.
  void SetUpChoice(ButtonSymbol& button, std::string text, RewardClaimMode mode,
                   std::function<void()> then = {});
  void Accept();

  Handle<RewardInfo> singleReward_;
  Handle<QVUIGrid> rewardGrid_;
  Handle<Label> stashNote_;  // tells where they go
  Handle<ButtonSymbol> ctaButton_, leftButton_, rightButton_;
  float secondsBetweenRewards_ = 0.25f;

  std::shared_ptr<RewardDialogCollection> collection_;  // never empty
  DoneCallback done_;
};

}  // namespace vorn
