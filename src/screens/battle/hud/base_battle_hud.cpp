/*
 * Runs the shared part of a battle's HUD from its first frame to the result screen. The first
 * frame fixes the world, subscribes to the director, works out the loot and the stakes, and then
 * handles the stage the battle is already in. After that each frame redraws the resource bars if
 * something was stolen and brings the clock up to date. When the battle finishes, control goes
 * through an optional closing dialogue to the result screen, or stops early if the setup wants no
 * such screen.
 */
#include "screens/battle/hud/base_battle_hud.h"

#include <algorithm>
#include <chrono>
#include <utility>

#include "content/sound/sound.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/math/rounding.h"
#include "foundation/time/time_span_text.h"
#include "model/profile/stored_resources.h"
#include "model/rewards/user_records.h"
#include "records/config/meta.h"
#include "screens/battle/hud/controls/exit_battle_button.h"
#include "session/session.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/battle/setups/world_session.h"
#include "sim/world/tile_world.h"
#include "ui/prompts/prompts_manager.h"
#include "ui/symbols/event_points_symbols.h"
#include "ui/symbols/resource_amount_symbol.h"
#include "ui/visibility/channels.h"
#include "view/cameras/iso_camera.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

using config::ResourceType;
using SceneObjectUtils::SetActiveIfExists;

// Gives the first winning reward that is a currency of this type, or null if there is none. The
// result points into the setup's own rewards, so it must not outlive them.
const config::Resource* FindRaidTokenReward(const WorldSetup& setup) {
  for (const auto& reward : setup.rewards.winningRewards) {
    const auto* currency = dynamic_cast<const config::CurrencyReward*>(reward.get());
    const config::Resource* resource = currency ? currency->resource.get() : nullptr;
    if (resource && resource->type == ResourceType::AllianceRaidToken) return resource;
  }
  return nullptr;
}

}  // namespace

void BaseBattleHud::Declare(Settings& settings) {
  BaseHudUi::Declare(settings);
  settings.Add("exitButton", exitButton_);
  settings.Add("timeRemaining", timeRemaining_);
  settings.Add("timeRemainingPanel", timeRemainingPanel_);
  settings.Add("goldTotalBar", goldTotalBar_);
  settings.Add("alloyTotalBar", alloyTotalBar_);
  settings.Add("allianceRaidTokenBar", allianceRaidTokenBar_);
  settings.Add("goldReceivingBar", goldReceivingBar_);
  settings.Add("alloyReceivingBar", alloyReceivingBar_);
  settings.Add("eventPointsBar", eventPointsBar_);
  settings.Add("timeLimitColorHardLimit", timeLimitColorHardLimit_);
}

// Needs the world that SetUpHud stores, so nothing may call this before the first frame.
BattleDirector& BaseBattleHud::Director() const {
  return *world_->BattleDirector();
}

// The battle may be over by then: a raid's time runs while it is loaded.
void BaseBattleHud::OnFirstFrame() {
  // The listener set up here hears only later changes, so the current stage is passed on by hand.
  // It comes last because a finished battle goes straight on to its ending, which needs the world
  // and whatever an override of SetUpHud prepares.
  SetUpHud();
  HandleBattleStageChanged(Director().Stage());
}

void BaseBattleHud::SetUpHud() {
  // Must come first: Director() and all the steps below read it.
  world_ = PrimaryWorld();
  Listen(Director().stageChanged,
         [this](BattleDirectorStage stage) { HandleBattleStageChanged(stage); });
  // A theft only raises a flag. However many happen between two frames, the bars are redrawn once.
  Listen(Director().StolenResourcesChanged(),
         [this](ResourceType, int32_t, int32_t) { resourceChanged_ = true; });
  // The loot and the stakes come before the bars are filled: UpdateResources reads the totals from
  // the one and the rule for empty bars from the other.
  SetUpLoot();
  SetUpStakes();
  UpdateResources(/*animate=*/false);
  SetUpExitButton();

  // The template's own colour has to be kept before UpdateTime gets a chance to replace it with
  // the colour of the hard limit.
  if (timeRemaining_) timeLimitColorDefault_ = timeRemaining_->GetColor();
  timeAtLastColorChange_ = Director().TimeRemaining();
  UpdateTime();
}

void BaseBattleHud::OnFrame() {
  if (resourceChanged_) UpdateResources(/*animate=*/true);
  UpdateTime();
  if (finishImminent_ != Director().FinishImminent()) {
    // The two values differ here, so flipping ours makes it equal to the director's, and the
    // channel is set only on a change.
    finishImminent_ = !finishImminent_;
    ChannelHider::Set(Object(), "battlefinishimminent", finishImminent_);
  }
}

