// Reads a record for a service that others send their bytes to: within a limit on memory, whole or
// not at all, and with errors that tell a person where to look.
#pragma once

#include <cstddef>
#include <string_view>

#include "records/record_type.h"

namespace veskel {

// Gives about how much memory the record has taken [bytes]. Throws std::length_error rather than
// take more than `maxMemory`, and WireError for bytes that are damaged or cut off.
size_t ReadRecordWithin(const RecordType& type, void* record, std::string_view bytes,
                        size_t maxMemory);

template <class T>
size_t ReadWithin(T& record, std::string_view bytes, size_t maxMemory) {
  return ReadRecordWithin(T::kType, &record, bytes, maxMemory);
}

}  // namespace veskel
