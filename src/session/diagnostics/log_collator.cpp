/*
 * Builds one plain text report out of titled sections, reading the build, the player and the
 * device anew at each request. The login and the last sync are handled differently: the setters
 * turn them into text as they arrive, and the report later repeats that text. GetCollatedLogs
 * fixes the order of the parts and puts the collated log ring at the end. The sections are plain
 * functions, so one wrapper can run them and catch what they throw.
 */
#include "session/diagnostics/log_collator.h"

#include <fmt/format.h>

#include "content/device/vorn_device.h"
#include "foundation/logging/log_collation.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/context/analytics.h"
#include "model/profile/player_faction.h"
#include "session/client.h"
#include "session/diagnostics/device_description.h"
#include "session/session.h"
#include "system/device/device_info.h"

namespace vorn {
namespace {

// One that fails says so, and the report goes on.
std::string ReportSection(std::string_view title, std::string_view subject,
                          std::string (*lines)()) {
  // The lines are read inside the try, so an exception from the client, user or device services
  // ends up here and not with the caller.
  try {
    return fmt::format("{}: \n{}*****\n\n", title, lines());
  } catch (const std::exception&) {
    return fmt::format("{}: \nFAILED TO GET {} INFO.\n", title, subject);
  }
}

std::string BuildLines() {
  const AppConfig& app = Client::Instance().app;
  return fmt::format("Environment: {}\nApp Version: {}\nCMS Version: {}\n", app.Environment(),
                     app.appVersion, Data().version);
}

// Needs a session with a player, since User() throws without one. A missing faction gets a line of
// its own, while a missing alliance adds nothing.
std::string ProfileLines() {
  const UserProfile& user = User();
  std::string lines = fmt::format("Name: {} ( {} )\nClide: {}\nCastle Level: {}\n", user.Name(),
                                  user.UniqueName(), user.clide, user.CastleLevel());
  const config::FactionConfig* faction = user.Faction().Faction();
  lines += faction ? "Faction: " + Lang::Tran(faction->name) + "\n" : "No Faction \n";
  if (const Alliance* alliance = user.GetAlliance()) {
    lines += fmt::format("Alliance Name: {} ( {} )\nAlliance ID: {}\n", alliance->Name(),
                         alliance->UniqueName(), alliance->Id());
  }
  return lines;
}

std::string DeviceLines() {
  const VornDevice& device = Service<VornDevice>();
  std::string lines = DeviceDescription::Read().Header();
  const auto add = [&](std::string_view name, std::string_view value) {
    lines += fmt::format("VornDevice.{}: {}\n", name, value);
  };
  add("IsLowMemory", AnalyticsFlag(device.isLowMemory));
  add("IsLowPerformance", AnalyticsFlag(device.isLowPerformance));
  add("GeneralLOD", Name(device.generalLOD));
  add("IsUltraLOD", AnalyticsFlag(device.isUltraLOD));
  add("LightingLOD", Name(device.lightingLOD));
  add("ShadowsLOD", Name(device.shadowsLOD));
  add("WaterLOD", Name(device.waterLOD));
  const Folder& files = Client::Instance().machine.persistentData;
  return lines + fmt::format("Disk space: {}\n", GetAvailableDiskSpaceBytes(files.PathOf("")));
}

}  // namespace

void LogCollator::SetLogInInfo(const userservice::ReqAllInOneLogin& login) {
  // Of pelno the text tells only whether it was filled, so its value doesn't reach the report.
  lastLogin_ = fmt::format(
      "Username: {}\nPelno: {}\nSocial network: {}\nGame service (iOS): {}\n"
      "Game service (Android): {}\nLogin Type: {}\nDevice Id: {}\n",
      login.username, login.pelno.empty() ? "none" : "present", login.facebookId,
      login.gameCenterId, login.googlePlayId, Name(login.loginBy), login.deviceId);
}

void LogCollator::SetSync(const commands::RespSync& sync) {
  // Cleared before the checks, so that a sync without a player or profile doesn't leave the
  // previous player's lines standing.
  lastSync_.clear();
  if (!sync.player || !sync.player->profile) return;
  const model::ProfileTO& profile = *sync.player->profile;
  lastSync_ = fmt::format("LAST SYNCED PROFILE: \nName: {} ( {} )\nClide: {}\n", profile.name,
                          profile.nameId, profile.clide);
}

std::string LogCollator::GetLoginInfo() const {
  if (lastLogin_.empty() && lastSync_.empty()) return {};
  return "LAST LOG IN: \n" + lastLogin_ + lastSync_ + "*****\n\n";
}

std::string LogCollator::GetCollatedLogs() const {
  std::string report = ReportSection("ENVIRONMENT", "ENV", BuildLines);
  // Without this check ProfileLines would throw, and a report made before the login would show a
  // failed section instead of none.
  if (Session::HasProfile()) report += ReportSection("PROFILE", "PROFILE", ProfileLines);
  report += GetLoginInfo();
  report += ReportSection("DEVICE", "DEVICE", DeviceLines);
  return report + Collate(Logger::Ring(), "comms");
}

}  // namespace vorn
