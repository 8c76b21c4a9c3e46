#include "system/remote_log/record_line.h"

#include "foundation/text/utf8.h"

namespace vorn {
namespace {

void Cut(std::string& text, size_t maxUnits) {
  if (text.size() <= maxUnits) return;
  size_t units = 0;
  for (size_t position = 0; position < text.size();) {
    const size_t start = position;
    units += NextCodePoint(text, position) > 0xFFFF ? 2 : 1;
    if (units > maxUnits) text.resize(start);
  }
}

void CutFields(LogFields& fields, size_t maxUnits) {
  for (LogFields& value : fields) {
    if (value.is_string()) {
      Cut(value.get_ref<std::string&>(), maxUnits);
    } else if (value.is_object()) {
      CutFields(value, maxUnits);
    }
  }
}

}  // namespace

std::string MakeRecordLine(std::string_view message, LogFields fields, size_t maxFieldLength) {
  LogFields record;
  record["@message"] = message;
  if (!fields.empty()) {
    CutFields(fields, maxFieldLength);
    record["@fields"] = std::move(fields);
  }
  return record.dump(-1, ' ', false, LogFields::error_handler_t::replace) + "\n";
}

}  // namespace vorn
