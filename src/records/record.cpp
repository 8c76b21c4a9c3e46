/*
 * Reads records from Protobuf wire bytes, writes them back, copies them, resolves their references
 * and renders them as JSON. Nothing here knows a concrete record class: the code walks the field
 * tables of a RecordType and reaches values by offset. The functions at the end hand over to one
 * worker class each, and these share the helpers that look into boxes and lists. Records of a
 * family live behind pointers and can be of several kinds, while plain ones lie in place in their
 * list, so the walks over lists fork on IsFamily. Linking comes after reading, since it stores
 * pointers into what reading fills.
 */
#include "records/record.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <nlohmann/json.hpp>
#include <vector>

#include "foundation/codec/proto_input.h"
#include "foundation/codec/proto_output.h"
#include "foundation/codec/wire_error.h"
#include "records/id_index.h"

namespace veskel {
namespace {

// The elements of a std::vector whose element type only its record type knows. All vectors are laid
// out alike; the tests of this folder would show a library where they aren't.
struct ListView {
  // Copied out of the vector, so both pointers go stale once it reallocates.
  char* begin;
  char* end;

  // The stride is in bytes: 48 bytes at a stride of 24 make 2 elements, and a stride of 1 gives
  // the plain byte count.
  size_t Size(size_t stride) const { return static_cast<size_t>(end - begin) / stride; }
};
// ViewList relies on begin and end being the first two of three pointers. This catches a vector of
// another size, though not one with another order.
static_assert(sizeof(std::vector<int>) == 3 * sizeof(void*));

ListView ViewList(const void* vector) {
  ListView view;
  std::memcpy(&view, vector, sizeof view);
  return view;
}

// What a Box holds, seen without its type.
void* BoxedRecord(const char* box) {
  void* record;
  std::memcpy(&record, box, sizeof record);
  return record;
}

// Gives a new record to a box, which is one for records of `type`.
void FillBox(const RecordType& type, char* box, void* record) {
  // The box owns its record, so the old one is destroyed before its pointer is overwritten. A
  // nested record that occurs twice in the data is thus replaced, not merged.
  if (void* old = BoxedRecord(box)) type.destroy(old);
  std::memcpy(box, &record, sizeof record);
}

template <class T>
const T& At(const char* record, uint32_t offset) {
  // Unchecked: the offset must be that of a T in this very record. For a kind that includes the
  // base's part.
  return *reinterpret_cast<const T*>(record + offset);
}
template <class T>
T& At(char* record, uint32_t offset) {
  return *reinterpret_cast<T*>(record + offset);
}

const Field* SearchField(std::span<const Field> fields, uint32_t number) {
  // Binary search, so the fields have to be sorted by ascending number.
  const auto found = std::ranges::lower_bound(fields, number, {}, &Field::number);
  return found != fields.end() && found->number == number ? &*found : nullptr;
}

// Data comes in the order of the numbers, so the next field is nearly always close behind the last.
class FieldFinder {
 public:
  explicit FieldFinder(std::span<const Field> fields)
      : fields_(fields), next_(fields.data()), end_(fields.data() + fields.size()) {}

  // Walks forward from the last hit and searches only when that fails. With fields 1, 2 and 5 and
  // the last hit at 2, another 2 is found on the spot. An unknown 3 moves the cursor to 5 and
  // gives null, and a 5 after it is found directly. A 1 that comes late takes the binary search,
  // which puts the cursor back to the start.
  const Field* Find(uint32_t number) {
    while (next_ != end_ && next_->number < number) ++next_;
    if (next_ != end_ && next_->number == number) return next_;
    if (const Field* earlier = SearchField(fields_, number)) return next_ = earlier;
    return nullptr;
  }

