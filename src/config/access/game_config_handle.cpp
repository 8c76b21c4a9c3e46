/*
 * Finds the requirement of being in an alliance in the game config, or makes one up, and looks
 * requirements up by id. The result is remembered together with the database it was found for, so
 * the search runs again once Data() gives another one. Requirements made here belong to the
 * handle, and the lookup by id goes through them before the config.
 */
#include "config/access/game_config_handle.h"

#include "foundation/logging/logger.h"
#include "foundation/time/device_clock.h"

namespace vorn {
namespace {

using config::BooleanOrDontCare;
using config::ProfileRequirement;

// A requirement that also asks for a name, a flag or registration would be too strict, so it is
// passed over.
const ProfileRequirement* FindInAllianceRequirement(const GameData& data) {
  for (const auto& requirement : data.requirements) {
    const auto* profile = veskel::As<ProfileRequirement>(requirement.get());
    if (profile && profile->hasAlliance == BooleanOrDontCare::True &&
        profile->hasName == BooleanOrDontCare::DontCare &&
        profile->hasFlag == BooleanOrDontCare::DontCare && !profile->registered) {
      return profile;
    }
  }
  return nullptr;
}

// By the clock, so that it is no id of the config's.
std::string MakeId() {
  constexpr int64_t kTicksPerMs = 10'000;
  return std::to_string((DeviceClock::Now() - kMinDateTime).count() * kTicksPerMs);
}

}  // namespace

const ProfileRequirement& GameConfigHandle::GetOrCreateInAllianceRequirement() {
  const GameData& data = Data();
  if (inAllianceOf_ == &data) return *inAlliance_;

  inAllianceOf_ = &data;
  inAlliance_ = FindInAllianceRequirement(data);
  if (!inAlliance_) {
    // A deque doesn't move its elements when it grows at the end, so pointers to earlier ones stay
    // valid.
    ProfileRequirement& made = own_.emplace_back();
    made.id = MakeId();
    made.hasAlliance = BooleanOrDontCare::True;
    made.hasName = made.hasFlag = BooleanOrDontCare::DontCare;
    inAlliance_ = &made;
    Logger::WarnCh(LogChannels::Config,
                   "Failed to find in-alliance requirement, so made our own - " + made.id);
  }
  return *inAlliance_;
}

const config::RequirementTemplate* GameConfigHandle::GetRequirementById(std::string_view id) {
  for (const ProfileRequirement& requirement : own_) {
    if (requirement.id == id) return &requirement;
  }
  return Data().GetRequirementById(id);
}

}  // namespace vorn
