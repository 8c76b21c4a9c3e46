// Records written as text, the way demo/ has them, for the fixtures of tests.
#pragma once

#include <string>
#include <string_view>

#include "records/record.h"

namespace vorn {

// Throws std::invalid_argument, which tells the line, for a mistake in the text.
// The text may add to the lists of an encoded record.
std::string TextToBytes(const veskel::RecordType& type, std::string_view text,
                        const std::string& addedTo = {});

template <class Record>
Record FromText(std::string_view text) {
  return veskel::FromBytes<Record>(TextToBytes(Record::kType, text));
}

}  // namespace vorn
