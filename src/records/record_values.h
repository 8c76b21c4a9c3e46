// The texts and numbers of a record and of those within it, but for config databases: for what
// holds of each, also of a field that is yet to come.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "records/record_type.h"

namespace veskel {

using TextVisitor = std::function<void(const Field& field, std::string& text)>;
using Int64Visitor = std::function<void(const Field& field, int64_t& number)>;

void VisitTextsOf(const RecordType& type, void* record, const TextVisitor& visit);
// Down to `depth` records below this one: 0 is what it holds itself.
void VisitInt64sOf(const RecordType& type, void* record, int depth, const Int64Visitor& visit);
// Floats and doubles that are no number, or infinite, become 0: they pass most checks of a range.
void MakeFinite(const RecordType& type, void* record);

template <class T>
void VisitTexts(T& record, const TextVisitor& visit) {
  VisitTextsOf(TypeOf(record), &record, visit);
}
template <class T>
void VisitInt64s(T& record, int depth, const Int64Visitor& visit) {
  VisitInt64sOf(TypeOf(record), &record, depth, visit);
}
template <class T>
void MakeFinite(T& record) {
  MakeFinite(TypeOf(record), &record);
}

}  // namespace veskel
