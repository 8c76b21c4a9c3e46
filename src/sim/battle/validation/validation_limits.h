// What one battle may cost. A request comes from a stranger, and so may its config; each limit is
// far beyond what an honest battle needs.
#pragma once

#include <chrono>
#include <cstddef>
#include <cstdint>

#include "records/forward.h"

namespace vorn {

class GameData;

struct ValidationLimits {
  // ---- Of the request ----
  int32_t maxMapSide = 128;  // [tiles]
  size_t maxLayoutEntities = 2'000;
  size_t maxSquadTroops = 200;  // and so many may land, or stand in the layout
  size_t maxInputs = 20'000;
  size_t maxResourceTypes = 256;      // in the loot; the wire takes any number for a type
  size_t maxDefenderRecords = 5'000;  // of his troops, and of his power cores

  // ---- Of what is decoded [bytes of memory] ----
  size_t maxDecodedBytes = 128 << 20;       // a request with its config, or a config from a URL
  size_t maxCachedConfigBytes = 256 << 20;  // all of the latter together

  // ---- Of its battle ----
  uint32_t maxTicks = 18'000;  // half an hour
  size_t maxWorldBytes = 128 << 20;
  std::chrono::milliseconds maxDuration =
      std::chrono::seconds(20);  // on this machine, with building
};

// Throws ValidatorException for a request that lacks something or is too large to be played.
void CheckRequest(const validator::ReqValidateBattle& request, const GameData& data,
                  const ValidationLimits& limits);

// Whether a base is within the same limits, whose owner may have made of it what he liked. To be
// asked before a world is made of it, or a profile of its owner.
bool CanBePlayed(const model::PlayerTO& host);
bool CanBePlayed(const commands::PlayerToAttackTO& attack);  // also one without an opponent

}  // namespace vorn
