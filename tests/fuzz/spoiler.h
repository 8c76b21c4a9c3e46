// Makes one field of an encoded record go wrong, in a way that still decodes: flipped bytes seldom
// get as far as the code that uses the record.
#pragma once

#include <google/protobuf/unknown_field_set.h>

#include <algorithm>
#include <bit>
#include <cstdint>
#include <functional>
#include <limits>
#include <random>
#include <set>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "config/game_data.h"
#include "records/record.h"
#include "records/record_type.h"

namespace vorn {

using google::protobuf::UnknownField;
using google::protobuf::UnknownFieldSet;
using veskel::Form;
using veskel::RecordType;

// Those that a field of this name is likely to refer to, so that records come to form circles.
inline std::vector<std::string_view> IdsFor(const GameData& data, std::string_view fieldName) {
  // These two come first for each field, so the list is never empty and `OneOf` has something to
  // draw from even if no word below matches. The views point into the ids held by `data`, which
  // must outlive them.
  std::vector<std::string_view> ids{"", "nothing"};
  // The words lack their first letter, so that either case matches: "bilit" is found in
  // `abilityId` as well as in `defaultAbility`. A name that holds several words gets the ids of
  // several tables.
  const auto add = [&](std::string_view word, const auto& table) {
    if (fieldName.find(word) == fieldName.npos) return;
    for (const auto& record : table) ids.push_back(record.id);
  };
  add("bilit", data.abilities);
  add("ffect", data.effects);
  add("rojectile", data.projectiles);
  add("roop", data.troops);
  add("ombiner", data.combinerLevelTemplates);
  add("oost", data.boosts);
  add("owerCore", data.powerCores);
  add("uilding", data.buildings);
  add("entityId", data.buildings);
  add("entityId", data.troops);
  return ids;
}

// Only text, bytes and nested records have a size here. A plain number counts as 0, which `Choose`
// and `SpoilField` take as small.
inline size_t SizeOf(const UnknownField& field) {
  return field.type() == UnknownField::TYPE_LENGTH_DELIMITED ? field.length_delimited().size() : 0;
}

// All chance comes from `random_`, so the same seed, data and order of calls give the same damage
// again. One draw more or less shifts all that follow. The data is held by reference and must
// outlive the spoiler.
class Spoiler {
 public:
  Spoiler(const GameData& data, unsigned seed) : data_(data), random_(seed) {}
  Spoiler(const GameData& data, std::string_view seed)
      : Spoiler(data, static_cast<unsigned>(std::hash<std::string_view>()(seed))) {}

  size_t longText = 3'000;  // [bytes] of a text that is longer than anybody expects

  unsigned Chance() { return static_cast<unsigned>(random_()); }
  bool OneIn(unsigned count) { return Chance() % count == 0; }

  // Gives a copy, not a reference into the list. The list must not be empty, or the remainder
  // would be a division by zero.
  template <class List>
  auto OneOf(const List& list) -> std::decay_t<decltype(list[0])> {
    return list[random_() % std::size(list)];
  }

  // Drops, repeats, replaces or adds one field, here or further down.
  std::string Spoil(const RecordType& type, const std::string& bytes) {
    UnknownFieldSet fields, spoilt;
    // Bytes that are no record at all become an empty one, so the result can be parsed whatever
    // came in.
    if (!fields.ParseFromString(bytes)) return {};
    // -1 means that a field is added and none is touched. That happens if there are none, or one
    // time in three if the record is below `kLarge`; a larger one always has an existing field
    // spoilt.
    const int chosen = fields.empty() || (bytes.size() < kLarge && OneIn(3)) ? -1 : Choose(fields);
    for (int i = 0; i < fields.field_count(); ++i) {
      if (i == chosen) {
        SpoilField(type, fields.field(i), spoilt);
      } else {
        spoilt.AddField(fields.field(i));
      }
    }
    // A type that has no fields of its own gets nothing added: `OneOf` could not draw from an
    // empty list.
    if (chosen < 0 && !type.fields.empty()) AddOdd(OneOf(type.fields), spoilt);
    std::string result;
    spoilt.SerializeToString(&result);
    return result;
  }

