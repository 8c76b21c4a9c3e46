// Where the player opens the crystals that he has stored. What is in one arrives before the gate in
// a show; then a panel tells about it.
//
//   ShowSpaceBridge();  // see crystal_shop.h
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "model/rewards/reward_dialog_collection.h"
#include "net/client/service_command.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class ChestSelector;
class Combiner;
class CombinerMemberFound;
class PowerCoreSpaceBridgeOverlay;
class RoosterSymbol;
class SpaceBridgeDirector;
class SpaceBridgeTroopOverlay;
class Widget;
struct RewardHandler;

class SpaceBridgeDialog : public BaseDialog {
 public:
  static int32_t GetNumChestsToShow();  // that the player has stored

  // A stored one of that kind, as soon as nothing else is on the stage.
  void OpenNext(std::string chestId) { next_ = std::move(chestId); }

  bool IsBlocking() const override { return Object().IsActiveInHierarchy() || !CanOpen(); }
  bool HasBlurredBackground() const override { return false; }
  void Close() override;
  void CloseFromEscKey() override;

  void Declare(Settings& settings) override;

 private:
  enum class Phase {
    kIdle,
    kOpening,             // the server has yet to say what was in the crystal
    kLoading,             // the troop's model
    kShow,                // it arrives
    kAwaitingDuplicates,  // the server has yet to say what comes in its place
    kResult,              // a panel or a dialog tells about it
  };

  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;
  void TransitionDialogIn() override;
  std::string GetTrackingAppFunnelPage() const override { return "canvas_spacebridge"; }

  bool CanOpen() const { return phase_ == Phase::kIdle; }
  void SetPhase(Phase phase);
  bool IsServerSlow() const;
  void SetContent(std::string content);
  void SetUpStage();
  void RefreshCarousel();
  void GetMoreClicked();

  // ---- What the server grants while this dialog is there ----
  void TakeRewards();
  bool HandleReward(const GrantedReward& reward);
  void HandleClaimUnlockResponse(const VornServiceResp& resp);
  void RewardReceived(const config::BaseReward& reward);

  // ---- From a crystal to its result ----
  void ChestConfirmed(const veskel::Box<config::BaseReward>& chest);
  void OpenFirst();
  void OpenStored(std::string_view chestId);
  void StartSequence();
  void SequenceFinished();
  void ShowRewardDialog();
  void ShowDuplicateRewards();
  void OnContinue();
  bool ShowNextCombiner();
  void Rest();

  Handle<ChestSelector> chestSelector_;
  Handle<Widget> row_;  // fades while there is something else to look at
  Handle<SceneObject> hiddenDuringSequence_;
  std::vector<Handle<SceneObject>> visibleWhenSupplyDropAvailable_, visibleWithoutSupplyDrop_;
  Handle<SceneObject> serverIsSlow_;
  Handle<SceneObject> result_;  // holds the three panels
  Handle<SpaceBridgeTroopOverlay> troopUnlockedOverlay_;
  Handle<PowerCoreSpaceBridgeOverlay> powerCoreOverlay_;
  Handle<CombinerMemberFound> combinerMemberFound_;
  Handle<RoosterSymbol> chestRooster_;
  Handle<SpaceBridgeDirector> director_;  // null without a stage

  Phase phase_ = Phase::kIdle;
  double phaseSince_ = 0;  // [s] of real time
  std::optional<VornServiceResult> opening_;
  const config::ClientChestTemplate* crystal_ = nullptr;  // which; null for an unknown one
  RoutineHandle loading_;

  GrantedReward shown_;
  bool isNew_ = false;
  std::vector<const Combiner*> combinersToTell_;  // whom the new troop is a part of

  std::shared_ptr<RewardHandler> rewardHandler_;
  struct Duplicates {
    bool areKnown = false;               // else there won't be a reply
    std::vector<std::string> rewardIds;  // still to be claimed
    std::vector<veskel::Box<config::BaseReward>> rewards;
  };
  std::optional<Duplicates> duplicates_;  // none until the server has told
  bool isClaimingDuplicate_ = false;
  std::string next_;  // the id of a crystal, or empty
};

}  // namespace vorn
