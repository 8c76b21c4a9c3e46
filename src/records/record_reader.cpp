// Bytes become records: one routine for every type, by the tables that the schema compiler made.
#include <fmt/core.h>

#include <algorithm>
#include <cstring>
#include <functional>
#include <set>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "foundation/codec/proto_input.h"
#include "foundation/codec/wire_error.h"
#include "records/bounded_read.h"
#include "records/record.h"
#include "records/record_access.h"

namespace veskel {
namespace {

inline const Field* FindField(const RecordType& type, uint32_t number) {
  if (number < type.places.size()) {
    const uint8_t place = type.places[number];
    return place > 0 ? &type.fields[place - 1u] : nullptr;
  }
  const auto found = std::ranges::lower_bound(type.fields, number, {}, &Field::number);
  return found != type.fields.end() && found->number == number ? &*found : nullptr;
}

const RecordType* FindKind(const RecordType& family, uint32_t number) {
  const auto found = std::ranges::lower_bound(family.kinds, number, {}, &RecordType::kindNumber);
  return found != family.kinds.end() && (*found)->kindNumber == number ? *found : nullptr;
}

// The first kind's number in the current block decides; without one it is the base itself.
const RecordType& ChooseKindAhead(const RecordType& family, ProtoInput ahead) {
  while (const uint32_t number = ahead.ReadFieldHeader()) {
    if (!FindField(family, number)) {
      if (const RecordType* kind = FindKind(family, number)) return *kind;
    }
    ahead.Skip();
  }
  return family;
}

using IsNeeded = bool (*)(std::string_view place);

class Reader {
 public:
  explicit Reader(std::string_view bytes) : in_(bytes) {}
  // A nested record that can't be read is left out, and its place noted in `leftOut`.
  Reader(std::string_view bytes, std::set<std::string>& leftOut, IsNeeded isNeeded)
      : in_(bytes), leftOut_(&leftOut), isNeeded_(isNeeded) {}

  // All fields of a record as it stands in the data: for a kind the base's, then its own in a
  // block.
  void ReadAll(const RecordType& type, char* record) { ReadFields(FamilyOf(type), type, record); }

  ProtoInput& Input() { return in_; }
  // After a failure: the field that was being read, as "replay.inputs"; empty for none.
  const std::string& FailedField() const { return failedField_; }

 private:
  // The fields of `part` in the current block, which are some or all fields of a record of `type`.
  void ReadFields(const RecordType& part, const RecordType& type, char* record) {
    while (const uint32_t number = in_.ReadFieldHeader()) {
      if (const Field* field = FindField(part, number)) {
        try {
          ReadField(*field, type, record);
        } catch (...) {
          NoteFailureIn(*field);
          throw;
        }
      } else if (&part == type.base && number == type.kindNumber) {
        ReadBlock(type, type, record);
      } else if (FindKind(part, number)) {
        ReadBlock(part, type, record);  // a second kind: it can only hold more of the base's fields
      } else {
        in_.Skip();
      }
    }
  }

  [[gnu::cold]] void NoteFailureIn(const Field& field) {
    failedField_.insert(0, std::string(field.name) + (failedField_.empty() ? "" : "."));
  }

  // What lies too deep stays empty. To refuse all of the data for it would let a single record that
  // a stranger has sent shut out whoever reads it among others.
  void ReadBlock(const RecordType& part, const RecordType& type, char* record) {
    if (in_.IsDeepest()) return in_.Skip();
    const ProtoInput::Block outer = in_.EnterBlock();
    ReadFields(part, type, record);
    in_.LeaveBlock(outer);
  }

