/*
 * Visits the single values of a record and of the records nested in it, with one walk that the
 * three public functions share. Each of them passes a callback that picks the forms it wants and
 * casts the raw pointer accordingly. Depth shrinks by one with every nested record, and
 * VisitRecord is the one place that ends the walk for it.
 */
#include "records/record_values.h"

#include <climits>
#include <cmath>

#include "records/record_access.h"

namespace veskel {
namespace {

using ValueVisitor = std::function<void(const Field& field, char* value)>;

void VisitRecord(const RecordType& type, void* record, int depth, const ValueVisitor& visit);

void VisitValue(const Field& field, char* value, int depth, const ValueVisitor& visit) {
  // List elements arrive here one at a time, with the list's field. Base doesn't arrive, since
  // VisitOwnFields opens it first.
  if (field.form != Form::Record) return visit(field, value);
  void* const nested = BoxedRecord(value);
  if (nested) VisitRecord(KindOf(*field.record, nested), nested, depth - 1, visit);
}

void VisitList(const Field& field, const char* vector, int depth, const ValueVisitor& visit) {
  const bool inPlace = field.form == Form::Record && !field.record->IsFamily();
  const size_t stride = StrideOf(field);
  const List list = ViewList(vector);
  for (char* element = list.begin; element != list.end; element += stride) {
    if (inPlace) {
      VisitRecord(*field.record, element, depth - 1, visit);
    } else {
      // Depth is passed on undiminished because VisitValue takes the one off for a boxed record.
      // An element in a box thus costs as much depth as one in place.
      VisitValue(field, element, depth, visit);
    }
  }
}

void VisitOwnFields(const RecordType& type, char* record, int depth, const ValueVisitor& visit) {
  for (const Field& field : type.fields) {
    if (field.form == Form::Base) {
      VisitOwnFields(*field.record, record, depth, visit);
    } else if (field.Is(Field::Repeated)) {
      VisitList(field, record + field.offset, depth, visit);
    } else {
      VisitValue(field, record + field.offset, depth, visit);
    }
  }
}

void VisitRecord(const RecordType& type, void* record, int depth, const ValueVisitor& visit) {
  // With depth 0 the record's own values are visited, and a nested one comes here with -1 and is
  // left out. A type with tables is a config database and is skipped at any level, even when the
  // walk starts with it.
  if (depth < 0 || !type.tables.empty()) return;
  VisitOwnFields(type, static_cast<char*>(record), depth, visit);
  if (type.base) VisitOwnFields(*type.base, static_cast<char*>(record), depth, visit);
}

}  // namespace

void VisitTextsOf(const RecordType& type, void* record, const TextVisitor& visit) {
  VisitRecord(type, record, INT_MAX, [&](const Field& field, char* value) {
    if (field.form == Form::String || field.form == Form::Bytes) {
      visit(field, At<std::string>(value, 0));
    }
  });
}

void VisitInt64sOf(const RecordType& type, void* record, int depth, const Int64Visitor& visit) {
  VisitRecord(type, record, depth, [&](const Field& field, char* value) {
    // SInt64 and UInt64 fields are passed over: the form has to be Int64 exactly.
    if (field.form == Form::Int64) visit(field, At<int64_t>(value, 0));
  });
}

void MakeFinite(const RecordType& type, void* record) {
  // Takes the number by reference, for float and double alike, so the 0 lands in the record.
  const auto mend = [](auto& number) {
    if (!std::isfinite(number)) number = 0;
  };
  VisitRecord(type, record, INT_MAX, [&](const Field& field, char* value) {
    if (field.form == Form::Float) mend(At<float>(value, 0));
    if (field.form == Form::Double) mend(At<double>(value, 0));
  });
}

}  // namespace veskel
