// Every record type of the schema against Protocol Buffers: random records in protobuf's bytes go
// through our reader and writer, and protobuf must find in the result what the schema wants
// written.
#include "records/all_types.h"

#include <google/protobuf/compiler/importer.h>
#include <google/protobuf/dynamic_message.h>
#include <google/protobuf/unknown_field_set.h>
#include <google/protobuf/util/message_differencer.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <functional>
#include <memory>
#include <random>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <vector>

#include "records/record.h"
#include "source_tree.h"

namespace {

namespace pb = google::protobuf;
using pb::FieldDescriptor;
using pb::Message;

// The options of schema/veskel/options.proto.
constexpr int kAlways = 50001, kDiff = 50002, kBase = 50005;

// Whether a boolean option of the schema is set on the field. An option written out as false
// counts the same as a missing one.
bool Has(const FieldDescriptor* field, int option) {
  // The importer knows options only as the numbers and values that stand in the descriptor.
  const pb::FieldOptions& options = field->options();
  const pb::UnknownFieldSet& set = options.GetReflection()->GetUnknownFields(options);
  for (int i = 0; i < set.field_count(); ++i) {
    if (set.field(i).number() == option) return set.field(i).varint() != 0;
  }
  return false;
}

// Calls `use` for each record directly inside the message, those of lists and kinds included;
// callers go deeper by calling it again. ListFields names only fields that are present, so `use`
// never gets protobuf's shared default instance. KeepWhatIsWritten relies on this when it changes
// what it is given.
template <class Use>
void ForEachNested(const Message& message, Use use) {
  const pb::Reflection& access = *message.GetReflection();
  std::vector<const FieldDescriptor*> present;
  access.ListFields(message, &present);
  for (const FieldDescriptor* field : present) {
    if (!field->message_type()) continue;
    if (!field->is_repeated()) use(access.GetMessage(message, field), field);
    // FieldSize may be asked of repeated fields only, so the condition tests for that first.
    for (int i = 0; field->is_repeated() && i < access.FieldSize(message, field); ++i) {
      use(access.GetRepeatedMessage(message, field, i), field);
    }
  }
}

// The descriptor gives an enum's default as a member, not as a number. As this is a free function
// among member functions, callers use std::invoke for the default.
int DefaultMember(const FieldDescriptor* field) {
  return field->default_value_enum()->number();
}

// Calls `use` with protobuf's accessors for the field's type; texts are no numbers, nor are
// records.
template <class Use>
auto WithAccess(const FieldDescriptor* field, Use use) {
  using R = pb::Reflection;
  using F = FieldDescriptor;
  // The order is get, set, add, default. `use` is compiled for each of these types and must return
  // the same type for all, as the result is deduced. Enums go through the accessors that take
  // plain ints.
  switch (field->cpp_type()) {
    case F::CPPTYPE_INT32:
      return use(&R::GetInt32, &R::SetInt32, &R::AddInt32, &F::default_value_int32);
    case F::CPPTYPE_UINT32:
      return use(&R::GetUInt32, &R::SetUInt32, &R::AddUInt32, &F::default_value_uint32);
    case F::CPPTYPE_INT64:
      return use(&R::GetInt64, &R::SetInt64, &R::AddInt64, &F::default_value_int64);
    case F::CPPTYPE_UINT64:
      return use(&R::GetUInt64, &R::SetUInt64, &R::AddUInt64, &F::default_value_uint64);
    case F::CPPTYPE_FLOAT:
      return use(&R::GetFloat, &R::SetFloat, &R::AddFloat, &F::default_value_float);
    case F::CPPTYPE_DOUBLE:
      return use(&R::GetDouble, &R::SetDouble, &R::AddDouble, &F::default_value_double);
    case F::CPPTYPE_BOOL:
      return use(&R::GetBool, &R::SetBool, &R::AddBool, &F::default_value_bool);
    case F::CPPTYPE_ENUM:
      return use(&R::GetEnumValue, &R::SetEnumValue, &R::AddEnumValue, &DefaultMember);
    default:
      throw std::logic_error(field->full_name() + " is no number");
  }
}

// Makes an error in the schema a failure of the test. Protobuf counts lines from zero, hence the 1
// added.
class Errors : public pb::compiler::MultiFileErrorCollector {
  void AddError(const std::string& file, int line, int, const std::string& message) override {
    ADD_FAILURE() << file << ":" << line + 1 << ": " << message;
  }
};

// Loads the whole schema at run time and makes messages for it. The descriptors and the messages'
// prototypes belong to this object, so it must outlive every message from New.
class Schema {
 public:
  Schema() : importer_(&tree_, &errors_) {
    const std::filesystem::path folder = vorn::SourceTree() / "schema";
    // Both folders are mapped to the same root and searched in this order: first our schema, then
    // protobuf's own files, which the schema may import.
    tree_.MapPath("", folder);
    tree_.MapPath("", vorn::ProtobufIncludes());
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
      if (entry.path().extension() != ".proto") continue;
      // The importer wants the path below the mapped root, with forward slashes on every platform.
      importer_.Import(entry.path().lexically_relative(folder).generic_string());
    }
  }