  void ReadField(const Field& field, const RecordType& type, char* record) {
    if (field.Is(Field::Repeated)) return ReadList(field, record + field.offset);
    switch (field.form) {
      case Form::Int32:
        At<int32_t>(record, field.offset) = in_.ReadInt();
        return;
      case Form::SInt32:
        At<int32_t>(record, field.offset) = in_.ReadIntZ();
        return;
      case Form::UInt32:
      case Form::Enum:
        At<uint32_t>(record, field.offset) = in_.ReadUint();
        return;
      case Form::Int64:
        At<int64_t>(record, field.offset) = in_.ReadLong();
        return;
      case Form::SInt64:
        At<int64_t>(record, field.offset) = in_.ReadLongZ();
        return;
      case Form::UInt64:
        At<uint64_t>(record, field.offset) = in_.ReadUlong();
        return;
      case Form::Float:
        At<float>(record, field.offset) = in_.ReadFloat();
        return;
      case Form::Double:
        At<double>(record, field.offset) = in_.ReadDouble();
        return;
      case Form::Bool:
        At<bool>(record, field.offset) = in_.ReadBool();
        return;
      case Form::String:
        in_.ReadString(At<std::string>(record, field.offset));
        return;
      case Form::Bytes:
        At<std::string>(record, field.offset) = in_.ReadBytes();
        return;
      case Form::Record: {
        char* const box = record + field.offset;
        if (!ReadNested(field, [&] { ReadBox(*field.record, box); })) {
          FillBox(*field.record, box, nullptr);
        }
        return;
      }
      case Form::Base:
        return ReadBlock(*field.record, type, record);
    }
  }

  [[gnu::noinline]] void ReadBox(const RecordType& type, char* box) {
    if (in_.IsDeepest()) return in_.Skip();
    const ProtoInput::Block outer = in_.EnterBlock();
    const RecordType& kind = type.IsFamily() ? ChooseKindAhead(type, in_) : type;
    in_.Charge(kind.size);
    FillBox(type, box, CreateRecord(kind));
    ReadAll(kind, static_cast<char*>(BoxedRecord(box)));
    in_.LeaveBlock(outer);
  }

  // Kept apart, like ReadBox, so that the many plain fields are read without a call.
  [[gnu::noinline]] void ReadList(const Field& field, char* list) {
    switch (field.form) {
      case Form::Int32:
        return ReadNumbers<int32_t>(field.number, list, [&] { return in_.ReadInt(); });
      case Form::SInt32:
        return ReadNumbers<int32_t>(field.number, list, [&] { return in_.ReadIntZ(); });
      case Form::UInt32:
      case Form::Enum:
        return ReadNumbers<uint32_t>(field.number, list, [&] { return in_.ReadUint(); });
      case Form::Int64:
        return ReadNumbers<int64_t>(field.number, list, [&] { return in_.ReadLong(); });
      case Form::SInt64:
        return ReadNumbers<int64_t>(field.number, list, [&] { return in_.ReadLongZ(); });
      case Form::UInt64:
        return ReadNumbers<uint64_t>(field.number, list, [&] { return in_.ReadUlong(); });
      case Form::Float:
        return ReadNumbers<float>(field.number, list, [&] { return in_.ReadFloat(); });
      case Form::Double:
        return ReadNumbers<double>(field.number, list, [&] { return in_.ReadDouble(); });
      case Form::String:
        return ReadTexts(field.number, At<std::vector<std::string>>(list, 0));
      case Form::Record:
        return ReadRecords(field, list);
      case Form::Bool:
      case Form::Bytes:
      case Form::Base:
        break;  // the schema compiler refuses lists of these
    }
  }

  template <class Number, class Read>
  void ReadNumbers(uint32_t number, char* vector, Read read) {
    auto& list = At<std::vector<Number>>(vector, 0);
    list.clear();
    do {
      in_.Charge(sizeof(Number));
      list.push_back(read());
    } while (in_.ReadListHeader(number));
  }

  void ReadTexts(uint32_t number, std::vector<std::string>& list) {
    list.clear();
    const size_t count = in_.CountList();
    in_.Charge(count * sizeof(std::string));
    list.reserve(count);
    do {
      in_.ReadString(list.emplace_back());
    } while (in_.ReadListHeader(number));
  }

  void ReadRecords(const Field& field, char* list) {
    const RecordType& type = *field.record;
    const size_t count = in_.CountList();
    in_.Charge(count * StrideOf(type));
    ResetList(type, list, count);
    for (size_t i = 0; i < count; ++i) {
      if (i > 0) in_.ReadListHeader(field.number);
      char* element = AddElement(type, list);
      const bool isRead = ReadNested(field, [&] {
        if (type.IsFamily()) {
          ReadBox(type, element);
        } else {
          ReadBlock(FamilyOf(type), type, element);
        }
      });
      if (!isRead) RemoveLastElement(type, list);
    }
  }

