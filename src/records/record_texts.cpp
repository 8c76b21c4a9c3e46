/*
 * Walks a record by its field tables and hands each String or Bytes value to the visitor by
 * reference, so the visitor can change it in place. VisitTextsOf starts the walk, and nested
 * records lead back to it, so it goes as deep as the records do.
 */
#include "records/record_texts.h"

#include "records/record_access.h"

namespace veskel {
namespace {

void VisitValue(const Field& field, char* value, const TextVisitor& visit) {
  if (field.form == Form::String || field.form == Form::Bytes) {
    visit(field, At<std::string>(value, 0));
  } else if (field.form == Form::Record) {
    // An empty box ends the walk here. For a family, KindOf gives the type of the actual record,
    // so its kind's own fields are visited too.
    void* const nested = BoxedRecord(value);
    if (nested) VisitTextsOf(KindOf(*field.record, nested), nested, visit);
  }
}

void VisitList(const Field& field, const char* vector, const TextVisitor& visit) {
  const bool inPlace = field.form == Form::Record && !field.record->IsFamily();
  const size_t stride = StrideOf(field);
  const List list = ViewList(vector);
  for (char* element = list.begin; element != list.end; element += stride) {
    if (inPlace) {
      VisitTextsOf(*field.record, element, visit);
    } else {
      VisitValue(field, element, visit);
    }
  }
}

void VisitOwnFields(const RecordType& type, char* record, const TextVisitor& visit) {
  for (const Field& field : type.fields) {
    if (field.form == Form::Base) {
      // Passes the record itself, not record + field.offset: the offsets of inherited fields count
      // from the start of the whole record.
      VisitOwnFields(*field.record, record, visit);
    } else if (field.Is(Field::Repeated)) {
      VisitList(field, record + field.offset, visit);
    } else {
      VisitValue(field, record + field.offset, visit);
    }
  }
}

}  // namespace

void VisitTextsOf(const RecordType& type, void* record, const TextVisitor& visit) {
  VisitOwnFields(type, static_cast<char*>(record), visit);
  if (type.base) VisitOwnFields(*type.base, static_cast<char*>(record), visit);
}

}  // namespace veskel
