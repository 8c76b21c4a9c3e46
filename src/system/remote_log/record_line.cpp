/*
 * Builds the JSON line of a record, for which CutFields first shortens the texts in
 * MakeRecordLine's own copy of the fields.
 */
#include "system/remote_log/record_line.h"

#include "foundation/text/utf8.h"

namespace vorn {
namespace {

// Goes down into nested objects but not into arrays, whose texts keep their length.
void CutFields(LogFields& fields, size_t maxUnits) {
  for (LogFields& value : fields) {
    if (value.is_string()) {
      auto& text = value.get_ref<std::string&>();
      text.resize(BeginningOf(text, maxUnits).size());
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
  // An indent of -1 keeps the object on one line; `replace` puts a substitute for invalid UTF-8,
  // on which dump would otherwise throw.
  return record.dump(-1, ' ', false, LogFields::error_handler_t::replace) + "\n";
}

}  // namespace vorn