 private:
  std::span<const Field> fields_;
  const Field* next_;
  const Field* end_;
};

const RecordType* FindKind(const RecordType& family, uint32_t number) {
  // The kinds have to be sorted as well, by the number that their block has in the data.
  const auto found = std::ranges::lower_bound(family.kinds, number, {}, &RecordType::kindNumber);
  return found != family.kinds.end() && (*found)->kindNumber == number ? *found : nullptr;
}

const RecordType& FamilyOf(const RecordType& type) {
  // A type without a base stands for itself. It can be a family or a plain record, so ask IsFamily
  // where that matters.
  return type.base ? *type.base : type;
}

// What a record is that was found where the schema says `type`.
const RecordType& KindOf(const RecordType& type, const void* record) {
  // kindOf gets the record itself, so an empty box has to be sorted out before this call.
  return type.IsFamily() ? type.kindOf(record) : type;
}

// The size of a list's elements: a family's records each live in a box.
size_t StrideOf(const RecordType& type) {
  return type.IsFamily() ? sizeof(void*) : type.size;
}

size_t PlainSize(Form form) {
  // Bytes in memory, not on the wire. Record stands for the pointer in a box. Strings and bytes
  // don't belong here: they would fall to the default and count as 4.
  switch (form) {
    case Form::Bool:
      return 1;
    case Form::Int64:
    case Form::SInt64:
    case Form::UInt64:
    case Form::Double:
    case Form::Record:
      return 8;
    default:
      return 4;
  }
}

class Reader {
 public:
  explicit Reader(std::string_view bytes) : in_(bytes) {}

  // All fields of a record as it stands in the data: for a kind the base's, then its own in a
  // block.
  void ReadFields(const RecordType& type, char* record) {
    const RecordType& family = FamilyOf(type);
    // A plain record has no kind blocks, so one flat loop is enough.
    if (!family.IsFamily()) return ReadOwnFields(type, record);
    FieldFinder finder(family.fields);
    // Field numbers start at 1 in Protobuf, so 0 is free to end the loop.
    while (const uint32_t number = in_.ReadFieldHeader()) {
      if (const Field* field = finder.Find(number)) {
        ReadField(*field, record);
      } else if (const RecordType* kind = FindKind(family, number)) {
        // The outer block is kept and handed back once the inner fields are read, so blocks can
        // nest as deep as the records do.
        const ProtoInput::Block outer = in_.EnterBlock();
        // A second kind's block can only hold more of the base's fields.
        if (kind == &type) {
          ReadOwnFields(type, record);
        } else {
          ReadFields(type, record);
        }
        in_.LeaveBlock(outer);
      } else {
        in_.Skip();
      }
    }
  }

  // The first kind's number in the current block decides; without one it is the base itself.
  static const RecordType& ChooseKind(const RecordType& family, ProtoInput ahead) {
    // Reads ahead on its own copy of the input, so the caller's position doesn't move and the same
    // block can then be read from its start. With fields 1 and 2 and then a block 7 of a known
    // kind, 1 and 2 are skipped and 7 decides.
    while (const uint32_t number = ahead.ReadFieldHeader()) {
      if (const RecordType* kind = FindKind(family, number)) return *kind;
      ahead.Skip();
    }
    return family;
  }

  const ProtoInput& Input() const { return in_; }

 private:
  void ReadOwnFields(const RecordType& type, char* record) {
    // Each call has its own finder, since the numbers of a nested record start anew. Fields that
    // the data lacks keep what the record already holds, and unknown numbers are skipped, so data
    // with more fields than the schema can still be read.
    FieldFinder finder(type.fields);
    while (const uint32_t number = in_.ReadFieldHeader()) {
      if (const Field* field = finder.Find(number)) {
        ReadField(*field, record);
      } else {
        in_.Skip();
      }
    }
  }

  template <class T, class Read>
  void ReadNumber(const Field& field, char* record, Read read) {
    if (!field.Is(Field::Repeated)) {
      At<T>(record, field.offset) = read();
      return;
    }
    auto& list = At<std::vector<T>>(record, field.offset);
    // Reading into a used record replaces its elements instead of adding to them.
    list.clear();
    // The header of the first element is already read at this point, so one value is taken before
    // asking for a further header.
    do {
      list.push_back(read());
    } while (in_.ReadListHeader(field.number));
  }

