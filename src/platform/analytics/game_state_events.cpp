/*
 * Gathers the state of the player, the device and the army into parameters and hands them to
 * Analytics as events. StartSession fixes the order: the install time first, then the start of the
 * services, then the reports. Which cores sit on buildings is reported apart from the rest,
 * because the buildings are looked up in a loaded world. Between calls nothing is kept but two
 * preferences, the version and the time of its first session.
 */
#include "platform/analytics/game_state_events.h"

#include <fmt/ranges.h>

#include "engine/drawing/drawing.h"
#include "foundation/logging/logger.h"
#include "model/army/combiners/combiner.h"
#include "model/army/combiners/player_combiners.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/power_cores/power_core_rules.h"
#include "model/profile/player_info.h"
#include "model/profile/user_profile.h"
#include "platform/analytics/analytics.h"
#include "platform/analytics/standard_parameters.h"
#include "session/client.h"
#include "session/session.h"
#include "sim/world/tile_world.h"
#include "sim/world/world_entities.h"
#include "system/memory/system_memory.h"
#include "system/profiling/hardware.h"

namespace vorn::GameStateEvents {
namespace {

using Names = std::vector<std::string>;

// Two names "a" and "b" give "a,b", and an empty list gives an empty text.
std::string Listed(const Names& names) {
  return fmt::to_string(fmt::join(names, ","));
}

// Gets past the comparison once for each change of version: the stored version matches from then
// on, so later sessions leave the time as it is.
void NoteInstallTime() {
  constexpr char kAppVersion[] = "app_version";
  Client& client = Client::Instance();
  Preferences& preferences = client.machine.preferences;
  if (preferences.GetString(kAppVersion, "") == client.app.appVersion) return;
  preferences.SetString(kAppVersion, client.app.appVersion);
  preferences.SetString(kAppInstallTime,
                        std::to_string(DateTimeToUnixMs(Online().Context().Now())));
}

void ReportAppStart() {
  AnalyticsParameters parameters = {
      {"app_version", Client::Instance().app.appVersion},
      {"ig_item", Hardware::kDeviceType},
      {"dvce_system_memory", std::to_string(SystemMemory::TotalMemory())},
      {"player_ab_tutorial", std::to_string(User().Info().TutorialGroup())}};
  AddDeviceParams(parameters);
  // Without a graphics device the event goes out with neither of these two facts.
  if (const Gpu* gpu = Service<Drawing>().Device()) {
    const Gpu::Facts facts = gpu->Describe();
    parameters["dvce_shader_level"] = facts.shaderLanguage;
    if (facts.maxTextureSize > 0)
      parameters["dvce_max_texture"] = std::to_string(facts.maxTextureSize);
  }
  Service<Analytics>().TrackEvent("app.start", parameters);
}

void PowerCoresOnSessionStart() {
  const PlayerPowerCores& cores = User().PowerCores();
  Names all, equipped;
  // Building cores are listed as owned but not as equipped, which PowerCoreBuildingEvents reports.
  for (const auto& core : cores.BuildingCores()) all.push_back(GetAnalyticsString(*core));
  for (const auto& core : cores.TroopCores()) {
    all.push_back(GetAnalyticsString(*core));
    if (core->IsEquippedToTroop())
      equipped.push_back(GetAnalyticsStringWithTroopUpgradePath(*core));
  }
  Analytics& analytics = Service<Analytics>();
  analytics.TrackEvent("powercore.inventory", {{"power_cores_available", Listed(all)}});
  analytics.TrackEvent("powercore.bot_equip", {{"power_cores_consumed", Listed(equipped)}});
}

void CombinersOnSessionStart() {
  Names ids;
  for (const Combiner* combiner : User().Combiners().GetUnlockedCombiners()) {
    // A combiner without a level template has no id to report. The count below is taken from the
    // ids, so it leaves that combiner out too.
    if (combiner->LevelTemplate()) ids.push_back(combiner->LevelTemplate()->id);
  }
  Service<Analytics>().TrackEvent(
      "combiner.available",
      {{"troops", Listed(ids)}, {"troops_available", std::to_string(ids.size())}});
}

}  // namespace

void StartSession() {
  // Comes first because the standard parameters of the events below read the install time from the
  // preferences.
  NoteInstallTime();
  Service<Analytics>().EnsureInit();
  ReportAppStart();
  PowerCoresOnSessionStart();
  CombinersOnSessionStart();
}

void PowerCoreBuildingEvents() {
  TileWorld* world = PrimaryWorld();
  if (!world) return;
  Names equipped;
  for (const auto& core : User().PowerCores().BuildingCores()) {
    if (!core->IsEquippedToBuilding()) continue;
    const TileEntity* entity = world->Entities().GetEntityById(core->AssignedBuildingId());
    // An assigned building that the world doesn't hold ends the report, and no event is sent.
    if (!entity) return;
    if (const config::BuildingTemplate* building = entity->TemplateAsBuilding()) {
      equipped.push_back(building->id + ":" + GetAnalyticsString(*core));
    } else {
      Logger::WarnCh(LogChannels::PowerCores,
                     "PowerCore assigned to building, but TemplateAsBuilding is null. Entity:",
                     core->AssignedBuildingId());
    }
  }
  Service<Analytics>().TrackEvent("powercore.building_equip",
                                  {{"power_cores_consumed", Listed(equipped)}});
}

void ReportTroopsAvailable(std::span<const config::TroopTemplate* const> troops) {
  Names ids;
  for (const config::TroopTemplate* troop : troops) {
    if (troop) ids.push_back(troop->id);
  }
  // Unlike in the other lists, there are brackets and a space: "[a, b]", or "[]" when no troop is
  // left.
  Service<Analytics>().TrackEvent("troops.available",
                                  {{"troops", fmt::format("[{}]", fmt::join(ids, ", "))}});
}

}  // namespace vorn::GameStateEvents
