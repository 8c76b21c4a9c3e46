/*
 * Presents a collection of rewards and takes them in the way that the player chooses. Show stores
 * the collection and the callback, ShowRewards fills one tile or a grid, and ShowButtons adapts
 * the buttons to what was given. Accept takes the whole collection, a choice button only the first
 * group, and both end in Close, which may queue further dialogs and then tells the callback. The
 * first group decides the title, the buttons and where the player is led afterwards, so the code
 * relies on a collection that isn't empty.
 */
#include "screens/shop/rewards/reward_dialog.h"

#include <algorithm>
#include <set>
#include <utility>

#include "config/game_data.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/army/troops/player_troops.h"
#include "model/context/model_context.h"
#include "model/events/points_event_config.h"
#include "model/profile/faction_sounds.h"
#include "model/profile/player_env.h"
#include "model/profile/player_info.h"
#include "records/config/ui.h"
#include "records/record.h"
#include "screens/army/collections/collections_ranks_dialog.h"
#include "screens/army/crystals/crystal_shop.h"
#include "screens/home/quests/dispatch_mission_dialog.h"
#include "screens/player/account/promo_code_entry_dialog.h"
#include "screens/shop/inventory/inventory_dialog.h"
#include "screens/shop/rewards/reward_info.h"
#include "screens/shop/rewards/take_rewards.h"
#include "screens/shop/rewards/too_much.h"
#include "screens/together/events/points_events_dialog.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/labels/populate_util.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {
namespace {

using veskel::As;

// Set while the tutorial leads the player himself to what he was given.
constexpr std::string_view kStayOutOfInventorySwitch = "tutorial-noAutoSpaceBridge";

// Null for a reward that reveals none.
const config::QuestTemplate* FindRevealedQuest(const config::BaseReward* reward) {
  // An empty id is turned away before the search, as it would match a quest whose own switch id is
  // empty.
  const auto* playerSwitch = As<config::SwitchReward>(reward);
  if (!playerSwitch || playerSwitch->playerSwitch_id.empty()) return nullptr;
  for (const auto& quest : Data().quests) {
    if (quest->showSwitch_id == playerSwitch->playerSwitch_id) return quest.get();
  }
  return nullptr;
}

bool IsPremium(const config::BaseReward* reward) {
  const auto* currency = As<config::CurrencyReward>(reward);
  return currency && currency->resource &&
         currency->resource->type == config::ResourceType::Premium;
}

// Chests are stashed too, but the inventory doesn't list them.
bool GoesToInventory(const RewardDialogCollection::RewardCount& group) {
  return group.claimMode == RewardClaimMode::Stash && !As<config::ChestReward>(group.Template());
}

// A troop that he has from before. One that has taken effect by now he may have by this reward.
bool IsDuplicate(const RewardDialogCollection::RewardCount& group) {
  // A group marked Duplicate needs no lookup. For Claim the player's troops are searched, and the
  // remaining modes don't count as duplicates.
  return group.claimMode == RewardClaimMode::Duplicate ||
         (group.claimMode == RewardClaimMode::Claim && group.Template() &&
          User().Troops().FindDuplicate(*group.Template()));
}

// What he has won by a battle is his already, so then the stores are full by now.
bool IsTooMuchForStores(const RewardDialogCollection::RewardCount& group) {
  const auto* currency = As<config::CurrencyReward>(group.Template());
  if (!currency || !currency->resource) return false;
  const bool isTaken = group.claimMode == RewardClaimMode::NoClaim;
  // A reward of 500 that is already taken must not be counted again, so the question becomes
  // whether even 1 more would fit. One still to be taken is asked about with its full amount.
  return IsTooMuch({currency->resource->type, isTaken ? 1 : currency->resource->amount});
}

std::string NoteOnInventory(const RewardDialogCollection& collection) {
  const auto& groups = collection.Counts();
  // The note on the inventory goes before the one on surplus and depends on the first group alone,
  // while a single group of any position is enough for the surplus.
  if (GoesToInventory(groups.front())) return Lang::Tran("reward-stash-note");
  return std::ranges::any_of(groups, IsTooMuchForStores) ? Lang::Tran("reward-surplus-note") : "";
}

// The one that ran when they were earned: a new ally gets what others have earned before he came.
std::string NameEvent(const RewardDialogCollection& collection) {
  // A set holds each event once: ten rewards from the same event still give its own name, and two
  // different events give the general text for several.
  std::set<const liveconfig::PointsEvent*> events;
  for (const RewardDialogCollection::RewardCount& group : collection.Counts()) {
    for (const GrantedReward& reward : group.rewards) {
      events.insert(Online().Context().PointsEvents().GetRunningPointsEventAt(
          UnixMsToDateTime(reward->timestamp)));
    }
  }
  if (events.size() > 1) return Lang::Tran("reward-events");
  const liveconfig::PointsEvent* event = events.empty() ? nullptr : *events.begin();
  return event ? Lang::Tran(event->eventName) : Lang::Tran("reward-event", "Event");
}

}  // namespace

