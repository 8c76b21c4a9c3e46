/*
 * Runs the dialog where the player chooses between a campaign, other players and his alliance's
 * contests, and leads him on to the next dialog. Show loads it, and Setup fills it and keeps where
 * he came from. After a battle, OnFirstFrame uses that to go straight on to the matching choice,
 * and Close uses it to take him home. What the button for fighting other players does is settled
 * during Setup, by ProcessPvpRequirements.
 */
#include "screens/battle/selection/battle_select_dialog.h"

#include <utility>

#include "config/game_data.h"
#include "content/sound/sound.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/army/troops/player_troops.h"
#include "model/contests/kingdom_league_stages.h"
#include "model/contests/user_contests.h"
#include "model/contests/war_stages.h"
#include "model/progress/user_campaign.h"
#include "model/requirements/predicate_cache.h"
#include "model/requirements/requirements.h"
#include "model/shop/shop_config_utils.h"
#include "records/config/requirement.h"
#include "records/config/ui.h"
#include "records/record.h"
#include "screens/battle/selection/battle_choice.h"
#include "screens/battle/selection/battle_zones_dialog.h"
#include "screens/battle/selection/campaign_groups_dialog.h"
#include "screens/battle/setup/battle_shuttle_transition.h"
#include "screens/shared/portraits/load_portrait.h"
#include "screens/shop/shop_category_dialog.h"
#include "screens/shop/shop_dialog.h"
#include "screens/shop/store_direction.h"
#include "screens/together/alliance/alliance_menu.h"
#include "screens/together/contests/contest_dialogs.h"
#include "session/session.h"
#include "sim/home/home_base.h"
#include "ui/buttons/button_symbol.h"
#include "ui/labels/populate_util.h"
#include "view/travel/scene_transitions.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

bool IsAwayFromHome() {
  const WorldView* view = WorldView::Current();
  // Without a profile or a view this says false, so Close doesn't set off for home on a doubtful
  // answer.
  return Session::HasProfile() && view && view->World() != FindHomeTileWorld(User());
}

// By then the player may have gone elsewhere, or be asked something in front of a curtain.
FrameRoutine ShowSelectionLater(float seconds) {
  co_await Seconds(seconds);
  while (Scenes().TravellingOrTransitioning()) co_await NextFrame();
  if (!IsAwayFromHome()) BattleSelectDialog::Show();
}

FrameRoutine ShowSelectionAfterBattle(bool ofCampaign) {
  co_await NextFrame();
  // One flag becomes two, just one of them set: after a campaign the arguments are false and true,
  // after any other battle true and false.
  BattleSelectDialog::Show(!ofCampaign, ofCampaign);
}

// Opens the shop where it sells what is missing, and points at that.
void HighlightBuilding(const config::RequirementTemplate& requirement) {
  const auto* needed = veskel::As<config::BuildingRequirement>(&requirement);
  const auto* line = needed && needed->selector ? needed->selector->upgradePath() : nullptr;
  // A requirement of another kind, or one that names no building line, can't be pointed at, and
  // the click then does nothing.
  if (!line) return;
  for (const auto* category : ShopConfigUtils::GetShopCategories(Online().Context())) {
    for (const config::ShopCategoryItem* item : ShopConfigUtils::GetItems(*category)) {
      const auto* building = ShopConfigUtils::GetBuildingOnSale(*item, Online().Context());
      // Items that sell no building, or one of another line, are passed over. Lines are compared
      // by address, as both pointers are to records of the config.
      if (!building || building->buildingUpgradePath() != line) continue;
      if (ShopDialog::ShowShopCategoryImmediate(*category)) {
        Session::Instance().Get<StoreDirection>()->Run(*building);
      }
      // The first match ends the search even if the shop did not open; then the direction isn't
      // run either.
      return;
    }
  }
}

}  // namespace

// ---- Opening and closing ----

BattleSelectDialog* BattleSelectDialog::Show(bool fromPostBattle, bool fromPostCampaign) {
  auto* dialog = RootUI::LoadShowDialog<BattleSelectDialog>(&config::UIConfig::battleSelectDialog);
  // OnFirstFrame reads the flags that Setup stores, so Setup has to come before the first frame.
  if (dialog) dialog->Setup(fromPostBattle, fromPostCampaign);
  return dialog;
}

void BattleSelectDialog::ShowAfterDelay(float seconds) {
  // No dialog exists yet that could own the wait, so it runs among the session's routines.
  Online().routines.Start(ShowSelectionLater(seconds));
}

void BattleSelectDialog::ShowFromBattle(bool ofCampaign) {
  Scenes().Start(ShowSelectionAfterBattle(ofCampaign));
}

void BattleSelectDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("campaignsPrefab", campaignsPrefab_);
  settings.Require("battleZonesPrefab", battleZonesPrefab_);
  settings.Require("featuredCampaign", featuredCampaign_);
  settings.Require("featuredPicture", featuredPicture_);
  settings.Require("noCampaign", noCampaign_);
  settings.Require("pvpAvailable", pvpAvailable_);
  settings.Require("pvpLocked", pvpLocked_);
  settings.Require("lockedDesc", lockedDesc_);
  settings.Require("pvpButton", pvpButton_);
  settings.Add("maxPowerLabel", maxPowerLabel_);
  settings.Add("maxPower", maxPower_);
  settings.Action("CampaignClicked", this, &BattleSelectDialog::CampaignClicked);
  settings.Action("AllianceWarClicked", this, &BattleSelectDialog::AllianceWarClicked);
}

