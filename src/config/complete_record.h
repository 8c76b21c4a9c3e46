// Reading a record that is of no use without its end, such as a config database.
#pragma once

#include "foundation/codec/wire_error.h"
#include "records/record.h"

namespace vorn {

// Throws veskel::WireError for damaged or cut-off data.
template <class T>
T CompleteFromBytes(std::string_view bytes) {
  bool truncated = false;
  T record = veskel::FromBytes<T>(bytes, &truncated);
  if (truncated) throw veskel::WireError("end of data");
  return record;
}

}  // namespace vorn
