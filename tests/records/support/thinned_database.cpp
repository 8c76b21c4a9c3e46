/*
 * Takes tables, records or fields out of an encoded database by walking its wire format: the bytes
 * of what stays are copied, those of what goes are passed over. Two of the functions look at the
 * top level only, while the hole cutter also goes down into nested records and has to write their
 * blocks anew. Its choices come from a hash of the seed and the path to a field, so they hold no
 * state and do not depend on the order of the walk.
 */
#include "records/support/thinned_database.h"

#include <algorithm>
#include <map>
#include <set>
#include <utility>

#include "foundation/codec/proto_input.h"
#include "foundation/codec/proto_output.h"

namespace vorn {
namespace {

using veskel::Field;
using veskel::Form;
using veskel::ProtoInput;
using veskel::RecordType;

const Field* FindField(const RecordType& type, uint32_t number) {
  const auto found = std::ranges::find(type.fields, number, &Field::number);
  return found == type.fields.end() ? nullptr : &*found;
}

// A record of a kind has its id among the fields of its family, so the numbers are looked up in
// the base type where there is one. The first text field named "id" decides; a record without one
// does not match.
bool HasId(const RecordType& type, std::string_view bytes, std::string_view id) {
  const RecordType& withId = type.base ? *type.base : type;
  ProtoInput in(bytes);
  while (const uint32_t number = in.ReadFieldHeader()) {
    const Field* field = FindField(withId, number);
    if (field && field->name == "id" && field->form == Form::String) return in.ReadBytes() == id;
    in.Skip();
  }
  return false;
}

// Chance goes by the name of a thing: the numbers of the fields that lead to it, each with the
// record's id or else its place. So an edit of the database moves no hole elsewhere.
class HoleCutter {
 public:
  HoleCutter(uint32_t seed, const Holes& holes) : seed_(seed), holes_(holes) {}

  std::string CutDatabase(const RecordType& type, std::string_view bytes) const {
    std::set<uint32_t> missing;
    // Tables are chosen before the walk, by name alone, because the entries of a list come as
    // separate fields with the same number and must all go together.
    for (const Field& table : TablesOf(type)) {
      if (OneIn(holes_.tables, table.name)) missing.insert(table.number);
    }
    return CutFields(type, bytes, "", missing);
  }

 private:
  // The same seed and name give the same answer. The shifts after the loop bring the high bits
  // down to the low ones, so that names differing in their last letter only still get unlike
  // remainders. A count of 1 hits every name; 0 hits none, and is tested first so that nothing is
  // divided by it.
  bool OneIn(uint32_t count, std::string_view name) const {
    uint32_t hash = seed_ * 0x9e3779b9u;
    for (const char letter : name) hash = (hash ^ static_cast<uint8_t>(letter)) * 0x01000193u;
    hash = (hash ^ (hash >> 16)) * 0x85ebca6bu;
    hash = (hash ^ (hash >> 13)) * 0xc2b2ae35u;
    return count > 0 && (hash ^ (hash >> 16)) % count == 0;
  }

