/*
 * Fills the card of one account in two steps. Setup wires the button and the sign-in icons at once
 * and asks the server for the player; ShowReply then puts in the name, the castle and the
 * resources. The loading sign goes on before the request and off first thing in ShowReply, so a
 * refusal clears it too.
 */
#include "screens/player/account/profile_conflict_profile.h"

#include <algorithm>

#include "config/entities/buildings.h"
#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "net/client/refusal.h"
#include "net/commands/players/lookup_commands.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/symbols/resource_amount_symbol.h"

namespace vorn {
namespace {

// Takes the first entity that is a building of type Castle, and passes over ids for which the game
// data has no building. It gives null if the player came without a layout or has no castle in it.
const config::BuildingTemplate* FindCastleOf(const model::PlayerTO& player) {
  if (!player.villageLayout) return nullptr;
  for (const auto& entity : player.villageLayout->entities) {
    const config::BuildingTemplate* building = Data().GetBuildingById(entity.entityId);
    if (building && GetBuildingType(*building) == config::BuildingType::Castle) return building;
  }
  return nullptr;
}

}  // namespace

void ProfileConflictProfile::ConflictTypeIcon::Declare(Settings& settings) {
  settings.Require("types", types);
  settings.Require("icon", icon);
}

void ProfileConflictProfile::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("playerName", name_);
  settings.Require("castleLevel", castleLevel_);
  settings.Require("castlePortrait", castlePortrait_);
  settings.Add("resources", resources_);
  settings.Add("icons", icons_);
  settings.Require("loading", loading_);
  settings.Require("button", button_);
}

void ProfileConflictProfile::Setup(const userservice::LoginConflict& conflict,
                                   std::function<void()> chosen) {
  button_->ResetOnClick(*this, std::move(chosen));
  for (const auto& [types, icon] : icons_) {
    // The names in the settings must match Name(conflict.type) exactly. An icon that lists several
    // types shows for any of them.
    icon->SetActive(std::ranges::count(types, Name(conflict.type)) > 0);
  }

  const std::string& clide = conflict.clide;
  // The capture copies the string although clide is a reference, so the message holds even if the
  // conflict is gone by then.
  const auto onOffline = [clide] {
    Logger::ErrorCh(LogChannels::Comms, -1, "Failed to get player", clide + ": OFFLINE");
  };
  loading_->SetActive(true);
  Logger::WarnCh(LogChannels::Comms, "Loading conflicted player", clide);
  // The handler uses this card, so the subscription is a member and goes when the card does.
  reply_ = GetPlayerCommand::Request(Online(), clide)
               .Then([this, clide](const auto& resp) { ShowReply(clide, resp); }, onOffline);
}

void ProfileConflictProfile::ShowReply(const std::string& clide, const VornServiceResp& resp) {
  loading_->SetActive(false);
  const auto* player = resp.visitPlayer ? resp.visitPlayer->player.get() : nullptr;
  // The visit, the player in it and his profile may each be missing. That counts as a failure just
  // like a refusal, and leaves castle and resources as they were.
  if (WasRefused(resp) || !player || !player->profile) {
    Logger::WarnCh(LogChannels::Comms, "Failed to get player", clide + ":", resp.status,
                   resp.errorMessage);
    return name_->SetText(Lang::Tran("failed-to-load-player", "Failed to load player"));
  }
  const std::string& name = player->profile->name;
  Logger::WarnCh(LogChannels::Comms, "Got conflicted player", clide + ":", name);
  name_->SetText(name.empty() ? Lang::Tran("player-nameless") : name);
  ShowCastle(*player);
  ShowResources(*player->profile);
}

void ProfileConflictProfile::ShowCastle(const model::PlayerTO& player) {
  const config::BuildingTemplate* castle = FindCastleOf(player);
  // Without a castle the portrait keeps what it had, and the level reads 0.
  if (castle) castlePortrait_->SetTemplate(*castle);
  castleLevel_->SetText(Lang::Tran("castle-level-n",
                                   {{"CastleLevel", std::to_string(castle ? castle->level : 0)}},
                                   "Castle Level: [CastleLevel]"));
}

void ProfileConflictProfile::ShowResources(const model::ProfileTO& profile) {
  // Goes by the symbols on the card, not by what the player owns: a kind that he has none of shows
  // 0, and one without a symbol is left out.
  for (ResourceAmountSymbol* symbol : resources_) {
    const auto owned =
        std::ranges::find(profile.resources, symbol->Type(), &config::Resource::type);
    symbol->Object().SetActive(true);
    symbol->SetAmount(owned == profile.resources.end() ? 0 : owned->amount);
  }
}

REGISTER_COMPONENT(ProfileConflictProfile);

}  // namespace vorn