  void ReadField(const Field& field, char* record) {
    switch (field.form) {
      case Form::Int32:
        return ReadNumber<int32_t>(field, record, [&] { return in_.ReadInt(); });
      case Form::SInt32:
        return ReadNumber<int32_t>(field, record, [&] { return in_.ReadIntZ(); });
      case Form::UInt32:
        return ReadNumber<uint32_t>(field, record, [&] { return in_.ReadUint(); });
      case Form::Int64:
        return ReadNumber<int64_t>(field, record, [&] { return in_.ReadLong(); });
      case Form::SInt64:
        return ReadNumber<int64_t>(field, record, [&] { return in_.ReadLongZ(); });
      case Form::UInt64:
        return ReadNumber<uint64_t>(field, record, [&] { return in_.ReadUlong(); });
      case Form::Float:
        return ReadNumber<float>(field, record, [&] { return in_.ReadFloat(); });
      case Form::Double:
        return ReadNumber<double>(field, record, [&] { return in_.ReadDouble(); });
      case Form::Bool:
        At<bool>(record, field.offset) = in_.ReadBool();
        return;
      case Form::Enum:
        return ReadEnum(field, record);
      case Form::String:
        return ReadText(field, record);
      case Form::Bytes:
        At<std::string>(record, field.offset) = in_.ReadBytes();
        return;
      case Form::Record:
        return field.Is(Field::Repeated) ? ReadRecords(field, record) : ReadBox(field, record);
      case Form::Base: {
        // The base's fields have a block of their own in the data but no object of their own in
        // memory: they go into the same record, at offsets from its start.
        const ProtoInput::Block outer = in_.EnterBlock();
        ReadOwnFields(*field.record, record);
        in_.LeaveBlock(outer);
        return;
      }
    }
  }

  void ReadEnum(const Field& field, char* record) {
    if (!field.Is(Field::Repeated)) {
      const uint32_t value = in_.ReadUint();
      // The field is of an enum type that can't be named here, so its four bytes are copied in
      // rather than assigned.
      std::memcpy(record + field.offset, &value, sizeof value);
      return;
    }
    const size_t count = in_.CountList();
    // Only fillList knows the element type, so it sizes the list and returns its first element.
    // The loop then fills the elements one by one and relies on CountList having counted the same
    // run of headers.
    char* element = static_cast<char*>(field.enumType->fillList(record + field.offset, count));
    do {
      const uint32_t value = in_.ReadUint();
      std::memcpy(element, &value, sizeof value);
      element += sizeof value;
    } while (in_.ReadListHeader(field.number));
  }

  void ReadText(const Field& field, char* record) {
    if (!field.Is(Field::Repeated)) return in_.ReadString(At<std::string>(record, field.offset));
    auto& list = At<std::vector<std::string>>(record, field.offset);
    list.clear();
    list.reserve(in_.CountList());
    do {
      in_.ReadString(list.emplace_back());
    } while (in_.ReadListHeader(field.number));
  }

  void ReadBox(const Field& field, char* record) {
    const ProtoInput::Block outer = in_.EnterBlock();
    // The kind has to be known before any field is read, because it decides which record is
    // created and which fields are looked up.
    const RecordType& type = ChooseType(*field.record);
    // The new record is in its box before its fields are read, so it already has an owner if
    // reading throws.
    ReadFields(type, MakeBoxed(*field.record, type, record + field.offset));
    in_.LeaveBlock(outer);
  }

  void ReadRecords(const Field& field, char* record) {
    const RecordType& elementType = *field.record;
    const size_t stride = StrideOf(elementType);
    const size_t count = in_.CountList();
    // Charged before fillList allocates. Ten records of a family count as 80 bytes here, just
    // their pointers, and MakeBoxed adds the size of each record; ten plain records of 64 bytes
    // count as 640 at once.
    in_.Charge(count * stride);
    char* element = static_cast<char*>(elementType.fillList(record + field.offset, count));
    do {
      const ProtoInput::Block outer = in_.EnterBlock();
      if (elementType.IsFamily()) {
        const RecordType& kind = ChooseType(elementType);
        ReadFields(kind, MakeBoxed(elementType, kind, element));
      } else {
        ReadFields(elementType, element);
      }
      in_.LeaveBlock(outer);
      element += stride;
    } while (in_.ReadListHeader(field.number));
  }

  // A new record of `type` in the box, which is one for records of `boxType`.
  char* MakeBoxed(const RecordType& boxType, const RecordType& type, char* box) {
    in_.Charge(type.size);
    void* record = type.create();
    FillBox(boxType, box, record);
    return static_cast<char*>(record);
  }

  const RecordType& ChooseType(const RecordType& type) const {
    return type.IsFamily() ? ChooseKind(type, in_) : type;
  }