  // The game's config with up to 256 fields gone wrong, all of them in what a simulation reads.
  std::string SpoilConfig() {
    static constexpr std::string_view kTables[] = {"abilities",
                                                   "battleConfig",
                                                   "boosts",
                                                   "buildingUpgradePaths",
                                                   "buildings",
                                                   "canvasLayouts",
                                                   "combinerIdentities",
                                                   "combinerLevelTemplates",
                                                   "effects",
                                                   "entityCombatAbilitiesTemplates",
                                                   "entityCommonTemplates",
                                                   "entranceTemplates",
                                                   "flightPaths",
                                                   "formChanges",
                                                   "globals",
                                                   "powerCores",
                                                   "projectiles",
                                                   "requirements",
                                                   "resourceTemplates",
                                                   "shuttleTemplates",
                                                   "techniques",
                                                   "troopClasses",
                                                   "troopIdentities",
                                                   "troopUpgradePaths",
                                                   "troops"};
    // Encoded once per process, from the data of whichever spoiler gets here first, since it takes
    // long. All spoilers whose config is spoilt must therefore share the same data.
    static const std::string whole = veskel::ToBytes<config::GameConfig>(data_);
    UnknownFieldSet config;
    // Parsed anew on each call, so the damage of one call does not leak into the next.
    config.ParseFromString(whole);
    // The shift takes 0 to 8, so there are 1, 2, 4 and so on up to 256 changes, each power as
    // likely as the others: five times in nine it is 16 or fewer. Later changes may hit what
    // earlier ones have spoilt.
    for (int changes = 1 << Chance() % 9; changes > 0; --changes)
      SpoilTable(OneOf(kTables), config);
    std::string result;
    config.SerializeToString(&result);
    return result;
  }

 private:
  // The numbers of the fields by which a record can come to hold another of its type, such as an
  // action that opens a dialog with an action. False for most.
  static bool FindWayBack(const RecordType& at, const RecordType& to,
                          std::set<const RecordType*>& seen, std::vector<uint32_t>& way) {
    // Takes one step down and keeps its number in `way` only if the goal lies there. Types are
    // compared by address. The goal is tested before `seen`, which lets each other type be
    // searched once, so the search ends even among types that form circles.
    const auto goes = [&](uint32_t number, const RecordType& next) {
      way.push_back(number);
      if (&next == &to || (seen.insert(&next).second && FindWayBack(next, to, seen, way))) {
        return true;
      }
      way.pop_back();
      return false;
    };
    // Stops at the first success, so `way` then holds one whole path from the outside in. It goes
    // depth first: the path need not be the shortest.
    return std::ranges::any_of(
               at.kinds, [&](const RecordType* kind) { return goes(kind->kindNumber, *kind); }) ||
           std::ranges::any_of(at.fields, [&](const veskel::Field& field) {
             return field.record && goes(field.number, *field.record);
           });
  }

  // In itself, about as deep as anything may be.
  std::string Nest(const RecordType& type) {
    std::set<const RecordType*> seen;
    std::vector<uint32_t> way;
    std::string bytes;
    if (!FindWayBack(type, type, seen, way)) return bytes;
    // Each round adds as many levels as the way is long, so the end may lie a little beyond
    // `least`: with a way of 3 and a least of 80 there are 27 rounds and 81 levels.
    for (size_t depth = 0, least = 80 + Chance() % 40; depth < least; depth += way.size()) {
      // Wraps from the inside out, hence backwards: for the way 5, 9 the bytes are put into field
      // 9 and that into field 5. `outer` has its own copy of the bytes before they are
      // overwritten.
      for (auto number = way.rbegin(); number != way.rend(); ++number) {
        UnknownFieldSet outer;
        outer.AddLengthDelimited(static_cast<int>(*number), bytes);
        outer.SerializeToString(&bytes);
      }
    }
    return bytes;
  }

  void SpoilTable(std::string_view name, UnknownFieldSet& config) {
    const auto& fields = config::GameConfig::kType.fields;
    const auto table = std::ranges::find(fields, name, &veskel::Field::name);
    // A name in `kTables` that the config does not have ends the run, or that table would silently
    // never be spoilt.
    if (table == fields.end()) throw std::logic_error("No table " + std::string(name));
    std::vector<UnknownField*> records;
    for (int i = 0; i < config.field_count(); ++i) {
      UnknownField* field = config.mutable_field(i);
      // A table is a repeated field: each of its records is a field of its own with the same
      // number. The pointers hold because nothing is added to `config` meanwhile.
      if (static_cast<uint32_t>(field->number()) == table->number) records.push_back(field);
    }
    if (records.empty()) return;
    std::string& record = *OneOf(records)->mutable_length_delimited();
    // The record is changed in place within `config`. `kTables` may name only fields that hold
    // records, since `record` is null for others.
    record = Spoil(*table->record, record);
  }

