#include "screens/home/player_hud.h"

#include <algorithm>
#include <utility>

#include "config/game_data.h"
#include "config/language/resource_texts.h"
#include "content/loading/resource_loader.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/object_template.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/ui_utils.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "foundation/text/markup.h"
#include "foundation/text/number_text.h"
#include "model/alliance/alliance.h"
#include "model/contests/contest_stage.h"
#include "model/contests/user_contests.h"
#include "model/profile/faction_sounds.h"
#include "model/profile/player_info.h"
#include "records/config/ui.h"
#include "screens/home/canvas_hud.h"
#include "screens/home/xp_earned_overlay.h"
#include "screens/player/avatars/avatar_dialog.h"
#include "screens/player/profile/player_profile_dialog.h"
#include "screens/player/settings/settings_dialog.h"
#include "screens/shared/toasts/toast.h"
#include "screens/shared/toasts/toast_stacker.h"
#include "session/session.h"
#include "sim/home/home_base.h"
#include "ui/bars/bar_symbol.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/resource_amount_symbol.h"
#include "ui/tooltips/tooltip_anchor.h"

namespace vorn {
namespace {

constexpr float kXpFillSeconds = 0.5f;
constexpr float kLevelUpSeconds = 3;

}  // namespace

PlayerHud* PlayerHud::Find() {
  const CanvasHud* hud = CanvasHud::Find();
  return hud ? hud->Object().GetInChildren<PlayerHud>(Inactive::kInclude) : nullptr;
}

void PlayerHud::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("villageName", villageName_);
  settings.Require("whenUnnamed", whenUnnamed_);
  settings.Require("allianceName", allianceName_);
  settings.Require("level", level_);
  settings.Require("xpBar", xpBar_);
  settings.Require("xpTooltip", xpTooltip_);
  settings.Add("levelUpObjects", levelUpObjects_);
  settings.Require("contestDisplayArea", contestDisplayArea_);
  settings.Require("notificationsToaster", notificationsToaster_);
  settings.Require("notificationPrefab", notificationPrefab_);
  settings.Require("xpEarnedPrefab", xpEarnedPrefab_);
  settings.Action("PlayerIconClicked", this, &PlayerHud::PlayerIconClicked);
  settings.Action("PlayerNameClicked", this, &PlayerHud::PlayerNameClicked);
}

void PlayerHud::OnCreated() {
  if (!Session::HasProfile()) return;
  lastLevel_ = User().Info().Level();
  PopulateUtil::Populate(level_, lastLevel_);
  ShowNames();
  ShowContests();
  UpdateTooltip();
  AddDefaultToasts();
  FollowUser();
}

void PlayerHud::FollowUser() {
  UserProfile& user = User();
  Listen(user.nameChanged, [this] { ShowNames(); });
  Listen(user.allianceMembershipChanged, [this] { ShowNames(); });
  Listen(user.Contests().stageChanged, [this](config::ContestType) { ShowContests(); });
  Listen(user.Info().levelChanged, [this] { HandleLevelUpdate(); });
  Listen(user.buildingXpEarned, [this](int32_t xp, int32_t building) { XpEarned(xp, building); });
  Listen(user.resources.changed, [this](config::ResourceType type, int32_t amount, int32_t change) {
    HandleResourceChanged(type, amount, change);
  });
}

void PlayerHud::OnEnabled() {
  SceneObjectUtils::SetAllActive(false, levelUpObjects_);
}

void PlayerHud::OnFrame() {
  if (xpFlights_ > 0 || !Session::HasProfile()) return;
  if (std::exchange(xpOutOfDate_, false)) ShowXp();
  Session::Instance().Queues().PopPlayerXPQueue();
}

// ---- Who he is and what he has ----

void PlayerHud::ShowNames() {
  villageName_->SetText(AsQuoted(User().Name()));
  whenUnnamed_->SetActive(User().Name().empty());
  const Alliance* alliance = User().GetAlliance();
  PopulateUtil::Activate(allianceName_, alliance ? alliance->Name() : std::string());
}

void PlayerHud::PlayerIconClicked() {
  if (Session::HasProfile() && !PlayerProfileDialog::Show(User())) AvatarDialog::Show();
}

void PlayerHud::PlayerNameClicked() {
  if (!Session::HasProfile()) return;
  if (User().profileExtra.nameChangesAvailable > 0) {
    SettingsDialog::Show();
  } else {
    PlayerIconClicked();
  }
}