  // Null if the schema has no such message; Agrees reports that.
  const pb::Descriptor* Find(const veskel::RecordType& type) const {
    return importer_.pool()->FindMessageTypeByName(std::string(type.package) + "." +
                                                   std::string(type.name));
  }

  // The kinds of a family are extensions of its message. The pool can list only those in files
  // already loaded, which is why the constructor imports them all.
  std::vector<const FieldDescriptor*> KindsOf(const pb::Descriptor* record) const {
    std::vector<const FieldDescriptor*> kinds;
    importer_.pool()->FindAllExtensions(record, &kinds);
    return kinds;
  }

  std::unique_ptr<Message> New(const pb::Descriptor* record) {
    return std::unique_ptr<Message>(factory_.GetPrototype(record)->New());
  }

 private:
  // The importer holds pointers to the two members above it, so they must be built before it and
  // destroyed after it.
  pb::compiler::DiskSourceTree tree_;
  Errors errors_;
  pb::compiler::Importer importer_;
  pb::DynamicMessageFactory factory_;
};

// Fills messages with random values of every size, among them many defaults and many absences.
class Filler {
 public:
  // All randomness comes from the seed, so a type and a seed from a failure's trace are enough to
  // get the same record again.
  Filler(const Schema& schema, uint32_t seed) : schema_(schema), random_(seed) {}

  void Fill(Message& message, int depth = 0) {
    const pb::Descriptor* record = message.GetDescriptor();
    // The large ones hold everything else: a part of their fields at a time is enough.
    const uint32_t sparse = record->field_count() > 60 && depth == 0 ? 4 : 2;
    for (int i = 0; i < record->field_count(); ++i) {
      const FieldDescriptor* field = record->field(i);
      // The block of a base is filled always and at any depth. KeepWhatIsWritten neither adds nor
      // drops nested records, so a base left absent here would be missing from the comparison too.
      if (Has(field, kBase)) {
        FillNested(message, field, depth);
      } else if (Draw(sparse) == 0) {
        FillField(message, field, depth);
      }
    }
    const auto kinds = schema_.KindsOf(record);
    // A record gets one kind at most, and in one of five cases none, so plain records of a family
    // are covered as well.
    if (!kinds.empty() && Draw(5) != 0) {
      FillNested(message, kinds[Draw(static_cast<uint32_t>(kinds.size()))], depth);
    }
  }

  // MutableMessage makes the field present even if Fill then draws nothing, so empty nested
  // records occur too.
  void FillNested(Message& message, const FieldDescriptor* field, int depth) {
    Fill(*message.GetReflection()->MutableMessage(&message, field), depth + 1);
  }

 private:
  // Takes the upper half of the 64 bits. `below` must not be zero, so callers rule out empty
  // choices first.
  uint32_t Draw(uint32_t below) { return static_cast<uint32_t>(random_() >> 32) % below; }

