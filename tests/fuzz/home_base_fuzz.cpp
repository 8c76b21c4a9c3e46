// A player edits his home base, in whose config and layout some fields are wrong: he may lose what
// makes no sense, but the game goes on. An input is only the seed of all chance: reading a config
// takes longer than many steps.
#include <cstdint>
#include <stdexcept>
#include <string>

#include "foundation/logging/logger.h"
#include "records/record.h"
#include "sim/home/editor/random_editor.h"
#include "sim/home/test_home.h"
#include "spoiler.h"

namespace {

using namespace vorn;

const GameData& Demo() {
  static const auto data = DemoGameWith("");
  return *data;
}

// Of the campaign's bases, since they have some of everything.
config::VillageLayout SpoiltLayout(Spoiler& spoiler) {
  std::string layout = veskel::ToBytes(*spoiler.OneOf(Demo().campaignLevels).layout);
  for (unsigned changes = spoiler.Chance() % 8; changes > 0; --changes) {
    layout = spoiler.Spoil(config::VillageLayout::kType, layout);
  }
  return veskel::FromBytes<config::VillageLayout>(layout);
}

}  // namespace

extern "C" int LLVMFuzzerInitialize(int*, char***) {
  Logger::Init({});
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  Spoiler spoiler(Demo(), {reinterpret_cast<const char*>(data), size});
  TestHome home(GameData::FromBytes(spoiler.SpoilConfig()));
  try {
    home.Load(SpoiltLayout(spoiler));
  } catch (const std::invalid_argument&) {
    return 0;  // an island on which nothing has room
  }
  RandomEditor player(home, [&] { return spoiler.Chance(); });
  for (int step = 0; step < 300; ++step) player.Step();
  return 0;
}
