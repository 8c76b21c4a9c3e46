// About the smallest game in which a battle can be won: a castle, a tower, a brawler and a gunner.
#pragma once

#include <cstdint>
#include <string>

#include "config/game_data.h"
#include "records/net/validator.h"
#include "records/support/text_records.h"

namespace vorn {

// With more records, and more fields of its globals.
config::GameConfig SmallConfig(const std::string& more = "", const std::string& globals = "");

// The text of a layout's entities: the castle has the id 1, the tower 2.
extern const std::string kSmallBase;

// Both troops attack that base. The recording has no end.
validator::ReqValidateBattle SmallRequest();
model::PlayerInputTO EndAt(uint32_t tick);

}  // namespace vorn
