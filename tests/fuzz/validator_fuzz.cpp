// Arbitrary requests to the validator: each must get a result or a ValidatorException, soon and in
// little memory. Flipped bytes seldom get as far as a battle, so most inputs are the demo's
// battles, with or without their config, in which one field after another goes wrong.
#include <google/protobuf/unknown_field_set.h>

#include <bit>
#include <cstdint>
#include <cstring>
#include <limits>
#include <random>
#include <string>
#include <vector>

#include "foundation/codec/wire_error.h"
#include "foundation/logging/logger.h"
#include "records/record.h"
#include "sim/battle/validation/battle_validator.h"
#include "sim/battle/validation/packaged_battles.h"
#include "system/files/packaged_resources.h"

extern "C" size_t LLVMFuzzerMutate(uint8_t* data, size_t size, size_t maxSize);

namespace {

using namespace vorn;
using google::protobuf::UnknownField;
using google::protobuf::UnknownFieldSet;
using validator::ReqValidateBattle;
using veskel::Form;
using veskel::RecordType;

const PackagedBattles& Demo() {
  static const PackagedBattles demo{PackagedResources()};
  return demo;
}

// Those that a field of this name is likely to refer to, so that records come to form circles.
std::vector<std::string_view> IdsFor(std::string_view fieldName) {
  std::vector<std::string_view> ids{"", "nothing"};
  const auto add = [&](std::string_view word, const auto& table) {
    if (fieldName.find(word) == fieldName.npos) return;
    for (const auto& record : table) ids.push_back(record.id);
  };
  const GameData& data = Demo().Data();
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

size_t SizeOf(const UnknownField& field) {
  return field.type() == UnknownField::TYPE_LENGTH_DELIMITED ? field.length_delimited().size() : 0;
}

class Spoiler {
 public:
  explicit Spoiler(unsigned seed) : random_(seed) {}

  bool OneIn(unsigned count) { return random_() % count == 0; }

  std::string FreshRequest() {
    ReqValidateBattle request = Demo().Load(OneOf(Demo().Names()));
    if (OneIn(2)) request.config = config::GameConfig(Demo().Data());
    return veskel::ToBytes(request);
  }

  // Drops, repeats, replaces or adds one field, here or further down.
  std::string Spoil(const RecordType& type, const std::string& bytes) {
    UnknownFieldSet fields, spoilt;
    if (!fields.ParseFromString(bytes)) return {};
    const int chosen = fields.empty() || (bytes.size() < kLarge && OneIn(3)) ? -1 : Choose(fields);
    for (int i = 0; i < fields.field_count(); ++i) {
      if (i == chosen) {
        SpoilField(type, fields.field(i), spoilt);
      } else {
        spoilt.AddField(fields.field(i));
      }
    }
    if (chosen < 0 && !type.fields.empty()) AddOdd(OneOf(type.fields), spoilt);
    std::string result;
    spoilt.SerializeToString(&result);
    return result;
  }

 private:
  // [bytes] of a record that holds many others. It is seldom dropped: no battle would be left.
  static constexpr size_t kLarge = 600;

  // The larger, the likelier.
  int Choose(const UnknownFieldSet& fields) {
    std::vector<double> weights;
    for (int i = 0; i < fields.field_count(); ++i) weights.push_back(20 + SizeOf(fields.field(i)));
    return std::discrete_distribution<>(weights.begin(), weights.end())(random_);
  }

  template <class List>
  auto OneOf(const List& list) -> std::decay_t<decltype(list[0])> {
    return list[random_() % std::size(list)];
  }

  void SpoilField(const RecordType& type, const UnknownField& field, UnknownFieldSet& out) {
    const unsigned seldom = SizeOf(field) < kLarge ? 30 : 3000;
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
      if (!known.record) return AddOdd(known, out);
      nested = known.record;
    }
    if (nested && field.type() == UnknownField::TYPE_LENGTH_DELIMITED) {
      out.AddLengthDelimited(field.number(), Spoil(*nested, field.length_delimited()));
    }
  }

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
      out.AddLengthDelimited(number, Spoil(*field.record, {}));
    } else if (field.form == Form::String || field.form == Form::Bytes) {
      out.AddLengthDelimited(number, std::string(OneOf(IdsFor(field.name))));
    } else if (field.form == Form::Float) {
      out.AddFixed32(number, std::bit_cast<uint32_t>(OneOf(kFloats)));
    } else if (field.form == Form::Double) {
      out.AddFixed64(number, std::bit_cast<uint64_t>(double{OneOf(kFloats)}));
    } else {
      out.AddVarint(number, static_cast<uint64_t>(OneOf(kNumbers)));
    }
  }

  std::mt19937 random_;
};

}  // namespace

extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t maxSize,
                                          unsigned seed) {
  Spoiler spoiler(seed);
  if (spoiler.OneIn(20)) return LLVMFuzzerMutate(data, size, maxSize);
  std::string bytes(data, data + size);
  if (size < 100 || spoiler.OneIn(10)) bytes = spoiler.FreshRequest();
  // The config has so many fields that it takes more changes to meet one that matters.
  for (size_t changes = 1 + bytes.size() / 1000; changes > 0; --changes) {
    bytes = spoiler.Spoil(ReqValidateBattle::kType, bytes);
  }
  if (bytes.size() > maxSize) return size;
  std::memcpy(data, bytes.data(), bytes.size());
  return bytes.size();
}

extern "C" int LLVMFuzzerInitialize(int*, char***) {
  Logger::Init({});
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static BattleValidator validator(
      Demo().Data(),
      {.limits = {
           .maxTicks = 1000, .maxWorldBytes = 32 << 20, .maxDuration = std::chrono::seconds(2)}});
  try {
    auto request =
        veskel::FromBytes<ReqValidateBattle>({reinterpret_cast<const char*>(data), size});
    request.configUrl.clear();  // it shall call nobody
    validator.Validate(request);
  } catch (const veskel::WireError&) {
  } catch (const ValidatorException&) {
  }
  return 0;
}