void RewardDialog::Preload(const RewardDialogCollection& collection) {
  if (const auto* dialog = collection.GetDialogAsset(GetQueryEnv(User()))) {
    // Rewards also come with the login, before the bundles do.
    Service<ResourceLoader>().LoadAsync(dialog->id, {});
  }
}

RewardDialog* RewardDialog::Show(std::shared_ptr<RewardDialogCollection> collection,
                                 std::function<void()> done) {
  RewardDialog* dialog = nullptr;
  // Gifts and empty collections get no dialog. They take the same way out as a dialog that can't
  // be loaded: `done` runs at once, so that whoever waits for it goes on.
  if (!collection->Counts().empty() && !collection->IsGift()) {
    dialog = RootUI::LoadShowDialog<RewardDialog>(&config::UIConfig::rewardDialog);
  }
  if (!dialog) {
    if (done) done();
    return nullptr;
  }
  // Has to be stored before ShowRewards and ShowButtons, which read it through First().
  dialog->collection_ = std::move(collection);
  dialog->done_ = DoneCallback(std::move(done));
  dialog->ShowRewards();
  dialog->ShowButtons();
  return dialog;
}

void RewardDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("singleReward", singleReward_);
  settings.Require("rewardGrid", rewardGrid_);
  settings.Require("stashNote", stashNote_);
  settings.Require("ctaButton", ctaButton_);
  settings.Require("leftButton", leftButton_);
  settings.Require("rightButton", rightButton_);
  settings.Add("secondsBetweenRewards", secondsBetweenRewards_);
  settings.Action("Accept", this, &RewardDialog::Accept);
}

// ---- What it shows ----

std::string RewardDialog::TitleKey(const RewardDialogCollection::RewardCount& group) {
  // The key grows from the general to the particular. A stashed chest with a chip reaches
  // "reward-title-stash-chip"; then the source is tried as a further ending, and after it the
  // reward's type. The first that has a translation wins, otherwise the key without such an ending
  // is used.
  std::string key = "reward-title";
  if (group.claimMode == RewardClaimMode::Stash) key += "-stash";
  const config::BaseReward* reward = group.Template();
  if (!reward) return key;
  if (const auto* chest = As<config::ChestReward>(reward)) {
    // A chest reward without a chest id gets the ending for crystals.
    key += chest->chestId() && chest->chestId()->chip ? "-chip" : "-crystals";
  }
  for (const std::string_view variant : {Name(reward->sourceType), reward->Type().name}) {
    const std::string particular = key + "-" + std::string(variant);
    if (Lang::HasTran(particular)) return particular;
    if (IsDuplicate(group)) break;  // it isn't a new troop
  }
  return key;
}

void RewardDialog::ShowRewards() {
  if (DialogSymbol* frame = Frame()) {
    frame->SetTitle(Lang::Tran(TitleKey(First()), {{"event", NameEvent(*collection_)}}));
  }
  PopulateUtil::Activate(stashNote_, NoteOnInventory(*collection_));

  const auto setUp = [](RewardInfo& tile, const RewardDialogCollection::RewardCount& group) {
    tile.Setup(group.Template(), static_cast<int32_t>(group.rewards.size()));
    // Has to follow Setup, which writes the same description and would otherwise replace the
    // explanation.
    if (IsDuplicate(group)) tile.ExplainDuplicate(*group.Template());
  };
  // Counts groups, not rewards: five rewards in one group still use the single tile, which is told
  // the count of 5.
  const bool single = collection_->Counts().size() == 1;
  singleReward_->Object().SetActive(single);
  rewardGrid_->Object().SetActive(!single);
  if (single) {
    setUp(*singleReward_, First());
    if (IsPremium(First().Template())) {
      PostSoundEvent(Online().Context(), "kalvoran_coins", /*voice=*/true);
    }
    return;
  }
  rewardGrid_->Populate(collection_->Counts(), setUp);
  const auto tiles = rewardGrid_->Cells<RewardInfo>();
  // The tiles must be filled first, because the heights of their texts are what is compared.
  RewardInfo::LineUp(tiles);
  float delaySeconds = 0;
  for (RewardInfo* tile : tiles) {
    // The exchange hands over the old delay and stores the next one. With the default of 0.25 the
    // tiles wait an additional 0, 0.25 and 0.5 seconds.
    tile->DelayArrival(std::exchange(delaySeconds, delaySeconds + secondsBetweenRewards_));
  }
}

// ---- Its buttons ----

