// A made-up game config of some 20 MB, always the same.
#pragma once

#include <fmt/format.h>

#include <random>
#include <string>
#include <string_view>

#include "foundation/codec/proto_output.h"
#include "records/config/game.h"

namespace bench {

using veskel::Field;
using veskel::Form;
using veskel::RecordType;
using vorn::config::GameConfig;

// Makes up the bytes of a config by the tables of its types. As in real data, most fields are at
// their defaults, texts are ids or short words, and references find their record.
class ConfigWriter {
 public:
  // Goes backwards throughout: last field first, highest row first, and a record's contents before
  // the CloseBlock that gives them their number. The random draws follow this order, so changing a
  // loop changes the whole config.
  std::string Write() {
    const auto& fields = GameConfig::kType.fields;
    for (size_t i = fields.size(); i-- > 0;) {
      if (fields[i].form != Form::Record) continue;
      for (uint32_t row = fields[i].Is(Field::Repeated) ? RowsOf(i) : 1; row-- > 0;) {
        // Set before WriteRecord, which uses it as the id of the record at depth 0.
        id_ = IdOf(fields[i].name, row);
        WriteRecord(fields[i].number, *fields[i].record, 0);
      }
    }
    return out_.GetBytes();
  }

 private:
  // A few tables have most of the records.
  static uint32_t RowsOf(size_t table) { return table % 6 == 0 ? 8000 : 600; }

  // The same table and row always give the same id, so TextOf can refer to a record without
  // looking it up. Row 6 of a table "troops" takes word 6 % 4 = 2 and becomes "troops_storm_06".
  static std::string IdOf(std::string_view table, uint32_t row) {
    static constexpr const char* kWords[] = {"scout", "heavy_guard", "storm", "northern_harbour"};
    return fmt::format("{}_{}_{:02}", table, kWords[row % 4], row);
  }

  // A few fields are set in nearly every record, the others in few.
  bool IsSet(const Field& field) {
    // Chosen by the field number's remainder: numbers 4 and 8 are set in about 95 of 100 records,
    // 1 and 5 in 30, 2 and 6 in 5, 3 and 7 in 2.
    static constexpr uint32_t kPercent[] = {95, 30, 5, 2};
    return random_() % 100 < kPercent[field.number % 4];
  }

  // For a family, one of its kinds is drawn and its fields are closed into a block under the
  // kind's number. The family's own fields follow, and the outer block, which starts at the same
  // `before`, encloses both.
  void WriteRecord(uint32_t number, const RecordType& type, int depth) {
    const size_t before = out_.Size();
    if (type.IsFamily()) {
      const RecordType& kind = *type.kinds[random_() % type.kinds.size()];
      WriteFields(kind, depth);
      out_.CloseBlock(kind.kindNumber, before);
    }
    WriteFields(type, depth);
    out_.CloseBlock(number, before);
  }

  // A base belongs to the same record, so it is written without a draw and keeps the depth. Ids
  // are written without a draw as well. Record fields are left out at depth 3, which ends the
  // recursion even where a type holds itself.
  void WriteFields(const RecordType& type, int depth) {
    for (size_t i = type.fields.size(); i-- > 0;) {
      const Field& field = type.fields[i];
      if (field.form == Form::Base) {
        const size_t before = out_.Size();
        WriteFields(*field.record, depth);
        out_.CloseBlock(field.number, before);
      } else if (field.offset == type.idOffset) {
        out_.Write(field.number, depth == 0 ? id_ : std::string_view("part"));
      } else if (IsSet(field) && !(field.form == Form::Record && depth == 3)) {
        for (uint32_t n = field.Is(Field::Repeated) ? 1 + random_() % 4 : 1; n > 0; --n) {
          WriteValue(type, field, depth);
        }
      }
    }
  }

  void WriteValue(const RecordType& type, const Field& field, int depth) {
    switch (field.form) {
      case Form::SInt32:
        return out_.WriteZ(field.number, static_cast<int32_t>(random_() % 2000));
      case Form::Float:
        return out_.Write(field.number, static_cast<float>(random_() % 200 + 1) / 4);
      case Form::Bool:
        // The opposite of the field's default, so that a field drawn as set really departs from
        // it.
        return out_.Write(field.number, field.defaultBits == 0);
      case Form::Enum:
        return out_.Write(field.number, field.enumType->members.back().value);
      case Form::Record:
        return WriteRecord(field.number, *field.record, depth + 1);
      case Form::String:
        return out_.Write(field.number, TextOf(type, field));
      default:
        return out_.Write(field.number, static_cast<uint32_t>(random_() % 2000 + 1));
    }
  }

  std::string TextOf(const RecordType& type, const Field& field) {
    for (const veskel::Reference& reference : type.references) {
      if (reference.idOffset != field.offset || reference.database != &GameConfig::kType) continue;
      // 600 is the smaller of the two counts in RowsOf, so the row drawn also lies within the
      // tables of 8000. The two numbers have to change together.
      return IdOf(GameConfig::kType.tables[reference.table].list->name, random_() % 600);
    }
    return fmt::format("{}_{}", field.name, random_() % 100);
  }

  veskel::ProtoOutput out_;
  // Default-seeded, so each new writer draws the same numbers; a second Write on one writer would
  // go on from where the first stopped.
  std::minstd_rand random_;
  std::string id_;
};

}  // namespace bench
