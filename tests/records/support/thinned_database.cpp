#include "records/support/thinned_database.h"

#include <algorithm>
#include <random>
#include <set>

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

class HoleCutter {
 public:
  HoleCutter(uint32_t seed, const Holes& holes) : random_(seed), holes_(holes) {}

  std::string CutDatabase(const RecordType& type, std::string_view bytes) {
    std::set<uint32_t> missing;
    for (const Field& table : TablesOf(type)) {
      if (OneIn(holes_.tables)) missing.insert(table.number);
    }
    return CutFields(type, bytes, missing);
  }

 private:
  bool OneIn(uint32_t count) { return count > 0 && random_() % count == 0; }

  // The fields of `part` as they stand in one block, and the block of a kind that follows them.
  std::string CutFields(const RecordType& part, std::string_view bytes,
                        const std::set<uint32_t>& missing = {}) {
    std::string kept;
    ProtoInput in(bytes);
    for (const char* start = in.Position(); const uint32_t number = in.ReadFieldHeader();
         start = in.Position()) {
      const Field* field = FindField(part, number);
      const RecordType* nested = field ? field->record : KindOf(part, number);
      const bool stays =
          !field || field->Is(Field::Always) || field->form == Form::Base || field->name == "id";
      if (missing.contains(number) || (!stays && OneIn(nested ? holes_.records : holes_.fields))) {
        in.Skip();
      } else if (nested) {
        // A record's own type may be a kind: then the fields of its family come first.
        const bool wholeRecord = field && field->form == Form::Record && nested->base;
        veskel::ProtoOutput block;
        block.Write(number, CutFields(wholeRecord ? *nested->base : *nested, in.ReadBytes()));
        kept += block.GetBytes();
      } else {
        in.Skip();
        kept.append(start, in.Position());
      }
    }
    return kept;
  }

  static const RecordType* KindOf(const RecordType& family, uint32_t number) {
    const auto found = std::ranges::find(family.kinds, number, &RecordType::kindNumber);
    return found == family.kinds.end() ? nullptr : *found;
  }

  std::mt19937 random_;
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
    if (number == table.number && (gap == Gap::WholeTable || ++entries % 2 == 0)) continue;
    kept.append(start, in.Position());
  }
  return kept;
}

std::string WithHoles(const RecordType& database, std::string_view bytes, uint32_t seed,
                      const Holes& holes) {
  return HoleCutter(seed, holes).CutDatabase(database, bytes);
}

}  // namespace vorn
