// Arbitrary requests to the validator: each must get a result or a ValidatorException, soon and in
// little memory. Flipped bytes seldom get as far as a battle, so most inputs are the demo's
// battles, with or without their config, in which one field after another goes wrong.
#include <cstdint>
#include <cstring>
#include <string>

#include "foundation/codec/wire_error.h"
#include "foundation/logging/logger.h"
#include "records/record.h"
#include "sim/battle/validation/battle_validator.h"
#include "sim/battle/validation/packaged_battles.h"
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
  if (spoiler.OneIn(2)) request.config = config::GameConfig(Demo().Data());
  return veskel::ToBytes(request);
}

}  // namespace

extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t maxSize,
                                          unsigned seed) {
  Spoiler spoiler(Demo().Data(), seed);
  if (spoiler.OneIn(20)) return LLVMFuzzerMutate(data, size, maxSize);
  std::string bytes(data, data + size);
  if (size < 100 || spoiler.OneIn(10)) bytes = FreshRequest(spoiler);
  // The config has so many fields that it takes more changes to meet one that matters.
  for (size_t changes = 1 + bytes.size() / 1000; changes > 0; --changes) {
    bytes = spoiler.Spoil(ReqValidateBattle::kType, bytes);
  }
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
  try {
    auto request =
        veskel::FromBytes<ReqValidateBattle>({reinterpret_cast<const char*>(data), size});
    request.configUrl.clear();  // it shall call nobody
    validator.Validate(request);
  } catch (const veskel::WireError&) {
  } catch (const ValidatorException&) {
  }
  return 0;
}