  // Of any size, often small; negative ones too.
  template <class Number>
  Number DrawNumber(const FieldDescriptor* field) {
    // Goes through the list of members, since their numbers may have gaps.
    if (const pb::EnumDescriptor* type = field->enum_type()) {
      return static_cast<Number>(
          type->value(static_cast<int>(Draw(type->value_count())))->number());
    }
    // The random shift makes short numbers as likely as long ones: a shift of 60 leaves at most
    // 15. It never reaches 64, which would be undefined for this width.
    const uint64_t bits = random_() >> Draw(64);
    if constexpr (std::is_floating_point_v<Number>) {
      // Eighths give fractions, 20 becoming 2.5. Built from an integer, the value can't be NaN,
      // which would differ even from itself in the comparison.
      return static_cast<Number>(static_cast<int64_t>(bits)) / 8;
    } else {
      // Flipping the bits of a small number gives a small negative one: 5 becomes -6 in a signed
      // type and a huge number in an unsigned one.
      return static_cast<Number>(Draw(4) == 0 ? ~bits : bits);
    }
  }

  std::string DrawText(const FieldDescriptor* field) {
    // An empty text would come back as the default.
    std::string text(field->has_default_value() ? "x" : "");
    // Characters of one, two, three and four bytes in UTF-8.
    static const char* const pieces[] = {"a", "troop_", "\u00C4rger", "\u20AC", "\U0001F600"};
    for (uint32_t i = Draw(8); i > 0; --i) text += pieces[Draw(5)];
    // This byte occurs in no UTF-8 text, so only fields of raw bytes may get it.
    if (field->type() == FieldDescriptor::TYPE_BYTES) text += "\xFF";
    return text;
  }

  void FillField(Message& message, const FieldDescriptor* field, int depth) {
    // Types can hold records of their own type, so without a limit the filling might not end.
    // Records at depth 0 to 2 get nested ones; deeper down only bases and kinds are added.
    if (field->message_type() && depth > 2) return;
    const pb::Reflection& access = *message.GetReflection();
    // Lists get up to three elements. For other fields the loop doesn't run.
    for (uint32_t i = field->is_repeated() ? Draw(4) : 0; i > 0; --i) {
      if (field->message_type()) {
        Fill(*access.AddMessage(&message, field), depth + 1);
      } else if (field->cpp_type() == FieldDescriptor::CPPTYPE_STRING) {
        access.AddString(&message, field, DrawText(field));
      } else {
        // The type of the default tells which number to draw; for enums that is int, and
        // DrawNumber picks a member.
        WithAccess(field, [&](auto, auto, auto add, auto byDefault) {
          using Number = decltype(std::invoke(byDefault, field));
          (access.*add)(&message, field, DrawNumber<Number>(field));
        });
      }
    }
    if (field->is_repeated()) return;
    if (field->message_type()) {
      FillNested(message, field, depth);
    } else if (field->cpp_type() == FieldDescriptor::CPPTYPE_STRING) {
      // One time in four the default is set outright: present in the bytes, yet equal to what an
      // absent field means.
      access.SetString(&message, field,
                       Draw(4) == 0 ? field->default_value_string() : DrawText(field));
    } else {
      WithAccess(field, [&](auto, auto set, auto, auto byDefault) {
        const auto value = std::invoke(byDefault, field);
        (access.*set)(&message, field,
                      Draw(4) == 0 ? value : DrawNumber<std::decay_t<decltype(value)>>(field));
      });
    }
  }

  const Schema& schema_;
  std::mt19937_64 random_;
};

// Makes present the fields that our writer has to write, and no others.
void KeepWhatIsWritten(Message& message) {
  const pb::Reflection& access = *message.GetReflection();
  for (int i = 0; i < message.GetDescriptor()->field_count(); ++i) {
    const FieldDescriptor* field = message.GetDescriptor()->field(i);
    // Lists and nested records stay as they are; the latter are treated at the end, each by
    // itself.
    if (field->is_repeated() || field->message_type()) continue;
    bool differs;
    if (field->cpp_type() == FieldDescriptor::CPPTYPE_STRING) {
      const std::string text = access.GetString(message, field);
      // Without the option a text is written unless it is empty, even if it equals its default.
      // With it, the default is what is left out, and an empty text is written when the default is
      // another.
      differs = Has(field, kDiff) ? text != field->default_value_string() : !text.empty();
      // Setting the value just read makes an absent field present with its default, as a field
      // that is always written needs. The others are cleared again below.
      access.SetString(&message, field, text);
    } else {
      differs = WithAccess(field, [&](auto get, auto set, auto, auto byDefault) {
        const auto value = (access.*get)(message, field);
        (access.*set)(&message, field, value);
        return value != std::invoke(byDefault, field);
      });
    }
    if (!differs && !Has(field, kAlways)) access.ClearField(&message, field);
  }
  // The cast is sound because the nested records belong to `message`, which may be changed.
  ForEachNested(message, [](const Message& nested, const FieldDescriptor*) {
    KeepWhatIsWritten(const_cast<Message&>(nested));
  });
}