  // The fields of `part` as they stand in one block, and the block of a kind that follows them.
  std::string CutFields(const RecordType& part, std::string_view bytes, const std::string& path,
                        const std::set<uint32_t>& missing = {}) const {
    std::string kept;
    // Counts how often each number has come so far, dropped entries included: the second entry of
    // field 4 without an id gets the name "/4:1".
    std::map<uint32_t, int> places;
    ProtoInput in(bytes);
    // `start` is taken before the header is read, so that a copy from there holds both header and
    // value. It moves on after every field, also after one that is left out.
    for (const char* start = in.Position(); const uint32_t number = in.ReadFieldHeader();
         start = in.Position()) {
      const Field* field = FindField(part, number);
      // A number that is not among the fields may be the block of a kind, which has a record type
      // of its own to go on with.
      const RecordType* nested = field ? field->record : KindOf(part, number);
      // A record's own type may be a kind: then the fields of its family come first.
      if (nested && field && field->form == Form::Record && nested->base) nested = nested->base;
      std::string which = std::to_string(places[number]++);
      if (nested) {
        // The id is read through a copy, so `in` still stands before the block and can skip or
        // read it below.
        ProtoInput ahead = in;
        if (std::string id = IdOf(*nested, ahead.ReadBytes()); !id.empty()) which = std::move(id);
      }
      const std::string name = path + "/" + std::to_string(number) + ":" + which;
      // Without a field there is either a kind's block or an unknown number. Neither is dropped
      // here, but a kind's block is still gone through, so its own fields can go.
      const bool stays =
          !field || field->Is(Field::Always) || field->form == Form::Base || field->name == "id";
      if (missing.contains(number) ||
          (!stays && OneIn(nested ? holes_.records : holes_.fields, name))) {
        in.Skip();
      } else if (nested) {
        veskel::ProtoOutput block;
        // The cut block may be shorter than before, so its old header and length cannot be copied
        // with it.
        block.Write(number, CutFields(*nested, in.ReadBytes(), name));
        kept += block.GetBytes();
      } else {
        in.Skip();
        kept.append(start, in.Position());
      }
    }
    return kept;
  }

  static std::string IdOf(const RecordType& type, std::string_view bytes) {
    ProtoInput in(bytes);
    for (const char* start = in.Position(); const uint32_t number = in.ReadFieldHeader();
         start = in.Position()) {
      const Field* field = FindField(type, number);
      in.Skip();
      // The id is used just as part of a name, so its raw bytes, header included, do for text and
      // number alike.
      if (field && field->name == "id") return {start, in.Position()};  // text or number
    }
    return {};
  }

  static const RecordType* KindOf(const RecordType& family, uint32_t number) {
    const auto found = std::ranges::find(family.kinds, number, &RecordType::kindNumber);
    return found == family.kinds.end() ? nullptr : *found;
  }

  const uint32_t seed_;
  // A reference, so the holes must outlive the cutter. WithHoles makes and uses it within one
  // expression, while its argument still lives.
  const Holes& holes_;
};

}  // namespace

std::vector<Field> TablesOf(const RecordType& database) {
  std::vector<Field> tables;
  std::ranges::copy_if(database.fields, std::back_inserter(tables),
                       [](const Field& field) { return field.Is(Field::Repeated); });
  return tables;
}

std::string WithoutTable(std::string_view bytes, const Field& table, Gap gap) {
  std::string kept;
  ProtoInput in(bytes);
  size_t entries = 0;
  for (const char* start = in.Position(); const uint32_t number = in.ReadFieldHeader();
       start = in.Position()) {
    in.Skip();
    // The count rises only at entries of this table. Of five entries the second and fourth go, and
    // the first, third and fifth stay.
    if (number == table.number && (gap == Gap::WholeTable || ++entries % 2 == 0)) continue;
    kept.append(start, in.Position());
  }
  return kept;
}

std::string WithoutRecord(const RecordType& database, std::string_view bytes, std::string_view id) {
  std::string kept;
  ProtoInput in(bytes);
  for (const char* start = in.Position(); const uint32_t number = in.ReadFieldHeader();
       start = in.Position()) {
    const Field* field = FindField(database, number);
    if (field && field->record && HasId(*field->record, in.ReadBytes(), id)) continue;
    // A record's bytes were already read by the test for its id, so only the other fields are
    // still to be skipped. Skipping here as well would swallow the next field.
    if (!field || !field->record) in.Skip();
    kept.append(start, in.Position());
  }
  return kept;
}

std::string WithHoles(const RecordType& database, std::string_view bytes, uint32_t seed,
                      const Holes& holes) {
  return HoleCutter(seed, holes).CutDatabase(database, bytes);
}

}  // namespace vorn
