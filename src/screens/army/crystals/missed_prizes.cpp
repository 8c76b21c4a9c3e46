/*
 * Remembers on the device what has come out of a crystal, as one string: the user's clide, a
 * blank, and the serialized prizes in hex. A new entry replaces the old one, and reading doesn't
 * clear it. At the next start ConnectMissedPrizes queues a step that reads the entry, forgets it
 * and has the prizes told without claiming them again.
 */
#include "screens/army/crystals/missed_prizes.h"

#include <fmt/format.h>

#include <charconv>
#include <string>
#include <utility>

#include "config/game_data.h"
#include "config/settings/device_settings.h"
#include "foundation/codec/wire_error.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "model/profile/user_profile.h"
#include "model/rewards/user_records.h"
#include "records/record.h"
#include "session/session.h"

namespace vorn {
namespace {

using Prizes = commands::RespClaimReward;

// The cast drops the sign that a char may have, so a byte always gives two digits: 10 becomes "0a"
// and 255 "ff".
std::string WriteHex(const std::string& bytes) {
  std::string hex;
  for (const char byte : bytes) hex += fmt::format("{:02x}", static_cast<uint8_t>(byte));
  return hex;
}

// The way back, two digits at a time: "0aff" gives the bytes 10 and 255. An odd digit at the end
// is dropped, and a pair that isn't hex leaves the 0 it started with.
std::string ReadHex(std::string_view hex) {
  std::string bytes;
  for (; hex.size() >= 2; hex.remove_prefix(2)) {
    uint8_t byte = 0;
    std::from_chars(hex.data(), hex.data() + 2, byte, 16);
    bytes += static_cast<char>(byte);
  }
  return bytes;
}

// What the server hasn't given yet comes as news.
bool IsMissed(const commands::NotificationTO& prize) {
  return prize.reward && !Find(User().Records().recentRewards, [&](const GrantedReward& known) {
           return known->id == prize.reward->id;
         });
}

void Store(std::string prizes) {
  DeviceSettings& settings = Online().Settings();
  // Saves only on a change. The bridge forgets its prizes at each return to rest, mostly with
  // nothing new to write.
  if (settings.untoldPrizes.Get() == prizes) return;
  settings.untoldPrizes.Set(prizes);
  settings.Save();
}

}  // namespace

void KeepPrizesInMind(std::vector<commands::NotificationTO> prizes) {
  const Prizes record{.duplicateRewardNotifications = std::move(prizes)};
  Store(User().clide + " " + WriteHex(veskel::ToBytes(record)));
}

void ForgetPrizes() {
  Store("");
}

std::vector<veskel::Box<config::BaseReward>> FindMissedPrizes() {
  const std::string stored = Online().Settings().untoldPrizes.Get();
  const size_t gap = stored.find(' ');
  // Another account may have come to this device.
  if (gap == std::string::npos || stored.substr(0, gap) != User().clide) return {};
  std::vector<veskel::Box<config::BaseReward>> missed;
  try {
    auto prizes = veskel::FromBytes<Prizes>(ReadHex(std::string_view(stored).substr(gap + 1)));
    // Comes before the loop, so that the rewards handed on are linked to the game data.
    veskel::Link(prizes, Data().Root());
    for (const commands::NotificationTO& prize : prizes.duplicateRewardNotifications) {
      if (IsMissed(prize)) missed.push_back(prize.reward->rewardTemplate);
    }
  } catch (const veskel::WireError&) {
    Logger::Warn("What came out of a crystal can't be read any more");
  }
  return missed;
}

void ConnectMissedPrizes(Session& session) {
  session.Queues().QueueNonBattle([] {
    // Read before ForgetPrizes, which wipes the entry.
    const auto missed = FindMissedPrizes();
    ForgetPrizes();
    User().Records().rewardQueue.EnqueueNoClaim(missed);
  });
}

}  // namespace vorn
