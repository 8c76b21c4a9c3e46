// A remote log record as it is sent and stored: one JSON object on one line.
#pragma once

#include <string>
#include <string_view>

#include "system/remote_log/log_fields.h"

namespace vorn {

// The object has "@message" and, when there are any, "@fields". Texts among the fields are cut to
// `maxFieldLength` UTF-16 units.
std::string MakeRecordLine(std::string_view message, LogFields fields, size_t maxFieldLength);

}  // namespace vorn
