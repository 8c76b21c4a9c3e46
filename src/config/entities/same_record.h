// Whether two pointers mean the same config record.
#pragma once

namespace vorn {

// After an update of the config, what runs on keeps its old records. Hence the ids, which are only
// looked at when the pointers differ.
template <class Record>
bool SameRecord(const Record* a, const Record* b) {
  return a == b || (a && b && a->id == b->id);
}

}  // namespace vorn
