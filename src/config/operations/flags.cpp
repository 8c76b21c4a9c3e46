/*
 * Builds flags for alliances and players and answers questions about their avatars. A player id is
 * hashed into a seed, and the seed picks from the config's lists by remainder. The picks therefore
 * depend on the number and order of the entries: adding, hiding or moving an avatar, emblem or
 * colour changes what is shown for those without a choice of their own. Nothing is stored here, so
 * the same inputs have to lead to the same pick each time.
 */
#include "config/operations/flags.h"

#include <algorithm>
#include <vector>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/text/utf8.h"
#include "records/record.h"
#include "system/random/global_random.h"

namespace vorn {
namespace {

// The lowest number has no positive counterpart that an int32_t could hold.
uint32_t Magnitude(int32_t seed) {
  const auto bits = static_cast<uint32_t>(seed);
  // Unsigned subtraction turns -5 into 5 and the lowest number into 2147483648.
  return seed < 0 ? 0 - bits : bits;
}

int32_t SeedOf(std::string_view clide) {
  // Without an id there is nothing to hash, so two calls may well differ.
  if (clide.empty()) return GlobalRandomInteger(0, 1000000);
  uint32_t hash = 0;
  ForEachUtf16Unit(clide, [&hash](char16_t unit) {
    // "ab" gives 31 * 97 + 98 = 3105. The hash is unsigned because it wraps around on longer ids,
    // which is undefined for signed numbers. Another formula would give players other avatars.
    hash = 31 * hash + unit;
    return true;
  });
  return static_cast<int32_t>(hash);
}

// Takes its share out of the seed, so that the next pick is another one.
template <class T>
const T* PickSeeded(const std::vector<T>& list, uint32_t& seed) {
  if (list.empty()) return nullptr;
  if (list.size() == 1) return &list.front();
  // Seed 17 on a list of 5 picks index 2 and leaves 3 for the next list.
  const size_t index = seed % list.size();
  seed = static_cast<uint32_t>(seed / list.size());
  return &list[index];
}

template <class Match>
const config::AvatarTemplate* PickAvatar(const GameData& data, int32_t seed, Match match) {
  const auto count = std::count_if(data.avatars.begin(), data.avatars.end(), match);
  if (count == 0) return nullptr;
  // The remainder is the number of matching avatars to pass over, so it stays below their count
  // and the search finds one.
  auto skip = Magnitude(seed) % count;
  return Find(data.avatars,
              [&](const config::AvatarTemplate& avatar) { return match(avatar) && skip-- == 0; });
}

const config::AvatarTemplate* PickAvatar(const GameData& data, int32_t seed) {
  return PickAvatar(data, seed,
                    [](const config::AvatarTemplate& avatar) { return !avatar.hidden; });
}

config::PersonalFlag FlagWith(const config::AvatarTemplate* avatar) {
  config::PersonalFlag flag;
  veskel::SetReference(flag.avatar_id, flag.avatar_, avatar);
  return flag;
}

}  // namespace

config::AllianceFlag MakeAllianceFlag(const config::EmblemLayer* emblem,
                                      const config::FlagColour* colour) {
  config::AllianceFlag flag;
  veskel::SetReference(flag.emblem_id, flag.emblem_, emblem);
  veskel::SetReference(flag.background_id, flag.background_, colour);
  veskel::SetReference(flag.foreground_id, flag.foreground_, colour);
  return flag;
}

config::AllianceFlag RandomAllianceFlag(const GameData& data, int32_t seed) {
  uint32_t rest = Magnitude(seed);
  config::AllianceFlag flag;
  // The three picks share one seed and each uses up a part of it, so their order belongs to the
  // result: swapping them would change existing flags.
  veskel::SetReference(flag.emblem_id, flag.emblem_, PickSeeded(data.emblems, rest));
  veskel::SetReference(flag.background_id, flag.background_, PickSeeded(data.flagColours, rest));
  veskel::SetReference(flag.foreground_id, flag.foreground_, PickSeeded(data.flagColours, rest));
  return flag;
}

config::PersonalFlag RandomPersonalFlag(const GameData& data, int32_t seed) {
  return FlagWith(PickAvatar(data, seed));
}

config::PersonalFlag RandomPersonalFlag(const GameData& data, std::string_view clide) {
  return RandomPersonalFlag(data, SeedOf(clide));
}

std::string RandomAvatarId(const GameData& data, std::string_view clide) {
  return RandomPersonalFlag(data, clide).avatar_id;
}

config::PersonalFlag RandomPersonalFlagForFaction(const GameData& data, std::string_view clide,
                                                  const config::FactionConfig& faction) {
  return FlagWith(PickAvatar(data, SeedOf(clide), [&](const config::AvatarTemplate& avatar) {
    // Passing false leaves out the avatars of no faction.
    return IsAvatarAvailable(avatar, faction, false) && avatar.requirements_id.empty() &&
           avatar.troopIdentity();
  }));
}

bool IsAvatarAvailable(const config::AvatarTemplate& avatar, const config::FactionConfig& faction,
                       bool allowNeutral) {
  if (avatar.hidden) return false;
  return avatar.faction() ? avatar.faction()->id == faction.id : allowNeutral;
}

bool IsFemale(const GameData& data, const config::PersonalFlag* flag, std::string_view clide) {
  const config::AvatarTemplate* avatar = nullptr;
  if (flag && !flag->avatar_id.empty()) {
    // An avatar id on the flag settles it; the player id isn't tried, even if the config doesn't
    // know that avatar.
    avatar = data.GetAvatarById(flag->avatar_id);
  } else if (!clide.empty()) {
    // The same pick as in RandomPersonalFlag, so that the wording agrees with the avatar shown.
    avatar = PickAvatar(data, SeedOf(clide));
  }
  return avatar && avatar->female;
}

}  // namespace vorn
