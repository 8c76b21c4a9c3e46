// All texts of a record, wherever in it they stand: for what holds of each, also of a field that is
// yet to come.
#pragma once

#include <functional>
#include <string>

#include "records/record_type.h"

namespace veskel {

using TextVisitor = std::function<void(const Field& field, std::string& text)>;

void VisitTextsOf(const RecordType& type, void* record, const TextVisitor& visit);

template <class T>
void VisitTexts(T& record, const TextVisitor& visit) {
  VisitTextsOf(TypeOf(record), &record, visit);
}

}  // namespace veskel