// ---- What there is to win ----

void BaseBattleHud::SetUpLoot() {
  const WorldSetup& setup = world_->Setup();
  const config::Resource* tokens = FindRaidTokenReward(setup);
  // Without such a reward the map gets no entry for tokens, which UpdateResourceBar checks for;
  // gold and alloy get one even when it is 0.
  if (tokens) totalRaidable_[ResourceType::AllianceRaidToken] = tokens->amount;
  for (const ResourceType type : {ResourceType::Gold, ResourceType::Alloy}) {
    totalRaidable_[type] = setup.FindTotalResourceGivenToRaid(type);
  }
  const auto* attack = dynamic_cast<const PVPWorldSetup*>(&setup);
  // An attack on a contest node shows none of the three loot bars, though their totals are still
  // recorded.
  const bool hasLoot = !attack || attack->contestNodeId.empty();
  SetActiveIfExists(allianceRaidTokenBar_, hasLoot && tokens);
  SetActiveIfExists(goldTotalBar_, hasLoot && totalRaidable_[ResourceType::Gold] > 0);
  SetActiveIfExists(alloyTotalBar_, hasLoot && totalRaidable_[ResourceType::Alloy] > 0);
}

void BaseBattleHud::SetUpStakes() {
  const WorldSetup& setup = world_->Setup();
  const bool isAgainstPlayer = dynamic_cast<const PVPWorldSetup*>(&setup) != nullptr;
  // A fight against a player counts the real points, another raid only those meant for display,
  // and anything else none.
  const int32_t points = isAgainstPlayer  ? setup.GetEventPointsOnWin(*world_)
                         : setup.IsRaid() ? setup.GetDisplayEventPointsOnWin(*world_)
                                          : 0;
  // Wider than the condition for the points bar: a raid that isn't against a player hides its
  // empty resource bars too, while its points bar stays hidden.
  hidesEmptyBars_ = points > 0;
  SetActiveIfExists(eventPointsBar_, points > 0 && isAgainstPlayer);
  if (eventPointsBar_) eventPointsBar_->SetAmount(points);
}

void BaseBattleHud::UpdateResources(bool animate) {
  resourceChanged_ = false;
  UpdateResourceBar(goldTotalBar_, ResourceType::Gold, animate);
  UpdateResourceBar(alloyTotalBar_, ResourceType::Alloy, animate);
  UpdateResourceBar(allianceRaidTokenBar_, ResourceType::AllianceRaidToken, animate);
  UpdatePurse(goldReceivingBar_, ResourceType::Gold, animate);
  UpdatePurse(alloyReceivingBar_, ResourceType::Alloy, animate);
}

void BaseBattleHud::UpdatePurse(ResourceAmountSymbol* purse, ResourceType type, bool animate) {
  if (!purse) return;
  // The cap is set before the amount, here as in UpdateResourceBar.
  purse->SetCap(User().resources.GetCap(type));
  purse->SetAmount(OwnedAfterBattle(type), animate ? Animated::kYes : Animated::kNo);
}

// With what his stores have room for.
int32_t BaseBattleHud::OwnedAfterBattle(ResourceType type) const {
  const int32_t owned = User().resources.Get(type);
  const int32_t cap = User().resources.GetCap(type);
  const int32_t sum = owned + Director().StolenResources().Get(type);
  // Loot fills the stores up to the cap but never lowers what is already above it. With a cap of
  // 1000, owning 900 and stealing 300 gives 1000, while owning 1200 and stealing 300 stays at
  // 1200.
  return cap == StoredResources::kNoCap ? sum : std::min(sum, std::max(owned, cap));
}

// What is left to raid or, if the tunables say so, what the player will own.
void BaseBattleHud::UpdateResourceBar(ResourceAmountSymbol* bar, ResourceType type, bool animate) {
  if (!bar) return;
  int32_t amount = 0, cap = 0;
  // The bar runs down as loot is taken: of 500 raidable with 120 stolen, it shows 380 with a cap
  // of 500. Tokens have no store to fall back on, so without a total both numbers stay 0.
  if (world_->Tunables().Battle_ShowRaidableRemains && totalRaidable_.contains(type)) {
    cap = totalRaidable_[type];
    amount = cap - Director().StolenResources().Get(type);
  } else if (type != ResourceType::AllianceRaidToken) {
    cap = User().resources.GetCap(type);
    amount = OwnedAfterBattle(type);
  }
  if (animate && amount == bar->Amount()) return;  // it would flash for nothing
  bar->SetCap(cap);
  bar->SetAmount(amount, animate ? Animated::kYes : Animated::kNo);
  // Nothing in this class switches the bar on again afterwards.
  if (hidesEmptyBars_ && amount <= 0) bar->Object().SetActive(false);
}

