/*
 * Runs the bridge, where stored crystals are opened one after the other, as a machine of phases.
 * ChestConfirmed sends the command and enters kOpening, RewardReceived picks up what was granted
 * and enters kLoading, and OnFrame starts the director's sequence once the model is there.
 * Something new then goes straight to kResult, a troop he already had first waits in
 * kAwaitingDuplicates for the server's answer, and Rest leads back to kIdle. shown_, isNew_ and
 * duplicates_ carry one crystal's outcome through these steps. What has come out is also kept on
 * the device until it is shown.
 */
#include "screens/army/crystals/space_bridge_dialog.h"

#include <utility>

#include "config/entities/assets.h"
#include "config/entities/chests.h"
#include "config/entities/levels.h"
#include "config/game_data.h"
#include "config/operations/rewards.h"
#include "content/bundles/bundle_loader.h"
#include "content/sound/sound.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/tweens/tween.h"
#include "engine/widgets/widget.h"
#include "foundation/collections/lists.h"
#include "foundation/text/lang.h"
#include "model/army/troops/player_troops.h"
#include "model/notifications/notifications_manager.h"
#include "model/notifications/reward_notification.h"
#include "model/profile/player_env.h"
#include "model/profile/player_faction.h"
#include "model/requirements/progress_predicates.h"
#include "model/rewards/reward_details.h"
#include "model/rewards/user_inventory.h"
#include "model/rewards/user_records.h"
#include "model/shop/shop_badges.h"
#include "net/client/refusal.h"
#include "net/commands/rewards/reward_commands.h"
#include "net/commands/shop/chest_commands.h"
#include "records/config/entity.h"
#include "records/config/game.h"
#include "records/config/meta.h"
#include "records/config/ui.h"
#include "screens/army/collections/collections_ranks_dialog.h"
#include "screens/army/combiners/combiner_member_found.h"
#include "screens/army/crystals/chest_selector.h"
#include "screens/army/crystals/crystal_shop.h"
#include "screens/army/crystals/missed_prizes.h"
#include "screens/army/crystals/space_bridge_director.h"
#include "screens/army/crystals/space_bridge_duplicate_rewards_overlay.h"
#include "screens/army/crystals/space_bridge_results.h"
#include "screens/shared/showcase/space_bridge_view.h"
#include "screens/shared/toasts/alert_toast.h"
#include "screens/shop/rewards/reward_dialog.h"
#include "screens/shop/rewards/reward_panel_symbol.h"
#include "session/session.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/symbols/rooster_symbol.h"