  // Gives false for a record that is left out.
  template <class Read>
  bool ReadNested(const Field& field, const Read& read) {
    if (leftOut_) return ReadUnlessDamaged(field, read);
    read();
    return true;
  }

  [[gnu::cold]] bool ReadUnlessDamaged(const Field& field, const std::function<void()>& read) {
    constexpr int kMaxDamaged = 1000;  // to leave out so many takes milliseconds
    const ProtoInput before = in_;
    // At most half of what the record around it may still lose, so that no single one spoils that.
    const int outerLast = lastDamaged_;
    lastDamaged_ = damaged_ + (isNeeded_(place_) ? kMaxDamaged : (lastDamaged_ - damaged_) / 2);
    const size_t outerPlace = place_.size();
    place_.append(field.name) += '.';
    const size_t place = place_.size();
    // A database with a gap would be taken for the whole one.
    const bool isDatabase = !field.record->tables.empty();
    std::set<std::string>* const leftOut = std::exchange(leftOut_, isDatabase ? nullptr : leftOut_);
    bool isRead = true;
    try {
      read();
    } catch (const WireError&) {
      if (!before.HasLength()) throw;  // only a length in front tells where it ends
      in_ = before;
      in_.Skip();
      leftOut->insert(place_.substr(0, place));
      failedField_.clear();
      isRead = false;
    }
    leftOut_ = leftOut;
    place_.resize(outerPlace);
    lastDamaged_ = outerLast;
    if (!isRead) ++damaged_;
    if (damaged_ > lastDamaged_ && !isNeeded_(place_)) throw WireError("too much damage");
    return isRead;
  }

  ProtoInput in_;
  std::string failedField_;
  std::set<std::string>* leftOut_ = nullptr;
  IsNeeded isNeeded_ = nullptr;
  std::string place_;    // of the record that is being read, while some may be left out
  int damaged_ = 0;      // records that were left out, wherever they stood
  int lastDamaged_ = 0;  // with more of them that record is given up
};

}  // namespace

void ReadRecord(const RecordType& type, void* record, std::string_view bytes, bool* truncated) {
  Reader reader(bytes);
  reader.ReadAll(type, static_cast<char*>(record));
  if (truncated) *truncated = reader.Input().Truncated();
}

std::set<std::string> ReadRecordInPart(const RecordType& type, void* record, std::string_view bytes,
                                       bool (*isNeeded)(std::string_view place)) {
  std::set<std::string> leftOut;
  Reader reader(bytes, leftOut, isNeeded);
  reader.ReadAll(type, static_cast<char*>(record));
  if (reader.Input().Truncated()) throw WireError("end of data");
  return leftOut;
}

size_t ReadRecordWithin(const RecordType& type, void* record, std::string_view bytes,
                        size_t maxMemory) {
  Reader reader(bytes);
  ProtoInput& in = reader.Input();
  const auto where = [&] {
    return fmt::format("at byte {} of {}{}{}", in.Position() - bytes.data(), bytes.size(),
                       reader.FailedField().empty() ? "" : ", in ", reader.FailedField());
  };
  try {
    in.LimitMemory(maxMemory);
    in.Charge(type.size + bytes.size());  // the latter stands for the characters of all texts
    reader.ReadAll(type, static_cast<char*>(record));
    if (in.Truncated()) throw WireError("end of data");
  } catch (const WireError& error) {
    throw WireError(
        fmt::format("This is no {}, or it is damaged or cut off: decoding fails {} ({}).",
                    type.name, where(), error.what()));
  } catch (const std::length_error&) {
    throw std::length_error(fmt::format("The {} would take more than {} bytes of memory: {}.",
                                        type.name, maxMemory, where()));
  }
  return in.Charged();
}

const RecordType& ChooseKind(const RecordType& family, std::string_view bytes) {
  return ChooseKindAhead(family, ProtoInput(bytes));
}

}  // namespace veskel