  ProtoInput in_;
};

// Fields go out last to first, since ProtoOutput writes back to front.
class Writer {
 public:
  void WriteFields(const RecordType& type, const char* record) {
    if (type.base) {
      // The block's content goes out first and its header after, when the length is known: with a
      // size of 10 before and 25 now, the block has 15 bytes. The base's fields are written last
      // and so stand first in the finished data, where ChooseKind skips over them.
      const size_t before = out_.Size();
      WriteOwnFields(type, record);
      out_.CloseBlock(type.kindNumber, before);
    }
    WriteOwnFields(FamilyOf(type), record);
  }

  std::string_view Bytes() const { return out_.Bytes(); }

 private:
  void WriteOwnFields(const RecordType& type, const char* record) {
    // Starts one past the last field and steps back before each use, so a type without fields
    // writes nothing.
    for (const Field* field = type.fields.data() + type.fields.size();
         field != type.fields.data();) {
      --field;
      if (field->Is(Field::Repeated)) {
        const ListView list = ViewList(record + field->offset);
        // An empty list leaves no trace in the data, so reading won't touch that list.
        if (list.begin != list.end) WriteList(*field, record, list);
      } else {
        WriteField(*field, record);
      }
    }
  }

  template <class T, class Write>
  void WriteNumber(const Field& field, const char* record, Write write) {
    const T value = At<T>(record, field.offset);
    // The default is kept as raw bits, of which this takes as many bytes as the type has, four for
    // a float.
    T byDefault;
    std::memcpy(&byDefault, &field.defaultBits, sizeof byDefault);
    // Leaving out a default counts on a new record starting with it. A NaN differs from
    // everything, itself included, so it goes out even where it is the default.
    if (value != byDefault || field.Is(Field::Always)) write(value);
  }

  void WriteField(const Field& field, const char* record) {
    const uint32_t number = field.number;
    const auto plain = [&](auto value) { out_.Write(number, value); };
    // Zigzag turns 0, -1, 1, -2 into 0, 1, 2, 3, so small negative numbers stay short. Forms
    // written with WriteZ have to be read with the Z methods of the input, or the values come out
    // wrong.
    const auto zigzag = [&](auto value) { out_.WriteZ(number, value); };
    switch (field.form) {
      case Form::Int32:
        return WriteNumber<int32_t>(field, record, plain);
      case Form::SInt32:
        return WriteNumber<int32_t>(field, record, zigzag);
      case Form::UInt32:
      case Form::Enum:
        return WriteNumber<uint32_t>(field, record, plain);
      case Form::Int64:
        return WriteNumber<int64_t>(field, record, plain);
      case Form::SInt64:
        return WriteNumber<int64_t>(field, record, zigzag);
      case Form::UInt64:
        return WriteNumber<uint64_t>(field, record, plain);
      case Form::Bool:
        return WriteNumber<bool>(field, record, plain);
      case Form::Float:
        return WriteNumber<float>(field, record, plain);
      case Form::Double:
        return WriteNumber<double>(field, record, plain);
      case Form::String:
      case Form::Bytes: {
        const auto& text = At<std::string>(record, field.offset);
        // With Diff the measure is the field's default, so a text that was emptied is written
        // where the default isn't empty. Without Diff, any text that isn't empty is written, even
        // one that equals the default.
        const bool wanted = field.Is(Field::Diff) ? text != field.defaultText : !text.empty();
        if (wanted || field.Is(Field::Always)) out_.Write(number, std::string_view(text));
        return;
      }
      case Form::Record:
        // An empty box writes nothing. A record whose fields all have their defaults still gets a
        // block, which tells it from an absent one.
        if (const void* nested = BoxedRecord(record + field.offset)) {
          WriteBlock(number, KindOf(*field.record, nested), nested);
        }
        return;
      case Form::Base: {
        const size_t before = out_.Size();
        WriteOwnFields(*field.record, record);
        out_.CloseBlock(number, before);
        return;
      }
    }
  }

  template <class T, class Write>
  static void WriteNumbers(const ListView& list, Write write) {
    // For a list of 1, 2, 3 the calls are 3, 2, 1, which gives the list's order in the finished
    // data. Elements that equal a default are written too, since dropping one would shift the
    // rest.
    for (const char* element = list.end; element != list.begin;) {
      element -= sizeof(T);
      T value;
      std::memcpy(&value, element, sizeof value);
      write(value);
    }
  }