void BattleSelectDialog::Setup(bool fromPostBattle, bool fromPostCampaign) {
  cameFromPostBattle_ = fromPostBattle;
  cameFromPostCampaign_ = fromPostCampaign;
  ShowFeaturedCampaign();
  // The strongest squad matters here only if the squad is chosen after the zone; otherwise the
  // label stays hidden, although the number is filled in all the same.
  SceneObjectUtils::SetActiveIfExists(maxPowerLabel_, IsSquadChosenLast(User()));
  PopulateUtil::Populate(maxPower_, User().Troops().GetMaxSquadPower());
  ProcessPvpRequirements();
}

void BattleSelectDialog::OnEnabled() {
  Service<Sound>().SwitchMusic(Music::BattleSelect);
  BaseDialog::OnEnabled();
}

void BattleSelectDialog::OnFirstFrame() {
  BaseDialog::OnFirstFrame();
  // If both flags were set, the fight against other players would win.
  if (cameFromPostBattle_) {
    PvpClicked();
  } else if (cameFromPostCampaign_) {
    CampaignClicked();
  }
}

void BattleSelectDialog::OnLateFrame() {
  // This runs on every late frame while the dialog is up, and the session may be gone by then, so
  // it is looked for before it is used.
  if (Session::Find()) Session::Instance().Queues().PopNonBattleQueue();
}

void BattleSelectDialog::Close() {
  // A second call must not start the way home again.
  if (IsClosed()) return;
  BaseDialog::Close();
  // Opened at home, the dialog simply closes. After a battle its field is still behind the dialog,
  // so the player is taken home, unless a journey has begun already: who has just set off for a
  // new fight must not be turned back.
  if ((cameFromPostBattle_ || cameFromPostCampaign_) && IsAwayFromHome() &&
      !Scenes().TravellingOrTransitioning()) {
    Scenes().GoToHomeWorld();
  }
}

// ---- What it offers ----

void BattleSelectDialog::ShowFeaturedCampaign() {
  // Null when each visible campaign is complete or locked; the note then takes the place of the
  // picture.
  const config::CampaignGroup* campaign = ComputeFeaturedCampaign(User());
  noCampaign_->SetActive(!campaign);
  featuredPicture_->Object().SetActive(campaign);
  if (campaign) LoadPortraitInto(featuredPicture_, PortraitOf(campaign));
  PopulateUtil::Activate(
      featuredCampaign_,
      campaign ? Lang::Tran("battle-select-next-campaign", {{"campaign", GetTitle(campaign)}})
               : std::string());
}

void BattleSelectDialog::ProcessPvpRequirements() {
  const config::UIConfig& ui = Data().UIConfig();
  // An interface config without such a requirement has no lock: null is never missing.
  const auto missing = [](const config::RequirementTemplate* requirement) {
    return requirement && !Requirements::Eval(requirement, {User()});
  };
  // Here the requirement is made into a predicate, since its result carries the short text to show
  // and not just the verdict.
  const auto reason = [](const config::RequirementTemplate* requirement) {
    return Requirements::Eval(User().Context().Predicates().Create(requirement), {User()})
        .GetShortMessage();
  };
  // The hard lock is asked first and hides the other: if both are unmet, the player reads only its
  // reason and the button is dead. If just the second is unmet, the button stays alive but leads
  // to the shop, to the building that is wanted. With neither unmet it opens the fight.
  if (const auto* lock = ui.pvpHardLockRequirement(); missing(lock)) {
    LockPvp(reason(lock));
    pvpButton_->Disable();
  } else if (const auto* wanted = ui.pvpCtaRequirement(); missing(wanted)) {
    LockPvp(reason(wanted));
    pvpButton_->ResetOnClick(*this, [wanted] { HighlightBuilding(*wanted); });
  } else {
    pvpButton_->ResetOnClick(*this, [this] { PvpClicked(); });
  }
}

void BattleSelectDialog::LockPvp(std::string reason) {
  // Nothing here turns the two parts back, so a lock stays for as long as this dialog does, even
  // if its reason goes away meanwhile.
  pvpAvailable_->SetActive(false);
  pvpLocked_->SetActive(true);
  lockedDesc_->SetText(std::move(reason));
}

// ---- What the player does ----

// The squad first and then the zone, or the other way round.
void BattleSelectDialog::PvpClicked() {
  if (IsSquadChosenLast(User())) return BattlezoneClicked();
  // The squad's dialog opens the zones only once the squad is confirmed. Its callback holds a copy
  // of the prefab and not this dialog, which may be closed by then.
  BattleShuttleTransition::Show(
      {.isOnLadder = true,
       .onConfirm = [zones = battleZonesPrefab_] { BattleZonesDialog::Show(zones); },
       .leadsToTravel = true});
}

void BattleSelectDialog::BattlezoneClicked() {
  BattleZonesDialog::Show(battleZonesPrefab_);
}

void BattleSelectDialog::CampaignClicked() {
  RootUI::AddDialogPrefab<CampaignGroupsDialog>(campaignsPrefab_);
}

// Who is in no alliance is led to one.
void BattleSelectDialog::AllianceWarClicked() {
  // This comes before the contests are looked at, since they are of use only to a member.
  if (!User().InAlliance()) return GoToAllianceMenu();
  UserContests& contests = User().Contests();
  // Held as the base type so that the choice below has one type for both stages. The league goes
  // first if it has a contest available, otherwise the war is shown.
  ContestStageBase& league = contests.KingdomLeague();
  ShowMainDialog(league.FindAvailableContest() ? league : contests.War());
}

REGISTER_COMPONENT(BattleSelectDialog);

}  // namespace vorn