void PlayerHud::ShowContests() {
  SceneObjectUtils::DestroyChildren(contestDisplayArea_, /*removeFromParent=*/true);
  for (const ContestStageBase* stage : User().Contests().Stages()) {
    if (stage->ShowNotEnrolledDialog()) continue;
    const auto* panel =
        Service<ResourceLoader>().Load<ObjectTemplate>(stage->StageTemplate().canvasHudPanel());
    if (panel) UIUtils::AddChild(*contestDisplayArea_, *panel);
  }
  const auto panels = static_cast<int32_t>(contestDisplayArea_->Children().size());
  contestDisplayArea_->SetActive(panels > 0);
  notificationsToaster_->SetAmountToShow(panels > 1 ? 1 : 2);  // down to the chat's handle
}

ResourceAmountSymbol* PlayerHud::Purse(config::ResourceType type) const {
  const auto purses = Object().GetAllInChildren<ResourceAmountSymbol>();
  const auto found = std::ranges::find(purses, type, &ResourceAmountSymbol::Type);
  return found == purses.end() ? nullptr : *found;
}

void PlayerHud::HandleResourceChanged(config::ResourceType type, int32_t amount, int32_t change) {
  if (type == config::ResourceType::PlayerXp) {
    xpOutOfDate_ = true;
    UpdateTooltip();
  } else if (type == config::ResourceType::Honour) {
    UpdateTooltip();
  } else if (type == config::ResourceType::Stones && change > 0 &&
             amount >= User().resources.GetCap(type, /*hardCap=*/true)) {
    PostSoundEvent(Online().Context(), "fuel_cells", /*voice=*/true);
  }
}

// ---- Experience ----

void PlayerHud::HandleLevelUpdate() {
  xpOutOfDate_ = true;
  UpdateTooltip();
  const int32_t level = User().Info().Level();
  if (std::exchange(lastLevel_, level) != level && Object().IsActiveInHierarchy()) {
    Start(ShowLevelUpObjects());
  }
}

FrameRoutine PlayerHud::ShowLevelUpObjects() {
  SceneObjectUtils::SetAllActive(true, levelUpObjects_);
  co_await Seconds(kLevelUpSeconds);
  SceneObjectUtils::SetAllActive(false, levelUpObjects_);
}

void PlayerHud::XpEarned(int32_t amount, int32_t buildingId) {
  if (amount <= 0) return;
  ++xpFlights_;
  Session::Instance().Queues().QueueCanvas([self = Handle<PlayerHud>(this), amount, buildingId] {
    if (self) self->LaunchXp(amount, buildingId);
  });
}

void PlayerHud::LaunchXp(int32_t amount, int32_t buildingId) {
  const auto arrived = [this] { --xpFlights_; };
  const TileEntity* building = FindHomeBuilding(User(), buildingId);
  if (!building) return arrived();
  UIUtils::AddChild(Object(), *xpEarnedPrefab_)
      .GetOrAdd<XpEarnedOverlay>()
      .Fly(amount, *building, level_->Object(), arrived);
}

void PlayerHud::ShowXp() {
  const PlayerInfo& info = User().Info();
  PopulateUtil::Populate(level_, info.Level());
  xpBar_->AnimateValue(std::min(info.GetXpAsProportionOfNextLevel(), 1.0f), kXpFillSeconds);
}

void PlayerHud::UpdateTooltip() {
  const auto [current, next] = User().Info().GetCurrentAndNextXP(/*cumulative=*/true);
  const std::string goal =
      next < 1 ? Lang::Tran("MaxLevelReached", "Max") : AddCommasToNumber(next);
  const int32_t honour = User().resources.Get(config::ResourceType::Honour);
  xpTooltip_->Set({},
                  Lang::Tran("PlayerXPTooltip",
                             {{"xpLevel", AddCommasToNumber(current)},
                              {"xpNext", goal},
                              {"honour", GetResourceString(config::ResourceType::Honour, honour)}},
                             "PLAYER XP: [xpLevel] / [xpNext]"));
}

// ---- Toasts ----

Toast& PlayerHud::SpawnNotification() {
  return notificationsToaster_->ScheduleToast(*notificationPrefab_, 0);
}

void PlayerHud::AddDefaultToasts() {
  const auto& hudConfig = Data().UIConfig().canvasHudConfig;
  if (!hudConfig) return;
  for (const config::DefaultNotification& notification : hudConfig->notifications) {
    Logger::InfoCh(LogChannels::Resource, "Adding toast", notification.title);
    if (const auto* look = Service<ResourceLoader>().Load<ObjectTemplate>(notification.prefab())) {
      notificationsToaster_->AddToast(*look).SetNotification(notification);
    }
  }
}

REGISTER_COMPONENT(PlayerHud);

}  // namespace vorn