namespace vorn {
namespace {

using veskel::As;

// Null for whatever isn't the unlocking of a troop; otherwise the line that the reward means for
// the player's faction.
const config::TroopUpgradePath* LineOf(const config::BaseReward& reward) {
  const auto* unlock = As<config::TroopUnlockReward>(&reward);
  return unlock ? GetTroopUpgradePath(*unlock, User().Faction().Faction()) : nullptr;
}

// Only a troop can be a duplicate: without a line the reward counts as new. ShowDuplicateRewards
// relies on this when it takes the reward for a troop.
bool IsNewTo(const UserProfile& user, const config::BaseReward& reward) {
  const config::TroopUpgradePath* line = LineOf(reward);
  return !line || user.Troops().HasJustUnlockedTroop(line->id);
}

// Null for one that the server hasn't granted as such.
GrantedReward FindGranted(const config::BaseReward& reward) {
  const GrantedReward* granted = Find(User().Records().recentRewards, [&](const auto& each) {
    // Compares addresses, not contents, so two equal rewards aren't mixed up. It finds only the
    // very object that the grant holds.
    return each->rewardTemplate.get() == &reward;
  });
  return granted ? *granted : nullptr;
}

// Whoever buys one from here is in the shop, and sees nothing of the row.
void TellOfStashed(const config::BaseReward& crystal) {
  constexpr float kToastSeconds = 4;
  const auto details = RewardDetailsFactory::Create(User(), &crystal);
  const auto* chest = As<config::ChestReward>(&crystal);
  if (!details || !chest || !chest->chestId()) return;
  const model::InventoryItemTO* stack = User().Inventory().FindOwnedChest(*chest->chestId());
  // The stack may not be found; then this one crystal is counted. An empty text for the quantity
  // leaves just the name.
  const std::string quantity = QuantityText(stack ? stack->count : 1);
  AlertToast::AddToRootUI(
      Lang::Tran("spacebridge-stashed",
                 {{"crystal", quantity.empty() ? details->name : details->name + " " + quantity}},
                 "On the bridge: [crystal]"),
      kToastSeconds);
}

// Why nothing has come out of it: it wasn't opened, or he has won since all that was in it.
void TellOfNothing(const config::ClientChestTemplate& crystal, const VornServiceResp& resp) {
  const auto& opened = resp.consumeInventoryChest;
  const bool isRefused = WasRefused(resp);
  // Silent unless the server refused or plainly reported an empty crystal. An answer without
  // consumeInventoryChest that isn't a refusal says nothing either way.
  if (!isRefused && !(opened && opened->generatedRewardNotifications.empty())) return;
  const QueryEnv env = GetQueryEnv(User());
  const std::string name = GetChestTexts(env, GetChestDetails(env, crystal)).name;
  BasicDialog::Show({.body = isRefused ? Lang::Tran("buychest-unopened",
                                                    "It couldn't be opened. You still have it.")
                                       : ExplainEmptyChest(crystal, name),
                     .title = name,
                     .headline = Lang::Tran("buychest-noreward-headline", "Sorry!"),
                     .type = BasicDialog::DialogType::OneButton});
}

RoutineHandle LoadModelOf(const config::BaseReward& reward) {
  const config::TroopTemplate* troop = GetTroopLevel(Data(), LineOf(reward), 1);
  const config::MavelAsset* model = GetUiPrefabAsset(GetQueryEnv(User()), troop, false);
  const std::string bundle =
      model ? Service<BundleLoader>().GetBestMatchAssetBundleName(model->id) : "";
  // The empty handle stands for nothing to load. OnFrame only asks whether the handle is still
  // running, so the sequence can start without a model's bundle.
  return bundle.empty() ? RoutineHandle() : Service<ResourceLoader>().LoadBundlesAsync({bundle});
}

}  // namespace

int32_t SpaceBridgeDialog::GetNumChestsToShow() {
  int32_t count = 0;
  if (!Session::HasProfile()) return count;
  // Counts crystals, not stacks: stacks of 2 and 3 make 5.
  for (const auto* stack : User().Inventory().GetSupplyDrops()) count += stack->count;
  return count;
}

// ---- Its life ----

void SpaceBridgeDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("chestSelector", chestSelector_);
  settings.Require("row", row_);
  settings.Require("hiddenDuringSequence", hiddenDuringSequence_);
  settings.Require("serverIsSlow", serverIsSlow_);
  settings.Require("result", result_);
  settings.Require("troopUnlockedOverlay", troopUnlockedOverlay_);
  settings.Require("powerCoreOverlay", powerCoreOverlay_);
  settings.Require("combinerMemberFound", combinerMemberFound_);
  settings.Add("visibleWhenSupplyDropAvailable", visibleWhenSupplyDropAvailable_);
  settings.Add("visibleWithoutSupplyDrop", visibleWithoutSupplyDrop_);
  settings.Add("chestRooster", chestRooster_);
  settings.Action("GetMoreClicked", this, &SpaceBridgeDialog::GetMoreClicked);
  settings.Action("OpenFirst", this, &SpaceBridgeDialog::OpenFirst);
  settings.Action("OnContinue", this, &SpaceBridgeDialog::OnContinue);
}

void SpaceBridgeDialog::OnCreated() {
  // The cells of the row copy this callback when they are filled, so it has to be set before the
  // first RefreshCarousel. During kResult the choice is only noted by its id, and OnFrame opens it
  // as soon as that is possible.
  chestSelector_->onConfirmed = [this](const veskel::Box<config::BaseReward>& chest) {
    const auto* record = As<config::ChestReward>(chest.get());
    // What tells of the last one may still be fading.
    const bool isNext = record && phase_ == Phase::kResult;
    isNext ? OpenNext(record->chestId_id) : ChestConfirmed(chest);
  };
  result_->SetActive(false);
  if (chestRooster_) {
    chestRooster_->SetRoosterFormula([] {
      return Session::HasProfile() ? ShopConfigUtils::GetRoosterCountForChestShopCategory(User())
                                   : 0;
    });
  }
  TakeRewards();
}