  void WriteList(const Field& field, const char* record, const ListView& list) {
    const uint32_t number = field.number;
    const auto plain = [&](auto value) { out_.Write(number, value); };
    const auto zigzag = [&](auto value) { out_.WriteZ(number, value); };
    switch (field.form) {
      case Form::Int32:
        return WriteNumbers<int32_t>(list, plain);
      case Form::SInt32:
        return WriteNumbers<int32_t>(list, zigzag);
      case Form::UInt32:
      case Form::Enum:
        return WriteNumbers<uint32_t>(list, plain);
      case Form::Int64:
        return WriteNumbers<int64_t>(list, plain);
      case Form::SInt64:
        return WriteNumbers<int64_t>(list, zigzag);
      case Form::UInt64:
        return WriteNumbers<uint64_t>(list, plain);
      case Form::Float:
        return WriteNumbers<float>(list, plain);
      case Form::Double:
        return WriteNumbers<double>(list, plain);
      case Form::String: {
        const auto& texts = At<std::vector<std::string>>(record, field.offset);
        // The test comes before the decrement takes effect in the body: two texts give 1, then 0,
        // and the unsigned index isn't used after wrapping round.
        for (size_t i = texts.size(); i-- > 0;) out_.Write(number, std::string_view(texts[i]));
        return;
      }
      case Form::Record:
        return WriteRecords(field, list);
      case Form::Bool:
      case Form::Bytes:
      case Form::Base:
        break;  // the schema compiler refuses lists of these
    }
  }

