/*
 * Fills the row of one raid base and starts what its buttons offer. Name, picture and cost come
 * from the base and its config; damage, points and locks come from the user's event points.
 * Populate keeps copies of the event id and the base, and the taps work from those copies later.
 * Raiding and scouting share way_, so neither starts while the other is still running.
 */
#include "screens/together/raids/raid_battle_zone_item.h"

#include <algorithm>

#include "config/entities/factions.h"
#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/controls/progress_bar.h"
#include "engine/widgets/text/label.h"
#include "foundation/math/rounding.h"
#include "foundation/text/lang.h"
#include "model/events/user_event_points.h"
#include "model/profile/player_name.h"
#include "records/config/meta.h"
#include "screens/battle/selection/battle_choice.h"
#include "screens/shared/portraits/load_portrait.h"
#include "screens/together/raids/alliance_raid_zone_leaderboard.h"
#include "screens/together/raids/start_raid.h"
#include "session/session.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/counters/countdown.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/event_points_symbols.h"

namespace vorn {

int32_t GetShownDestruction(const AllianceRaidBaseStats& stats) {
  const float share = stats.damagePercentage;
  if (share <= 0) return 0;
  // A share of 0.004 rounds to 0 and is raised to 1; 0.997 rounds to 100 and is held at 99. Only
  // the destroyed flag gives the full 100.
  return stats.destroyed ? 100 : std::clamp(RoundToEvenInt(share * 100), 1, 99);
}

void RaidBattleZoneItem::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("nameLabel", nameLabel_);
  settings.Require("percentage", percentage_);
  settings.Require("bannerLabel", bannerLabel_);
  settings.Require("freeAt", freeAt_);
  settings.Require("imageSprite", imageSprite_);
  settings.Require("figures", figures_);
  settings.Require("destructionBar", destructionBar_);
  settings.Require("pointsRemaining", pointsRemaining_);
  settings.Require("button", button_);
  settings.Require("available", available_);
  settings.Require("locked", locked_);
  settings.Require("complete", complete_);
  settings.Action("BattleClicked", this, &RaidBattleZoneItem::BattleClicked);
  settings.Require("infoButton", infoButton_);
  settings.Action("ScoutClicked", this, &RaidBattleZoneItem::ScoutClicked);
  settings.Action("OnInfoButtonClicked", this, &RaidBattleZoneItem::OnInfoButtonClicked);
}

void RaidBattleZoneItem::Populate(const std::string& eventId,
                                  const liveconfig::AllianceRaidBase& base) {
  eventId_ = eventId;
  base_ = base;
  const AllianceRaidBaseStats stats = User().EventPoints().GetAllianceRaidBaseStats(base.id);
  const auto* config = Data().GetAllianceRaidBaseConfigById(base.templateId);
  nameLabel_->SetText(config ? Lang::Tran(config->name) : std::string());
  if (config) {
    LoadPortraitInto(imageSprite_,
                     PortraitOf(Resolve(config->uiImageByFaction, GetSquadFaction(User()))));
  }
  // The figures below are written in either case; while the base's state is unknown they are
  // merely transparent.
  figures_->SetAlpha(User().EventPoints().KnowsRaidBase(base.id) ? 1 : 0);
  const int32_t percent = GetShownDestruction(stats);
  percentage_->SetText(
      Lang::Tran("raid-base-percentage", {{"amount", std::to_string(percent)}}, "[amount]%"));
  // The bar, the label and the info button all use the same rounded percent, so they agree: a
  // share of 0.004 gives 1%, a bar at 0.01 and a visible button.
  destructionBar_->SetValue(static_cast<float>(percent) / 100);
  pointsRemaining_->SetAmount(stats.pointsRemaining);
  infoButton_->SetActive(percent > 0);

  const bool isLocked = User().EventPoints().IsRaidBaseTaken(base.id);
  // Destruction outranks a lock. A base that is destroyed and still taken shows only as complete.
  complete_->SetActive(stats.destroyed);
  locked_->SetActive(isLocked && !stats.destroyed);
  available_->SetActive(!isLocked && !stats.destroyed);
  bannerLabel_->SetText(Lang::Tran("raid-locked-banner", {{"member", ShownName(stats.playerName)}},
                                   "UNDER ATTACK FROM [member]"));
  freeAt_->SetTargetTime(stats.freeAt);
  // The cost comes from the item's own copy, so the pointer doesn't depend on how long the caller
  // keeps its base.
  button_->SetupCost(base_.cost.get());
  button_->SetButtonEnabled(button_->Use(), User().resources.CanAfford(*base_.cost));
}

void RaidBattleZoneItem::BattleClicked() {
  // A second tap while the way is running is dropped, so it can't ask for another lock.
  if (!way_.IsRunning()) way_ = StartRaid(eventId_, base_, this);
}

void RaidBattleZoneItem::ScoutClicked() {
  if (!way_.IsRunning()) way_ = ScoutRaidBase(eventId_, base_.id);
}

void RaidBattleZoneItem::OnInfoButtonClicked() {
  AllianceRaidZoneLeaderboardDialog::Show(nameLabel_->Text(), eventId_, base_.id);
}

REGISTER_COMPONENT(RaidBattleZoneItem);

}  // namespace vorn