void SpaceBridgeDialog::OnEnabled() {
  BaseDialog::OnEnabled();
  Service<Sound>().SwitchMusic(Music::Spaceship);
  if (chestRooster_) chestRooster_->Refresh();
}

// Comes again whenever the dialog is uncovered.
void SpaceBridgeDialog::TransitionDialogIn() {
  BaseDialog::TransitionDialogIn();
  // The base may have closed the dialog just now; then neither stage nor row is needed.
  if (IsClosed()) return;
  // The stage goes first, because RefreshCarousel switches the hologram on it.
  SetUpStage();
  RefreshCarousel();
}

void SpaceBridgeDialog::SetUpStage() {
  SpaceBridgeView::Ensure(&config::UIConfig::spaceBridgeBackground, this);
  SpaceBridgeView* stage = SpaceBridgeView::Instance();
  // This runs again at each uncovering. The check keeps it to one director and one listener; a
  // second would have SequenceFinished run twice for one sequence. Without a stage director_ stays
  // null, and RewardReceived then takes nothing.
  if (!stage || director_) return;
  director_ = &stage->Object().Add<SpaceBridgeDirector>();
  Listen(director_->sequenceFinished, [this] { SequenceFinished(); });
}

void SpaceBridgeDialog::RefreshCarousel() {
  std::vector<model::InventoryItemTO> stacks;
  for (const auto* stack : User().Inventory().GetSupplyDrops()) stacks.push_back(*stack);
  SceneObjectUtils::SetAllActive(!stacks.empty(), visibleWhenSupplyDropAvailable_);
  SceneObjectUtils::SetAllActive(stacks.empty(), visibleWithoutSupplyDrop_);
  if (SpaceBridgeView* stage = SpaceBridgeView::Instance()) {
    // The hologram shows only if there is a crystal and it may be opened now, so Rest has to set
    // the phase before it refreshes.
    stage->ShowHologram(CanOpen() && !stacks.empty());
  }
  chestSelector_->Setup(std::move(stacks));
  SetContent("carousel");
}

// Scripts may only hear of it while nothing covers the dialog.
void SpaceBridgeDialog::SetContent(std::string content) {
  // Stored in any case, even if it isn't applied now. When the dialog is uncovered,
  // RefreshCarousel sets the content anew.
  DialogContext().content = std::move(content);
  if (Object().IsActiveInHierarchy() && !IsClosed()) ApplyContext();
}

// The one place where phase_ changes, so that the clock, the row and the prizes kept on the device
// stay in step with it.
void SpaceBridgeDialog::SetPhase(Phase phase) {
  constexpr float kFadeSeconds = 0.2f, kFaded = 0.33f;
  phase_ = phase;
  // With kResult the prize is being shown, and with kIdle there is none left to show. Whoever
  // keeps a prize must therefore do so before the phase that leads to its result, never after.
  if (phase == Phase::kResult || phase == Phase::kIdle) ForgetPrizes();
  phaseSince_ = SceneClock().UnscaledTime();
  hiddenDuringSequence_->SetActive(CanOpen());
  TweenTo(*row_, &Widget::Alpha, &Widget::SetAlpha, CanOpen() ? 1 : kFaded, kFadeSeconds);
}

// Only the two phases that wait for the server count; loading and the show may take longer. With
// kOpening entered at second 10, it is slow after second 14. Unscaled time goes on even if the
// scene's time is slowed.
bool SpaceBridgeDialog::IsServerSlow() const {
  constexpr double kPatienceSeconds = 4;
  return (phase_ == Phase::kOpening || phase_ == Phase::kAwaitingDuplicates) &&
         SceneClock().UnscaledTime() - phaseSince_ > kPatienceSeconds;
}

// What has arrived may have given the collection a new rank.
void SpaceBridgeDialog::Close() {
  // Asked before the base closes the dialog, while IsClosed still tells a first call from a
  // repeated one.
  if (!IsClosed() && Session::HasProfile()) CollectionsRankIncreasedDialog::ShowIfRisen();
  BaseDialog::Close();
}

// Until the server has told what was in a crystal, nobody else may take it.
void SpaceBridgeDialog::CloseFromEscKey() {
  if (CanOpen()) return Close();
  if (phase_ == Phase::kResult) OnContinue();
}