  void WriteRecords(const Field& field, const ListView& list) {
    const RecordType& type = *field.record;
    const size_t stride = StrideOf(type);
    for (const char* element = list.end; element != list.begin;) {
      element -= stride;
      if (!type.IsFamily()) {
        WriteBlock(field.number, type, element);
      } else if (const void* nested = BoxedRecord(element)) {
        WriteBlock(field.number, KindOf(type, nested), nested);
      } else {
        // An empty box still takes up an entry, so the elements around it keep their positions.
        out_.Write(field.number, std::string_view());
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

class Copier {
 public:
  static void* Copy(const RecordType& type, const void* record) {
    // Nested records come through here as well, so the copy is deep. The type must be the record's
    // actual kind: with the family's type alone, the fields of the kind would be lost.
    void* copy = type.create();
    CopyFields(type, static_cast<const char*>(record), static_cast<char*>(copy));
    return copy;
  }

  static void CopyFields(const RecordType& type, const char* from, char* to) {
    CopyOwnFields(type, from, to);
    if (type.base) CopyOwnFields(*type.base, from, to);
  }

 private:
  static void CopyOwnFields(const RecordType& type, const char* from, char* to) {
    for (const Field& field : type.fields) {
      if (field.form == Form::Base) {
        // The call handles the base's references along with its fields, at the same offsets in
        // both records.
        CopyOwnFields(*field.record, from, to);
      } else if (field.Is(Field::Repeated)) {
        CopyList(field, from + field.offset, to + field.offset);
      } else {
        CopyValue(field, from + field.offset, to + field.offset);
      }
    }
    // Targets aren't owned, so just the pointers are copied. The copy refers to the same records
    // as the original, which therefore have to outlive it. This holds for a copied database too:
    // its references point where the original's did until it is linked itself.
    for (const Reference& reference : type.references) {
      const char* targets = from + reference.targetOffset;
      if (reference.fillTargets) {
        const ListView list = ViewList(targets);
        CopyPlain(list, reference.fillTargets(to + reference.targetOffset,
                                              list.Size(sizeof(const void*))));
      } else {
        std::memcpy(to + reference.targetOffset, targets, sizeof(const void*));
      }
    }
  }

  static void CopyValue(const Field& field, const char* from, char* to) {
    switch (field.form) {
      case Form::String:
      case Form::Bytes:
        At<std::string>(to, 0) = At<std::string>(from, 0);
        return;
      case Form::Record:
        if (const void* nested = BoxedRecord(from)) {
          FillBox(*field.record, to, Copy(KindOf(*field.record, nested), nested));
        }
        return;
      default:
        std::memcpy(to, from, PlainSize(field.form));
    }
  }

  static void CopyList(const Field& field, const char* from, char* to) {
    const ListView list = ViewList(from);
    if (list.begin == list.end) return;
    switch (field.form) {
      case Form::String:
        At<std::vector<std::string>>(to, 0) = At<std::vector<std::string>>(from, 0);
        return;
      case Form::Enum:
        return CopyPlain(list, field.enumType->fillList(to, list.Size(sizeof(uint32_t))));
      case Form::Record: {
        const RecordType& type = *field.record;
        const size_t stride = StrideOf(type);
        char* element = static_cast<char*>(type.fillList(to, list.Size(stride)));
        for (const char* next = list.begin; next != list.end; next += stride, element += stride) {
          if (!type.IsFamily()) {
            // fillList has already made these elements in place, so their fields are copied over
            // instead of creating a record.
            CopyFields(type, next, element);
          } else if (const void* nested = BoxedRecord(next)) {
            FillBox(type, element, Copy(type.kindOf(nested), nested));
          }
        }
        return;
      }
      // Grouped by width, since a copy moves bits whatever they mean: a double travels as the 64
      // bits it has. The default is left for integers of 32 bits.
      case Form::Int64:
      case Form::SInt64:
      case Form::UInt64:
      case Form::Double:
        At<std::vector<int64_t>>(to, 0) = At<std::vector<int64_t>>(from, 0);
        return;
      case Form::Float:
        At<std::vector<float>>(to, 0) = At<std::vector<float>>(from, 0);
        return;
      default:
        At<std::vector<int32_t>>(to, 0) = At<std::vector<int32_t>>(from, 0);
    }
  }

  static void CopyPlain(const ListView& list, void* to) {
    // The data pointer of an empty vector may be null, which memcpy doesn't allow even for zero
    // bytes.
    if (list.begin != list.end) std::memcpy(to, list.begin, list.Size(1));
  }
};

class Linker {
 public:
  explicit Linker(const VeskelRoot& root) : root_(root) {}

  void LinkFields(const RecordType& type, char* record) {
    // Indexes come before references: records of a database may refer to others in the same one,
    // and those lookups need its index filled.
    for (const Table& table : type.tables) BuildIndex(table, record);
    LinkOwnFields(type, record);
    if (type.base) LinkOwnFields(*type.base, record);
  }

 private:
  static void BuildIndex(const Table& table, char* database) {
    const RecordType& type = *table.list->record;
    const ListView list = ViewList(database + table.list->offset);
    const size_t stride = StrideOf(type);
    auto& index = At<IdIndex>(database, table.indexOffset);
    // Empty boxes are counted but not added, so the count is an upper bound, which is what the
    // index needs.
    index.Reset(list.Size(stride));
    for (char* element = list.begin; element != list.end; element += stride) {
      const char* record =
          type.IsFamily() ? static_cast<const char*>(BoxedRecord(element)) : element;
      // The index keeps a view of the id text and a pointer to the record. Growing the list or
      // changing an id afterwards calls for linking again.
      if (record) index.Add(At<std::string>(record, type.idOffset), record);
    }
  }

  void LinkOwnFields(const RecordType& type, char* record) {
    for (const Reference& reference : type.references) Resolve(type, reference, record);
    for (const Field& field : type.fields) {
      // A field without the flag is passed over with all that lies below it, so the flag has to be
      // set on each field along the way to a reference.
      if (!field.Is(Field::Links)) continue;
      if (field.form == Form::Base) {
        LinkOwnFields(*field.record, record);
      } else if (field.Is(Field::Repeated)) {
        LinkRecords(field, record);
      } else if (void* nested = BoxedRecord(record + field.offset)) {
        LinkNested(*field.record, nested);
      }
    }
  }

  void LinkRecords(const Field& field, char* record) {
    const ListView list = ViewList(record + field.offset);
    const RecordType& type = *field.record;
    const size_t stride = StrideOf(type);
    for (char* element = list.begin; element != list.end; element += stride) {
      if (!type.IsFamily()) {
        LinkFields(type, element);
      } else if (void* nested = BoxedRecord(element)) {
        LinkNested(type, nested);
      }
    }
  }

  void LinkNested(const RecordType& type, void* record) {
    // A kind's references are listed with the kind, not with the family, so the type is taken from
    // the record itself.
    LinkFields(KindOf(type, record), static_cast<char*>(record));
  }

  void Resolve(const RecordType& type, const Reference& reference, char* record) {
    if (!reference.fillTargets) {
      const auto& id = At<std::string>(record, reference.idOffset);
      // An empty id means no reference and doesn't reach the database, so such a record can be
      // linked even where that database is absent.
      const void* target = id.empty() ? nullptr : Find(type, reference, id);
      std::memcpy(record + reference.targetOffset, &target, sizeof target);
      return;
    }
    const auto& ids = At<std::vector<std::string>>(record, reference.idOffset);
    char* target =
        static_cast<char*>(reference.fillTargets(record + reference.targetOffset, ids.size()));
    for (const std::string& id : ids) {
      // Unlike a single reference, a list has its empty ids looked up too. An unknown id leaves a
      // null in its place, so target 2 belongs to id 2 whatever happened to the ones before.
      const void* found = Find(type, reference, id);
      std::memcpy(target, &found, sizeof found);
      target += sizeof found;
    }
  }

  const void* Find(const RecordType& type, const Reference& reference, const std::string& id) {
    const void* database = root_.Find(*reference.database);
    // A missing database throws, while a missing record only gives null. The type's name is passed
    // along for this message alone.
    if (!database) {
      throw NoTableError(fmt::format("Database '{}' not found, needed by {}",
                                     reference.database->name, type.name));
    }
    const Table& table = reference.database->tables[reference.table];
    // The database must have been linked before: an index that was never built answers each lookup
    // with null.
    return At<IdIndex>(static_cast<const char*>(database), table.indexOffset).Find(id);
  }

  const VeskelRoot& root_;
};

using Json = nlohmann::ordered_json;

class JsonWriter {
 public:
  static Json Write(const RecordType& type, const char* record) {
    Json json = Json::object();
    // Asking the family covers both a kind and a record of the base type itself; plain records get
    // no type name.
    if (FamilyOf(type).IsFamily()) json["_type"] = type.name;
    // JSON is built front to back and keeps the order of insertion, so here the base's fields are
    // put in first, in contrast to Writer.
    if (type.base) WriteOwnFields(*type.base, record, json);
    WriteOwnFields(type, record, json);
    return json;
  }

 private:
  static void WriteOwnFields(const RecordType& type, const char* record, Json& json) {
    for (const Field& field : type.fields) {
      // This check stands before the forks so that it covers lists and nested records as well as
      // single values. A new branch belongs below it.
      if (field.Is(Field::Secret)) continue;
      if (field.form == Form::Base) {
        // The base's fields go into the same object, not into a nested one.
        WriteOwnFields(*field.record, record, json);
      } else if (field.Is(Field::Repeated)) {
        if (Json list = WriteList(field, record); !list.empty()) {
          json[std::string(field.name)] = std::move(list);
        }
      } else if (Json value = WriteValue(field, record + field.offset); !value.is_null()) {
        json[std::string(field.name)] = std::move(value);
      }
    }
  }

  static Json WriteList(const Field& field, const char* record) {
    Json json = Json::array();
    const ListView list = ViewList(record + field.offset);
    // Plain records lie in the list itself and are as wide as their type. For a family PlainSize
    // gives the 8 bytes of the pointer, and strings need a size of their own.
    const bool inPlace = field.form == Form::Record && !field.record->IsFamily();
    const size_t stride = inPlace                      ? field.record->size
                          : field.form == Form::String ? sizeof(std::string)
                                                       : PlainSize(field.form);
    for (const char* element = list.begin; element != list.end; element += stride) {
      // An element in place has no box to follow, so it is written directly. An empty box becomes
      // null and keeps its position, and defaults aren't left out of a list.
      json.push_back(inPlace ? Write(*field.record, element) : WriteElement(field, element));
    }
    return json;
  }

  // Null for a value that equals its default.
  static Json WriteValue(const Field& field, const char* value) {
    switch (field.form) {
      case Form::String:
      case Form::Bytes:
        if (At<std::string>(value, 0) == field.defaultText) return nullptr;
        break;
      case Form::Record:
        if (!BoxedRecord(value)) return nullptr;
        break;
      default:
        // Compares bits, not values: -0.0 is shown where the default is 0.0, and a NaN with the
        // default's very bits is left out. Writer decides both the other way.
        if (std::memcmp(value, &field.defaultBits, PlainSize(field.form)) == 0) return nullptr;
    }
    return WriteElement(field, value);
  }

  static Json WriteElement(const Field& field, const char* value) {
    switch (field.form) {
      case Form::Int32:
      case Form::SInt32:
        return At<int32_t>(value, 0);
      case Form::UInt32:
        return At<uint32_t>(value, 0);
      case Form::Int64:
      case Form::SInt64:
        return At<int64_t>(value, 0);
      case Form::UInt64:
        return At<uint64_t>(value, 0);
      case Form::Bool:
        return At<bool>(value, 0);
      case Form::Float: {
        // The shortest text that gives this float back, not the digits of a double.
        const std::string text = fmt::format("{}", At<float>(value, 0));
        // 0.1f becomes 0.1 and not 0.10000000149011612. Infinity and NaN have no form as JSON
        // numbers, and parsing them would throw, so they stay text.
        return std::isfinite(At<float>(value, 0)) ? Json::parse(text) : Json(text);
      }
      case Form::Double:
        // The library dumps an infinite double or a NaN as null.
        return At<double>(value, 0);
      case Form::Enum: {
        uint32_t number;
        std::memcpy(&number, value, sizeof number);
        const std::string_view name = field.enumType->NameOf(number);
        // A number that the schema has no name for is shown as it is, so it isn't lost.
        return name.empty() ? Json(number) : Json(name);
      }
      case Form::String:
        return At<std::string>(value, 0);
      case Form::Bytes:
        // Only the length is shown: 12 bytes of content give "12 bytes".
        return fmt::format("{} bytes", At<std::string>(value, 0).size());
      case Form::Record: {
        const void* nested = BoxedRecord(value);
        if (!nested) return nullptr;
        return Write(KindOf(*field.record, nested), static_cast<const char*>(nested));
      }
      case Form::Base:
        break;
    }
    return nullptr;
  }
};

}  // namespace

std::string_view EnumType::NameOf(uint32_t value) const {
  // A linear search, so the members may be in any order. Where two share a value the first one's
  // name is used, and an empty view means there is no name.
  const auto found = std::ranges::find(members, value, &Member::value);
  return found == members.end() ? std::string_view() : found->name;
}

const Field* RecordType::FindField(std::string_view fieldName) const {
  // The fields are sorted by number, not by name, hence the linear search. It looks at this type's
  // own fields and doesn't enter a base.
  const auto found = std::ranges::find(fields, fieldName, &Field::name);
  return found == fields.end() ? nullptr : &*found;
}

std::string WriteRecord(const RecordType& type, const void* record) {
  Writer writer;
  writer.WriteFields(type, static_cast<const char*>(record));
  // Bytes is a view of the writer's output, so it is copied into a string before the writer goes.
  return std::string(writer.Bytes());
}

void ReadRecord(const RecordType& type, void* record, std::string_view bytes, bool* truncated) {
  Reader reader(bytes);
  // The record must already be of this type, as reading fills it but can't change its kind. Pass a
  // new one unless old values may show through where the data has no field.
  reader.ReadFields(type, static_cast<char*>(record));
  // Known only after reading. Data that was cut off leaves the fields read so far in the record,
  // and it is up to the caller to reject it.
  if (truncated) *truncated = reader.Input().Truncated();
}

const RecordType& ChooseKind(const RecordType& family, std::string_view bytes) {
  // For a record at the top level the caller takes this step first, creates a record of the kind
  // returned and then reads the same bytes into it.
  return Reader::ChooseKind(family, ProtoInput(bytes));
}

void* CopyRecord(const RecordType& type, const void* record) {
  // The caller owns the copy.
  return Copier::Copy(type, record);
}

void LinkRecord(const RecordType& type, void* record, const VeskelRoot& root) {
  // Linking again is possible: indexes are reset and targets overwritten.
  Linker(root).LinkFields(type, static_cast<char*>(record));
}

std::string RecordToJson(const RecordType& type, const void* record) {
  // An indent of -1 puts everything on one line. Text that isn't valid UTF-8 gets replacement
  // characters, where the library's default would throw.
  return JsonWriter::Write(type, static_cast<const char*>(record))
      .dump(-1, ' ', false, Json::error_handler_t::replace);
}

}  // namespace veskel