// ---- The clock ----

void BaseBattleHud::UpdateTime() {
  const bool shown = timeRemaining_ && Director().ShouldCareAboutTime();
  SetActiveIfExists(timeRemaining_, shown);
  SetActiveIfExists(timeRemainingPanel_, shown);
  if (!shown) return;
  // Rounded down, so 59.9 seconds left reads as 59. The text is rebuilt only when this whole
  // number changes, not in every frame.
  const int32_t seconds = FloorToInt(Director().TimeRemaining());
  if (std::exchange(secondsShown_, seconds) != seconds) {
    timeRemaining_->SetText(CreateFriendlyTimeSpanString(std::chrono::seconds(seconds)));
  }
  UpdateTimeColor();
}

// At most one change a second, so that it can't flicker while both limits are level.
void BaseBattleHud::UpdateTimeColor() {
  const float remaining = Director().TimeRemaining();
  // With 42.7 seconds left the bound is 43, so a hard limit 42 seconds away counts as engaged and
  // one exactly 43 seconds away doesn't.
  const bool engaged =
      Director().TimeUntilHardLimit() < std::chrono::seconds(TruncateToInt(remaining) + 1);
  const bool changed = std::exchange(isHardLimitEngaged_, engaged) != engaged;
  // The clock runs down, so after a change at 60 seconds the next can come only below 59.
  if (!changed || remaining >= timeAtLastColorChange_ - 1) return;
  timeAtLastColorChange_ = remaining;
  timeRemaining_->SetColor(engaged ? timeLimitColorHardLimit_ : timeLimitColorDefault_);
}

// ---- The end ----

void BaseBattleHud::SetUpExitButton() {
  if (!exitButton_) return;
  // Goes through the virtual method, so a derived HUD can leave in its own way.
  Listen(exitButton_->confirmed, [this] { RetreatBattle(); });
  exitButton_->titleText = GetExitText();
  exitButton_->confirmText = GetExitButtonText();
  if (!canExit) exitButton_->Object().SetActive(false);
}

void BaseBattleHud::RetreatBattle() {
  Director().Retreat();
}

void BaseBattleHud::HandleBattleStageChanged(BattleDirectorStage stage) {
  if (stage != BattleDirectorStage::Finished) return;
  // Done before either ending, so that no special camera is still at work during the dialogue or
  // the result.
  if (const WorldView* view = WorldView::Current(); view && view->camera) {
    view->camera->RemoveSpecialCamerasImmediately();
  }
  if (!world_->Setup().showResultScreen) {
    // A replay must not overwrite the outcome of the player's own last battle, and without a
    // profile there is nowhere to keep it.
    if (Session::HasProfile() && !world_->Setup().IsReplay()) {
      User().Records().lastBattleWonInCurrentSession = Director().UserWon();
    }
    return Logger::InfoCh(LogChannels::TileWorld,
                          "Battle finished but World.Setup.ShowResultScreen is false. Assuming "
                          "trigger system will do the actual ending to go to a different screen.");
  }
  // The result screen comes at once only if no dialogue has started; otherwise the dialogue's
  // callback opens it.
  if (!RunClosingDialogue()) ShowPostBattleScreen();
}

bool BaseBattleHud::RunClosingDialogue() {
  const config::CampaignNode* node = world_->Setup().GetCampaignNode();
  PromptsManager* prompts = PromptsManager::Find();
  if (!node || !prompts) return false;
  const auto& dialogue = Director().UserWon() ? node->endWinDialog : node->endLoseDialog;
  // The dialogue may outlast the HUD. The handle then turns null and the callback does nothing,
  // where a bare pointer would dangle.
  return dialogue && prompts->RunDialogDirect(*dialogue, [hud = Handle<BaseBattleHud>(this)] {
    if (hud) hud->ShowPostBattleScreen();
  });
}

void BaseBattleHud::ShowPostBattleScreen() {
  Service<Sound>().StopMusic();
  world_->WorldSession().ShowPostBattleScreen();
}

}  // namespace vorn
