// Finds the "name=value" pairs in the text of a log message.
#pragma once

#include <string_view>

#include "system/remote_log/log_fields.h"

namespace vorn {

// Adds each pair whose name isn't taken yet. A name is what stands after the last underscore of a
// word; a value ends at the next blank outside brackets. "battle=12 base = [a b]" gives battle "12"
// and base "[a b]".
void ExtractExtraParameters(LogFields& fields, std::string_view message);

}  // namespace vorn
