// Records become bytes: one routine for every type, by the tables that the schema compiler made.
#include <string>

#include "foundation/codec/proto_output.h"
#include "records/record.h"
#include "records/record_access.h"

namespace veskel {
namespace {

// Decides whether a field goes out at all. A list is judged by its emptiness alone, before the
// flags, and an inherited block goes out even when nothing in it does.
bool IsWritten(const Field& field, const char* value) {
  if (field.Is(Field::Repeated)) return !ViewList(value).IsEmpty();
  if (field.Is(Field::Always) || field.form == Form::Base) return true;
  const bool text = field.form == Form::String || field.form == Form::Bytes;
  // Without Diff a text goes out whenever it isn't empty, even if it equals its default. With Diff
  // the comparison below decides, so an emptied text whose default isn't empty is written.
  if (text && !field.Is(Field::Diff)) return !At<std::string>(value, 0).empty();
  return !IsDefault(field, value);
}

// Fields go out last to first, since ProtoOutput writes back to front.
class Writer {
 public:
  // For a kind, its own fields form a block under kindNumber and the family's fields follow. As
  // the output grows towards the front, the family's fields come first in the finished bytes.
  void WriteFields(const RecordType& type, const char* record) {
    if (type.base) {
      // Marks where the block starts: if Size() is 10 here and 25 at CloseBlock, the block holds
      // 15 bytes. It has to be taken before the contents are written.
      const size_t before = out_.Size();
      WriteOwnFields(type, record);
      out_.CloseBlock(type.kindNumber, before);
    }
    WriteOwnFields(FamilyOf(type), record);
  }

  std::string GetBytes() const { return out_.GetBytes(); }

 private:
  void WriteOwnFields(const RecordType& type, const char* record) {
    // Tests before it counts down, so the unsigned index doesn't wrap: three fields give 2, 1, 0,
    // and no fields give no pass. The table ascends by number, and so do the finished bytes.
    for (size_t i = type.fields.size(); i-- > 0;) {
      const Field& field = type.fields[i];
      const char* const value = record + field.offset;
      if (!IsWritten(field, value)) continue;
      if (field.Is(Field::Repeated)) {
        WriteList(field, value);
      } else if (field.form == Form::Base) {
        const size_t before = out_.Size();
        // Gets the whole record rather than value, as inherited offsets count from the record's
        // start.
        WriteOwnFields(*field.record, record);
        out_.CloseBlock(field.number, before);
      } else {
        WriteValue(field, value);
      }
    }
  }

  void WriteValue(const Field& field, const char* value) {
    const uint32_t number = field.number;
    switch (field.form) {
      case Form::Int32:
        return out_.Write(number, At<int32_t>(value, 0));
      case Form::SInt32:
        return out_.WriteZ(number, At<int32_t>(value, 0));
      case Form::UInt32:
      case Form::Enum:
        return out_.Write(number, At<uint32_t>(value, 0));
      case Form::Int64:
        return out_.Write(number, At<int64_t>(value, 0));
      case Form::SInt64:
        return out_.WriteZ(number, At<int64_t>(value, 0));
      case Form::UInt64:
        return out_.Write(number, At<uint64_t>(value, 0));
      case Form::Bool:
        return out_.Write(number, At<bool>(value, 0));
      case Form::Float:
        return out_.Write(number, At<float>(value, 0));
      case Form::Double:
        return out_.Write(number, At<double>(value, 0));
      case Form::String:
      case Form::Bytes:
        return out_.Write(number, std::string_view(At<std::string>(value, 0)));
      case Form::Record: {
        // An empty box becomes a field without content, so a list keeps its count and the places
        // of its elements. The same happens to a lone record with the Always flag.
        const void* const nested = BoxedRecord(value);
        // A list can hold empty boxes.
        if (!nested) return out_.Write(number, std::string_view());
        return WriteBlock(number, KindOf(*field.record, nested), nested);
      }
      // WriteOwnFields writes these as blocks and doesn't pass them on to here.
      case Form::Base:
        break;
    }
  }

  void WriteList(const Field& field, const char* vector) {
    const List list = ViewList(vector);
    const bool inPlace = field.form == Form::Record && !field.record->IsFamily();
    const size_t stride = StrideOf(field);
    // Each element goes out under the field's number, also one at its default, for IsWritten
    // judged only the list as a whole. Since end lies past the last element, the step back comes
    // before the read.
    for (const char* element = list.end; element != list.begin;) {
      element -= stride;
      if (inPlace) {
        WriteBlock(field.number, *field.record, element);
      } else {
        WriteValue(field, element);
      }
    }
  }

  void WriteBlock(uint32_t number, const RecordType& type, const void* record) {
    const size_t before = out_.Size();
    WriteFields(type, static_cast<const char*>(record));
    out_.CloseBlock(number, before);
  }

  ProtoOutput out_;
};

}  // namespace

// The outermost record gets no number or length around it. For a member of a family, type has to
// be its kind: given the family, the kind's block would be left out.
std::string WriteRecord(const RecordType& type, const void* record) {
  Writer writer;
  writer.WriteFields(type, static_cast<const char*>(record));
  return writer.GetBytes();
}

}  // namespace veskel