  // [bytes] of a record that holds many others. It is seldom dropped: no battle would be left.
  static constexpr size_t kLarge = 600;

  // The larger, the likelier.
  int Choose(const UnknownFieldSet& fields) {
    std::vector<double> weights;
    // The 20 gives plain numbers a chance: a nested record of 480 bytes weighs 500 and is 25 times
    // as likely as a number. `Spoil` calls this only when there are fields, as an empty
    // distribution would still give 0.
    for (int i = 0; i < fields.field_count(); ++i) weights.push_back(20 + SizeOf(fields.field(i)));
    return std::discrete_distribution<>(weights.begin(), weights.end())(random_);
  }

  void SpoilField(const RecordType& type, const UnknownField& field, UnknownFieldSet& out) {
    const unsigned seldom = SizeOf(field) < kLarge ? 30 : 3000;
    // Adding nothing to `out` is what drops the field. Below `kLarge` that is one time in 30, from
    // there on one in 3000.
    if (OneIn(seldom)) return;
    if (OneIn(seldom)) {
      for (int copies = OneIn(4) ? 50 : 2; copies > 0; --copies) out.AddField(field);
      return;
    }
    const auto number = static_cast<uint32_t>(field.number());
    const RecordType* nested = nullptr;
    for (const RecordType* kind : type.kinds) {
      if (kind->kindNumber == number) nested = kind;
    }
    for (const veskel::Field& known : type.fields) {
      if (known.number != number) continue;
      // A field that holds no record is replaced by an odd value of its own form, whatever it held
      // before.
      if (!known.record) return AddOdd(known, out);
      nested = known.record;
    }
    // Goes one level down, where `Spoil` chooses again, so the damage may land at any depth. A
    // field that the type does not know, or a record in another encoding, is added nowhere and so
    // dropped.
    if (nested && field.type() == UnknownField::TYPE_LENGTH_DELIMITED) {
      out.AddLengthDelimited(field.number(), Spoil(*nested, field.length_delimited()));
    }
  }

  // The value is odd but encoded as the form of the field demands, or decoding would stop at it.
  void AddOdd(const veskel::Field& field, UnknownFieldSet& out) {
    using Limits = std::numeric_limits<float>;
    constexpr float kFloats[] = {0,
                                 -1,
                                 1e-20f,
                                 0.5f,
                                 22,
                                 -8,
                                 200,
                                 1e6f,
                                 3e9f,
                                 -3e9f,
                                 Limits::max(),
                                 Limits::infinity(),
                                 -Limits::infinity(),
                                 Limits::quiet_NaN()};
    constexpr int64_t kNumbers[] = {
        0, 1, 2, 3, 7, 100, 100'000, -1, INT32_MAX, INT32_MIN, UINT32_MAX, 0xFFFFFFFE, INT64_MAX};
    const auto number = static_cast<int>(field.number);
    if (field.record) {
      // Spoiling an empty record adds one odd field to it, which may itself be a record, and so on
      // until a plain field is drawn. `Nest` gives an empty record if the type cannot hold itself.
      out.AddLengthDelimited(number, OneIn(8) ? Nest(*field.record) : Spoil(*field.record, {}));
    } else if (field.form == Form::String || field.form == Form::Bytes) {
      // The list of ids is gone after this statement, but the chosen view points into `data_` and
      // is copied into a string here.
      out.AddLengthDelimited(number, OneIn(20) ? std::string(longText, 'x')
                                               : std::string(OneOf(IdsFor(data_, field.name))));
    } else if (field.form == Form::Bool) {
      // One enum in four is passed on to the numbers at the end, most of which need not be
      // members.
      out.AddVarint(number, OneIn(2));
    } else if (field.enumType && !OneIn(4)) {
      out.AddVarint(number, OneOf(field.enumType->members).value);
    } else if (field.form == Form::Float) {
      out.AddFixed32(number, std::bit_cast<uint32_t>(OneOf(kFloats)));
    } else if (field.form == Form::Double) {
      out.AddFixed64(number, std::bit_cast<uint64_t>(double{OneOf(kFloats)}));
    } else {
      const auto odd = static_cast<uint64_t>(OneOf(kNumbers));
      const bool isLong =
          field.form == Form::Int64 || field.form == Form::SInt64 || field.form == Form::UInt64;
      // Shorter forms keep the low 32 bits: -1 and INT64_MAX both become 0xFFFFFFFF.
      out.AddVarint(number, isLong ? odd : static_cast<uint32_t>(odd));
    }
  }

  const GameData& data_;
  std::mt19937 random_;
};

}  // namespace vorn
