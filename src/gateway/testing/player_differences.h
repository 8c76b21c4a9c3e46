// Compares the player as the client has him with the one that the gateway has, field by field.
#pragma once

#include <string>

#include "records/net/model.h"

namespace vorn {

// What two records of one player differ in, a line for each field; empty when they are the same.
// What only the server knows doesn't count: the last login, the country, the collection's points,
// and of his alliance all but which it is.
std::string PlayerDifferences(model::PlayerTO before, model::PlayerTO after);

}  // namespace vorn
