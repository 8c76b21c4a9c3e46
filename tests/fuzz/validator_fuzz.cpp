// Arbitrary requests to the validator: each must get an answer, soon, of no great length and in
// little memory. Flipped bytes seldom get as far as a battle, so most inputs are the demo's
// battles, in which one field after another goes wrong. A whole config would be too large for an
// input: `configUrl` says by which chance it is spoilt.
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <sstream>
#include <string>
#include <utility>

#include "foundation/codec/wire_error.h"
#include "foundation/logging/logger.h"
#include "records/record.h"
#include "sim/battle/validation/battle_validator.h"
#include "sim/battle/validation/packaged_battles.h"
#include "sim/battle/validation/validation_stream.h"
#include "spoiler.h"
#include "system/files/packaged_resources.h"

extern "C" size_t LLVMFuzzerMutate(uint8_t* data, size_t size, size_t maxSize);

namespace {

using namespace vorn;
using validator::ReqValidateBattle;

const PackagedBattles& Demo() {
  static const PackagedBattles demo{PackagedResources()};
  return demo;
}

std::string FreshRequest(Spoiler& spoiler) {
  ReqValidateBattle request = Demo().Load(spoiler.OneOf(Demo().Names()));
  if (!spoiler.OneIn(4)) request.configUrl = std::to_string(spoiler.Chance());
  return veskel::ToBytes(request);
}

config::GameConfig SpoiltConfig(const std::string& chance) {
  return veskel::FromBytes<config::GameConfig>(Spoiler(Demo().Data(), chance).SpoilConfig());
}

}  // namespace

extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t maxSize,
                                          unsigned seed) {
  Spoiler spoiler(Demo().Data(), seed);
  if (spoiler.OneIn(20)) return LLVMFuzzerMutate(data, size, maxSize);
  std::string bytes(data, data + size);
  if (size < 100 || spoiler.OneIn(10)) bytes = FreshRequest(spoiler);
  bytes = spoiler.Spoil(ReqValidateBattle::kType, bytes);
  if (bytes.size() > maxSize) return size;
  std::memcpy(data, bytes.data(), bytes.size());
  return bytes.size();
}

extern "C" int LLVMFuzzerInitialize(int*, char***) {
  Logger::Init({});
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static BattleValidator validator(
      Demo().Data(),
      {.limits = {
           .maxTicks = 1000, .maxWorldBytes = 32 << 20, .maxDuration = std::chrono::seconds(2)}});
  validator::ValidatorRequest envelope{.type = validator::ValidatorReqRepType::ValidateBattle};
  try {
    auto request =
        veskel::FromBytes<ReqValidateBattle>({reinterpret_cast<const char*>(data), size});
    const std::string chance = std::exchange(request.configUrl, {});  // it shall call nobody
    if (!chance.empty()) request.config = SpoiltConfig(chance);
    envelope.validateBattle = std::move(request);
  } catch (const veskel::WireError&) {
    return 0;
  }
  constexpr size_t kMaxAnswer = 16 << 20;  // [bytes]
  std::istringstream requests(veskel::ToBytes(envelope));
  std::ostringstream responses, complaints;
  const Served served = ServeValidations(validator, {requests, responses, complaints}, 1);
  const size_t length = responses.str().size();
  if (served != Served::All || length == 0 || length > kMaxAnswer) std::abort();
  return 0;
}