// Whether a message holds a kind of a family: protobuf orders those fields by number, we don't.
bool HoldsKinds(const Message& message) {
  bool found = false;
  ForEachNested(message, [&](const Message& nested, const FieldDescriptor* field) {
    // An extension is a kind directly in this message; the recursion finds those further down.
    found = found || field->is_extension() || HoldsKinds(nested);
  });
  return found;
}

// The record is known only by its type description, so the deleter needs the type too. It frees
// the record even when reading throws.
std::string ReadAndWrite(const veskel::RecordType& type, const std::string& bytes) {
  const auto destroy = [&](void* record) { veskel::DestroyRecord(type, record); };
  const std::unique_ptr<void, decltype(destroy)> record(veskel::CreateRecord(type), destroy);
  veskel::ReadRecord(type, record.get(), bytes);
  return veskel::WriteRecord(type, record.get());
}

// False once a difference is reported.
bool Agrees(Schema& schema, const veskel::RecordType& type, uint32_t seed) {
  SCOPED_TRACE(std::string(type.name) + ", seed " + std::to_string(seed));
  // A kind travels as a record of its family that holds the kind's own fields.
  const veskel::RecordType& family = type.base ? *type.base : type;
  const pb::Descriptor* record = schema.Find(family);
  if (!record) {
    ADD_FAILURE() << "not in the schema";
    return false;
  }
  Filler filler(schema, seed);
  const std::unique_ptr<Message> wanted = schema.New(record);
  filler.Fill(*wanted);
  // Fill may have drawn some other kind. Each kind is cleared, and only the one under test is
  // filled again; for a type without a base none is left.
  for (const FieldDescriptor* kind : schema.KindsOf(record)) {
    wanted->GetReflection()->ClearField(wanted.get(), kind);
    if (type.base && kind->message_type()->name() == type.name) filler.FillNested(*wanted, kind, 0);
  }
  const std::string bytes = wanted->SerializeAsString();
  // The reader has only the bytes to tell the kind from, so they must lead back to the type under
  // test.
  EXPECT_EQ(veskel::ChooseKind(family, bytes).name, type.name);

  std::string ours;
  // If this throws, `ours` stays empty and the checks below still run and show what is missing.
  EXPECT_NO_THROW(ours = ReadAndWrite(type, bytes));
  const std::unique_ptr<Message> result = schema.New(record);
  EXPECT_TRUE(result->ParseFromString(ours));
  // Comes after the bytes were made: our reader has to see the defaults that were set outright,
  // while the comparison must not expect them back.
  KeepWhatIsWritten(*wanted);
  std::string difference;
  pb::util::MessageDifferencer differencer;
  // Has to be set before Compare, which fills the text as it goes.
  differencer.ReportDifferencesToString(&difference);
  const bool equal = differencer.Compare(*wanted, *result);
  EXPECT_TRUE(equal) << difference;
  // Compare looks at values only. The bytes also show a different order or encoding of fields.
  const bool sameBytes = HoldsKinds(*result) || ours == result->SerializeAsString();
  EXPECT_TRUE(sameBytes) << "protobuf writes it otherwise";
  return equal && sameBytes;
}

TEST(AllTypes, AgreeWithProtocolBuffers) {
  Schema schema;
  for (const veskel::RecordType* type : veskel::AllRecordTypes()) {
    // A type stops at its first failing seed, so that one fault isn't reported twenty times; the
    // other types still run.
    uint32_t seed = 0;
    while (seed < 20 && Agrees(schema, *type, seed)) ++seed;
  }
}

}  // namespace
