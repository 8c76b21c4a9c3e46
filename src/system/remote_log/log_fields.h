// The fields of a remote log record: a JSON object whose members keep the order of their first
// setting.
#pragma once

#include <nlohmann/json.hpp>

namespace vorn {

using LogFields = nlohmann::ordered_json;

}  // namespace vorn