void SpaceBridgeDialog::GetMoreClicked() {
  if (CanOpen()) GoToCrystalShop();
}

// ---- What the server grants ----

void SpaceBridgeDialog::TakeRewards() {
  rewardHandler_ = std::make_shared<RewardHandler>();
  rewardHandler_->handle = [this](const GrantedReward& reward) { return HandleReward(reward); };
  rewardHandler_->onTroopUnlocked = [this](const GrantedReward& troop, const auto& resp) {
    // The answer to an earlier crystal's may be late.
    if (shown_ && shown_->id == troop->id) HandleClaimUnlockResponse(resp);
  };
  Online().Context().Notifications().rewardHandler = rewardHandler_;

  const auto show = [this](const config::BaseReward& reward) { RewardReceived(reward); };
  // The same reward may be heard on both signals. The first takes the phase out of kOpening or
  // kIdle, so RewardReceived ignores the second.
  Listen(User().Records().rewardApplied, show);
  if (Online().Context().IsFeatureEnabled(ClientFeatureType::CanStashSupplyDrop)) {
    Listen(User().Inventory().rewardAdded, show);
  }
  Listen(User().Inventory().inventoryChanged, [this] {
    // While covered nothing is refreshed here; TransitionDialogIn does it on the way back.
    if (Object().IsActiveInHierarchy()) RefreshCarousel();
  });
}

// True means that the reward has been dealt with here, false leaves it to others. The order
// matters: gifts are let through first, then come the duplicates' rewards, which may be crystals
// too, and only then are other crystals stashed.
bool SpaceBridgeDialog::HandleReward(const GrantedReward& reward) {
  const config::BaseReward* record = reward->rewardTemplate.get();
  if (IsGift(record)) return false;  // the player is to see who sent it
  // RemoveFirst takes the id off the list, so the same reward isn't claimed twice by this path.
  if (duplicates_ && RemoveFirst(duplicates_->rewardIds, reward->id)) {
    const config::TroopUpgradePath* duplicate = shown_ ? LineOf(*shown_->rewardTemplate) : nullptr;
    // The reward may be announced while the command is being enqueued. The flag keeps
    // RewardReceived from taking it for the content of another crystal.
    isClaimingDuplicate_ = true;
    ClaimRewardCommand::CreateAndEnqueue(Online(), *reward, duplicate ? duplicate->id : "");
    isClaimingDuplicate_ = false;
    return true;
  }
  if (!As<config::ChestReward>(record)) return false;
  StashRewardCommand::CreateAndEnqueue(Online(), *reward);  // it joins the others in the row
  if (!Object().IsActiveInHierarchy()) TellOfStashed(*record);
  return true;
}

void SpaceBridgeDialog::HandleClaimUnlockResponse(const VornServiceResp& resp) {
  // Set even if the reply holds no claim: OnFrame waits for duplicates_ to have a value, and
  // areKnown then tells ShowDuplicateRewards that there is nothing to show.
  duplicates_ = Duplicates();
  duplicates_->areKnown = resp.claimReward.get() != nullptr;
  if (!duplicates_->areKnown) return;
  for (const auto& notification : resp.claimReward->duplicateRewardNotifications) {
    if (!notification.reward) continue;
    // The ids are for HandleReward, which claims them as they come in; the rewards are for the
    // overlay.
    duplicates_->rewardIds.push_back(notification.reward->id);
    duplicates_->rewards.push_back(notification.reward->rewardTemplate);
  }
  // For something new the device already keeps the reward itself, and this call would replace it.
  if (!isNew_) KeepPrizesInMind(resp.claimReward->duplicateRewardNotifications);
}

void SpaceBridgeDialog::RewardReceived(const config::BaseReward& reward) {
  // What he has opened waits until he is back from what covers the bridge.
  const bool isFree =
      phase_ == Phase::kOpening || (phase_ == Phase::kIdle && Object().IsActiveInHierarchy());
  if (!isFree || isClaimingDuplicate_ || !director_) return;
  if (!IsFromSupplyDrop(Data(), reward)) return;
  shown_ = FindGranted(reward);
  // Without a grant there is no id to match the server's answer with, so the phase stays as it is.
  if (!shown_) return;
  isNew_ = IsNewTo(User(), reward);
  // Kept before the model is loaded and the show begins. If the game ends during either, the prize
  // can still be told the next time.
  if (isNew_) KeepPrizesInMind({{.reward = *shown_}});
  // Has to be set before the phase, since OnFrame looks at loading_ as soon as it finds kLoading.
  loading_ = LoadModelOf(reward);
  SetPhase(Phase::kLoading);
}

