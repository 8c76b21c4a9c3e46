/*
 * Collects what is known of the player and the device into a parameter map. The standard part uses
 * insertions that leave an existing key alone, so an event's own value wins; the device's part
 * assigns and so replaces. The player's details are added after AddStandardParams has found a
 * profile with a world. AnalyticsInteger stands apart and turns text into a number.
 */
#include "platform/analytics/standard_parameters.h"

#include <fmt/format.h>

#include <charconv>
#include <ctime>

#include "config/game_data.h"
#include "config/language/locale_key_map.h"
#include "content/device/vorn_device.h"
#include "foundation/time/device_clock.h"
#include "model/alliance/alliance.h"
#include "model/alliance/alliance_member.h"
#include "model/army/troops/player_troops.h"
#include "model/context/home_world.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_info.h"
#include "model/profile/user_profile.h"
#include "platform/attribution/attribution.h"
#include "session/client.h"
#include "session/session.h"
#include "system/device/device_info.h"

namespace vorn {
namespace {

struct ResourceKeys {
  config::ResourceType type;
  const char* balance;
  // Null for a resource whose limit isn't sent.
  const char* cap = nullptr;
};

// The names are what the services receive and need not match the enumerators: Gold goes out as
// ig_ostrium_balance. A resource without a row here isn't reported.
constexpr ResourceKeys kResourceKeys[] = {
    {config::ResourceType::Honour, "player_honor"},
    {config::ResourceType::Gold, "ig_ostrium_balance", "ig_ostrium_cap"},
    {config::ResourceType::Premium, "ig_zuver_coin_balance"},
    {config::ResourceType::Stones, "ig_fuel_cell_balance"},
    {config::ResourceType::AllianceRaidToken, "ig_alliance_raid_token_balance"},
    {config::ResourceType::Platinum, "ig_kel_mite_balance"},
    {config::ResourceType::Onyx, "ig_loyalty_balance"},
    {config::ResourceType::Alloy, "ig_alloy_balance", "ig_alloy_cap"},
    {config::ResourceType::Spark, "ig_spark_balance", "ig_spark_cap"},
    {config::ResourceType::Kelmite, "ig_kelmite_balance", "ig_kelmite_cap"},
    {config::ResourceType::CombinerSpark1, "ig_combiner_spark_1_balance",
     "ig_combiner_spark_1_cap"},
    {config::ResourceType::CombinerSpark2, "ig_combiner_spark_2_balance",
     "ig_combiner_spark_2_cap"},
    {config::ResourceType::CombinerSpark3, "ig_combiner_spark_3_balance",
     "ig_combiner_spark_3_cap"},
};

void AddTestGroups(AnalyticsParameters& parameters, const UserProfile& user) {
  const config::Globals& globals = Data().Globals();
  // When app.start has set player_ab_tutorial already, insert keeps that value.
  parameters.insert({{"player_ab_tutorial", std::to_string(user.Info().TutorialGroup())},
                     {"player_ab_group1", globals.abTestTrackerGroup1},
                     {"player_ab_group2", globals.abTestTrackerGroup2},
                     {"player_ab_group3", globals.abTestTrackerGroup3},
                     {"player_ab_group4", globals.abTestTrackerGroup4},
                     {"player_ab_name1", globals.abTestTrackerName1},
                     {"player_ab_name2", globals.abTestTrackerName2},
                     {"player_ab_name3", globals.abTestTrackerName3},
                     {"player_ab_name4", globals.abTestTrackerName4}});
}

void AddResources(AnalyticsParameters& parameters, const StoredResources& resources) {
  for (const auto& [type, balance, cap] : kResourceKeys) {
    parameters.emplace(balance, std::to_string(resources.Get(type)));
    if (cap) parameters.emplace(cap, std::to_string(resources.GetCap(type)));
  }
}

void AddProgress(AnalyticsParameters& parameters, const UserProfile& user) {
  // Needs a world: AddStandardParams calls this after its check.
  const HomeWorld& home = *user.World();
  // With 5 builders of whom 2 are busy, the parameter reads "3/5", free ones first.
  const int32_t builders = home.NumBuilders();
  const config::FactionConfig* faction = user.Faction().Faction();
  // The key is sent even for a player without a faction, with an empty value.
  parameters.insert({{"hq_level", std::to_string(home.CastleLevel())},
                     {"player_level", std::to_string(user.Info().Level())},
                     {"ig_builders_available",
                      fmt::format("{}/{}", builders - home.NumBuildersInUse(), builders)},
                     {"offensive_score", AnalyticsFloat(user.Troops().OffensivePower())},
                     {"defensive_score", AnalyticsFloat(user.Troops().DefensivePower())},
                     {"player_faction", faction ? faction->id : ""}});
}

void AddAlliance(AnalyticsParameters& parameters, const UserProfile& user) {
  if (const Alliance* alliance = user.GetAlliance()) {
    parameters.emplace("alliance_id", alliance->Id());
    parameters.emplace("alliance_level", std::to_string(alliance->Level()));
  }
  // Looked up on its own, so the role doesn't depend on the alliance above being there. A member
  // without a role adds nothing.
  const AllianceMember* member = user.AllianceMembership();
  if (member && member->Role()) parameters.emplace("player_role", member->Role()->id);
}

// Includes daylight saving time when it is in force, and is negative where local time is behind
// UTC. An offset of 19,800 seconds gives 5.5, which is why the division is done in floating point.
double UtcOffsetHours() {
  const std::time_t now = DateTimeToUnixMs(DeviceClock::Now()) / 1000;
  std::tm local{};
  return ::localtime_r(&now, &local) ? static_cast<double>(local.tm_gmtoff) / 3600 : 0;
}

}  // namespace

void AddStandardParams(AnalyticsParameters& parameters) {
  parameters.emplace("cms_version", Data().version);
  parameters.emplace(kAppInstallTime,
                     Client::Instance().machine.preferences.GetString(kAppInstallTime, ""));
  // Before a profile and its world are there, an event gets the version, the install time and
  // perhaps the device id alone.
  if (Session::HasProfile() && User().World()) {
    AddTestGroups(parameters, User());
    AddResources(parameters, User().resources);
    AddProgress(parameters, User());
    AddAlliance(parameters, User());
  }
  // Empty until the attribution service has started, and then the key is left out.
  if (const auto id = Service<Attribution>().GetDeviceId())
    parameters.emplace("dvce_ressik_id", *id);
}

void AddDeviceParams(AnalyticsParameters& parameters) {
  parameters["dvce_type"] = DeviceModel();
  parameters["dvce_platform"] = "android";  // whose rules the client follows
  parameters["dvce_os"] = OperatingSystem();
  parameters["dvce_locale"] = Client::Instance().settings.country.Get();
  parameters["dvce_language"] = LanguagePart(SystemLocale());
  parameters["dvce_utc_offset_hours"] = fmt::to_string(UtcOffsetHours());
  parameters["dvce_lod"] = Service<VornDevice>().DeviceProfile().id;
}

int32_t AnalyticsInteger(std::string_view text) {
  int32_t number = 0;
  const char* const end = text.data() + text.size();
  // The whole text must be read for the number to count: "42" gives 42, but "42x" gives 0. Text
  // that is empty or out of range leaves number at its initial 0.
  return std::from_chars(text.data(), end, number).ptr == end ? number : 0;
}

}  // namespace vorn