void RewardDialog::ShowButtons() {
  // The order matters: a chest gets its own buttons whatever its claim mode is, and a revealed
  // quest goes before the choice to save or use. If no case fits, the buttons stay as the template
  // has them.
  if (const auto* chest = As<config::ChestReward>(First().Template())) {
    OfferSpaceBridge(*chest);
  } else if (const config::QuestTemplate* quest = FindRevealedQuest(First().Template())) {
    OfferQuest(*quest);
  } else if (First().claimMode == RewardClaimMode::ClaimOrStash) {
    SetUpChoice(*leftButton_, Lang::Tran("button-reward-save", "Save for later"),
                RewardClaimMode::Stash);
    SetUpChoice(*rightButton_, Lang::Tran("button-reward-use", "Use now!"), RewardClaimMode::Claim);
  }
}

// Whichever he taps, they are stored.
void RewardDialog::OfferSpaceBridge(const config::ChestReward& chest) {
  const bool isChip = chest.chestId() && chest.chestId()->chip;
  ctaButton_->SetText(Lang::Tran(isChip ? "button-chip-spacebridge" : "button-reward-spacebridge",
                                 "Go To Spacebridge"));
  // Accept comes first, so the rewards are taken before the other dialogs are closed and the next
  // screen opens.
  ctaButton_->ResetOnClick(*this, [this] {
    Accept();
    RootUI::Instance().CloseAllDialogs();
    OpenOnSpaceBridge(As<config::ChestReward>(First().Template()));
  });
  leftButton_->Object().SetActive(true);
  leftButton_->SetText(Lang::Tran("button-reward-continue", "Continue"));
  leftButton_->ResetOnClick(*this, [this] { Accept(); });
}

void RewardDialog::OfferQuest(const config::QuestTemplate& quest) {
  // Both choices take the reward in the same mode and differ only in where they lead. The quest is
  // captured by reference and has to stay in the game data until the click.
  SetUpChoice(*leftButton_, Lang::Tran("button-reward-showMe", "Show Me"), First().claimMode,
              [&quest] { ShowQuest(quest); });
  SetUpChoice(*rightButton_, Lang::Tran("button-reward-redeemMore", "Redeem More"),
              First().claimMode, PromoCodeEntryDialog::Show);
}

void RewardDialog::SetUpChoice(ButtonSymbol& button, std::string text, RewardClaimMode mode,
                               std::function<void()> then) {
  // More than looks: CloseFromEscKey takes a hidden ctaButton_ as the sign that the player still
  // has to choose, and then accepts nothing for him.
  ctaButton_->Object().SetActive(false);
  button.Object().SetActive(true);
  button.SetText(std::move(text));
  button.ResetOnClick(*this, [this, mode, then = std::move(then)] {
    TakeRewards(First(), mode);
    Close();
    if (then) then();
  });
}

void RewardDialog::Accept() {
  // A second click on a dialog that is already closed must not take the rewards again.
  if (IsClosed()) return;
  TakeRewards(*collection_);
  Close();
  // The inventory opens only after this dialog has closed, and not a second time if it is queued
  // already.
  if (GoesToInventory(First()) && !User().Info().HasSwitch(kStayOutOfInventorySwitch) &&
      !RootUI::Instance().IsDialogQueued<InventoryDialog>()) {
    InventoryDialog::Show();
  }
}

// ---- Its end ----

void RewardDialog::CloseFromEscKey() {
  if (ctaButton_->Object().IsActive()) Accept();  // a choice isn't made for the player
  // After Accept the dialog is closed already: this call then skips the follow-up dialogs, and
  // done_ has nothing left to tell. For an open choice it is the only close, and the rewards stay
  // untaken.
  Close();
}

// A prize of an event leads back there. A troop may have given the collection a new rank.
void RewardDialog::Close() {
  // The collection is still null if the dialog is closed before Show has stored it, and First()
  // would read through it.
  const config::BaseReward* reward = collection_ ? First().Template() : nullptr;
  // IsClosed has to be asked before BaseDialog::Close, while it still tells the first close from a
  // repeated one. Otherwise the follow-up dialogs would be queued again or not at all.
  if (!IsClosed() && reward && reward->sourceType == config::RewardSourceType::PointsEvent) {
    QueueEventDialog();
  }
  if (!IsClosed() && Session::HasProfile()) CollectionsRankIncreasedDialog::ShowIfRisen();
  BaseDialog::Close();
  // Told last, so that what the callback opens comes after this dialog has closed.
  done_.Tell();
}

void RewardDialog::OnDestroyed() {
  BaseDialog::OnDestroyed();
  // Covers a dialog that is destroyed without having been closed. If Close has told already, the
  // callback was emptied then and isn't run twice.
  done_.Tell();
}

REGISTER_COMPONENT(RewardDialog);

}  // namespace vorn