// ---- From a crystal to its result ----

void SpaceBridgeDialog::ChestConfirmed(const veskel::Box<config::BaseReward>& chest) {
  const auto* record = As<config::ChestReward>(chest.get());
  if (!CanOpen() || IsClosed() || !record) return;
  crystal_ = record->chestId();
  // Both belong to the crystal before. An old shown_ would let a late answer through, and old
  // duplicates would end kAwaitingDuplicates at once.
  shown_ = nullptr;
  duplicates_.reset();
  // Comes before the command, so that a reward which arrives while that runs already finds
  // kOpening.
  SetPhase(Phase::kOpening);
  opening_ = ConsumeChestCommand::CreateAndExecute(Online(), chest, /*withTransition=*/false);
  // The wait for the server is used to prepare the sequence; Rest stops this again if nothing
  // comes of it.
  if (director_) director_->WarmupSequence();
}

// The large crystal before the gate stands for the row.
void SpaceBridgeDialog::OpenFirst() {
  const auto stacks = User().Inventory().GetSupplyDrops();
  if (stacks.empty()) return;
  const veskel::Box<config::BaseReward> crystal = stacks.front()->reward;
  ChestConfirmed(crystal);
}

void SpaceBridgeDialog::OpenStored(std::string_view chestId) {
  for (const model::InventoryItemTO* stack : User().Inventory().GetSupplyDrops()) {
    const veskel::Box<config::BaseReward> crystal = stack->reward;  // the stack may end with it
    const auto* chest = As<config::ChestReward>(crystal.get());
    // Leaves the loop at once, because opening may change the stacks that the list points to. If
    // no stack has this id, nothing happens.
    if (chest && chest->chestId_id == chestId) return ChestConfirmed(crystal);
  }
}

// Whatever has to be waited for is looked at here, for routines would end when a message covers the
// dialog.
void SpaceBridgeDialog::OnFrame() {
  BaseDialog::OnFrame();
  serverIsSlow_->SetActive(IsServerSlow());
  // A reward would have moved the phase on to kLoading. If the command is done and it is still
  // kOpening, nothing has come out.
  if (phase_ == Phase::kOpening && opening_->Finished()) {
    // Rest goes before the message, which covers the dialog: the row is refreshed only while the
    // dialog is active.
    Rest();
    if (crystal_ && opening_->Response()) TellOfNothing(*crystal_, *opening_->Response());
    return;
  }
  if (phase_ == Phase::kLoading && !loading_.IsRunning()) return StartSequence();
  // May take many frames: the sequence can end before the answer is in, and
  // HandleClaimUnlockResponse fills duplicates_.
  if (phase_ == Phase::kAwaitingDuplicates && duplicates_) ShowDuplicateRewards();
  // exchange empties next_ before the crystal is opened, so a choice is tried once, even if its
  // stack is gone by now.
  if (CanOpen() && !next_.empty()) OpenStored(std::exchange(next_, {}));
}

void SpaceBridgeDialog::StartSequence() {
  // Takes back the shift that SequenceFinished gave the view for an earlier result.
  SpaceBridgeView::Instance()->offset = {};
  SetContent("sequence");
  const int32_t stars = crystal_ ? crystal_->displayStarsForSpaceBridge : 0;
  // If the director can't play it, there will be no sequenceFinished to wait for, so the bridge
  // goes back to rest here.
  if (!director_->StartSequence(*shown_->rewardTemplate, isNew_, stars)) return Rest();
  SetPhase(Phase::kShow);
}

