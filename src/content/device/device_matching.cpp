/*
 * Compares a device's model with the patterns in config records and picks a profile by them.
 * GetMatchingProfile sorts the profiles by priority and asks MatchesDeviceExpression about each,
 * which puts both sides in lower case and hands each trimmed line to MatchesOne.
 */
#include "content/device/device_matching.h"

#include <algorithm>
#include <functional>
#include <sstream>
#include <string>
#include <vector>

#include "foundation/text/letter_case.h"
#include "foundation/text/split.h"
#include "records/config/game.h"

namespace vorn {
namespace {

// Blank and very short lines match nothing. "*ab*" finds "ab" anywhere, but "*a*" is refused
// although it has three characters, since one letter would fit too many models.
bool MatchesOne(std::string_view model, std::string_view expression) {
  constexpr size_t kShortest = 3;
  if (expression.size() < kShortest) return false;
  const bool anyStart = expression.starts_with('*'), anyEnd = expression.ends_with('*');
  const std::string_view text = expression.substr(anyStart, expression.size() - anyStart - anyEnd);
  if (anyStart && anyEnd) return text.size() > 1 && model.find(text) != model.npos;
  if (anyStart) return model.ends_with(text);
  return anyEnd ? model.starts_with(text) : model == text;
}

}  // namespace

bool MatchesDeviceExpression(std::string_view model, std::string_view expressions) {
  const std::string lowerModel = ToLower(model);
  std::istringstream lines(ToLower(expressions));
  for (std::string line; std::getline(lines, line);) {
    if (MatchesOne(lowerModel, Trim(line))) return true;
  }
  return false;
}

const config::DeviceProfileTemplate& GetMatchingProfile(const config::GameConfig& config,
                                                        std::string_view model, int32_t memoryMb) {
  using Profile = config::DeviceProfileTemplate;
  static const Profile kDefaults;
  std::vector<const Profile*> profiles;
  for (const Profile& profile : config.deviceProfiles) profiles.push_back(&profile);
  // Highest priority first; equal ones keep their order in the config.
  std::ranges::stable_sort(profiles, std::greater(), &Profile::priority);

  for (const Profile* profile : profiles) {
    if (MatchesDeviceExpression(model, profile->models)) return *profile;
  }
  for (const Profile* profile : profiles) {
    // A minimum below 1 means that the profile isn't chosen by memory.
    if (profile->AndroidMinMemory >= 1 && profile->AndroidMinMemory <= memoryMb) return *profile;
  }
  return profiles.empty() ? kDefaults : *profiles.back();
}

}  // namespace vorn