void SpaceBridgeDialog::SequenceFinished() {
  const config::BaseReward* reward = shown_->rewardTemplate.get();
  // What a duplicate gives instead is in the server's answer, so its result waits for that.
  if (!isNew_) return SetPhase(Phase::kAwaitingDuplicates);

  const auto* troop = As<config::TroopUnlockReward>(reward);
  const auto* core = As<config::PowerCoreReward>(reward);
  // Whatever is neither troop nor core has no overlay of its own and goes to the general reward
  // dialog.
  if (!troop && !core) return ShowRewardDialog();
  SetPhase(Phase::kResult);
  result_->SetActive(true);
  troopUnlockedOverlay_->Object().SetActive(troop != nullptr);
  powerCoreOverlay_->Object().SetActive(core != nullptr);
  combinerMemberFound_->Object().SetActive(false);
  // Only collected here. OnContinue then shows them one by one, after the overlay of the troop.
  combinersToTell_ = CombinerMemberFound::FindCombiners(LineOf(*reward));
  if (troop) troopUnlockedOverlay_->SetUp(*troop);
  if (core) powerCoreOverlay_->SetUp(*core);
  SpaceBridgeView::Instance()->offset.x = Data().spaceBridge->cameraOffsetX;
}

void SpaceBridgeDialog::ShowRewardDialog() {
  Service<Sound>().PostEvent("duplicate_item");
  director_->RemoveReward(/*withVfx=*/false);
  SetPhase(Phase::kResult);
  // What isn't stashed has taken effect already.
  const bool canStash = Online().Context().IsFeatureEnabled(ClientFeatureType::CanStashSupplyDrop);
  // Without stashing there is nothing left to claim. Otherwise the reward's own claim mode
  // applies.
  const auto mode = canStash ? GetRewardClaimMode(Online().Context(), shown_->rewardTemplate.get())
                             : RewardClaimMode::NoClaim;
  const auto collection = std::make_shared<RewardDialogCollection>();
  collection->AddReward(shown_, mode);
  // The bridge may be gone when the reward dialog closes, hence the handle. Until then the phase
  // stays kResult.
  RewardDialog::Show(collection, [self = Handle(this)] {
    if (self) self->Rest();
  });
}

void SpaceBridgeDialog::ShowDuplicateRewards() {
  director_->RemoveReward(/*withVfx=*/false);
  SetPhase(Phase::kResult);
  // The cast can't fail: only a reward with a troop's line gets isNew_ false, and LineOf gives one
  // to a TroopUnlockReward alone.
  const auto& troop = *As<config::TroopUnlockReward>(shown_->rewardTemplate.get());
  const auto rest = [self = Handle(this)] {
    if (self) self->Rest();
  };
  // Without a reply there is nothing to tell: what he gets comes with the next news.
  if (!duplicates_->areKnown ||
      !SpaceBridgeDuplicateRewardsOverlay::Show(troop, duplicates_->rewards, rest)) {
    Rest();
  }
}

void SpaceBridgeDialog::OnContinue() {
  // The phase isn't enough: the reward dialog and the duplicates' overlay use kResult too, but
  // leave result_ hidden. Each call shows one more combiner: with 2 of them the first two calls
  // show these and the third closes the result.
  if (phase_ != Phase::kResult || !result_->IsActive() || ShowNextCombiner()) return;
  result_->SetActive(false);
  director_->RemoveReward(/*withVfx=*/true);
  Rest();
  // Has to follow Rest, whose RefreshCarousel sets the content to "carousel".
  SetContent("finished");
}

bool SpaceBridgeDialog::ShowNextCombiner() {
  if (combinersToTell_.empty()) return false;
  troopUnlockedOverlay_->Object().SetActive(false);
  combinerMemberFound_->Object().SetActive(true);
  combinerMemberFound_->Setup(*combinersToTell_.front(), *LineOf(*shown_->rewardTemplate));
  // Removed only after Setup has used it; the next call finds the following one in front.
  combinersToTell_.erase(combinersToTell_.begin());
  return true;
}

// The common end of a crystal, with or without a result. It may be called while the dialog is
// covered; the row is then filled by TransitionDialogIn.
void SpaceBridgeDialog::Rest() {
  if (director_) {
    director_->StopWarmup();
    director_->ResetCamera();
  }
  // Before the refresh, because the hologram depends on whether a crystal can be opened again.
  SetPhase(Phase::kIdle);
  if (Object().IsActiveInHierarchy()) RefreshCarousel();
}

REGISTER_COMPONENT(SpaceBridgeDialog);

}  // namespace vorn
