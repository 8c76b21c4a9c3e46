// How fast a game config of some 20 MB is read, written and linked, beside the classes that protoc
// makes of the same schema.
#include <fmt/format.h>
#include <malloc.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <random>
#include <string>

#include "codec/protobuf_config.h"
#include "foundation/codec/proto_output.h"
#include "records/config/game.h"
#include "records/record.h"

namespace {

using veskel::Field;
using veskel::Form;
using veskel::RecordType;
using vorn::config::GameConfig;

// Makes up the bytes of a config by the tables of its types. As in real data, most fields are at
// their defaults, texts are ids or short words, and references find their record.
class ConfigWriter {
 public:
  std::string Write() {
    const auto& fields = GameConfig::kType.fields;
    for (size_t i = fields.size(); i-- > 0;) {
      if (fields[i].form != Form::Record) continue;
      for (uint32_t row = fields[i].Is(Field::Repeated) ? RowsOf(i) : 1; row-- > 0;) {
        id_ = IdOf(fields[i].name, row);
        WriteRecord(fields[i].number, *fields[i].record, 0);
      }
    }
    return std::string(out_.Bytes());
  }

 private:
  // A few tables have most of the records.
  static uint32_t RowsOf(size_t table) { return table % 6 == 0 ? 8000 : 600; }

  static std::string IdOf(std::string_view table, uint32_t row) {
    static constexpr const char* kWords[] = {"scout", "heavy_guard", "storm", "northern_harbour"};
    return fmt::format("{}_{}_{:02}", table, kWords[row % 4], row);
  }

  bool Chance(uint32_t percent) { return random_() % 100 < percent; }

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

  void WriteFields(const RecordType& type, int depth) {
    for (size_t i = type.fields.size(); i-- > 0;) {
      const Field& field = type.fields[i];
      if (field.form == Form::Base) {
        const size_t before = out_.Size();
        WriteFields(*field.record, depth);
        out_.CloseBlock(field.number, before);
      } else if (field.offset == type.idOffset) {
        out_.Write(field.number, depth == 0 ? id_ : std::string_view("part"));
      } else if (Chance(25) && !(field.form == Form::Record && depth == 3)) {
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
      return IdOf(GameConfig::kType.tables[reference.table].list->name, random_() % 600);
    }
    return fmt::format("{}_{}", field.name, random_() % 100);
  }

  veskel::ProtoOutput out_;
  std::minstd_rand random_;
  std::string id_;
};

template <class Work>
void Measure(double& best, Work work) {
  malloc_trim(0);  // as in a new process; else one part pays for what the last one left
  const auto start = std::chrono::steady_clock::now();
  work();
  const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
  best = std::min(best, time.count());
}

[[noreturn]] void Fail(const char* why) {
  std::fprintf(stderr, "%s\n", why);
  std::exit(1);
}

}  // namespace

int main() {
  // Once through the codec: what happened to draw its default is then left out.
  const std::string bytes = veskel::ToBytes(veskel::FromBytes<GameConfig>(ConfigWriter().Write()));
  double decode = 1e9, encode = 1e9, link = 1e9, theirDecode = 1e9, theirEncode = 1e9;
  for (int round = 0; round < 10; ++round) {
    std::string written;
    {
      GameConfig config;
      Measure(decode, [&] { config = veskel::FromBytes<GameConfig>(bytes); });
      Measure(encode, [&] { written = veskel::ToBytes(config); });
      if (written != bytes) Fail("our bytes differ from what was read");
      veskel::VeskelRoot root;
      root.Register(config);
      Measure(link, [&] { veskel::Link(config, root); });
    }
    ProtobufConfig peer;
    bool read = false;
    Measure(theirDecode, [&] { read = peer.Decode(bytes); });
    if (!read) Fail("protobuf can't read the config");
    Measure(theirEncode, [&] { written = peer.Encode(); });
    if (written.size() != bytes.size()) Fail("protobuf writes another size");
  }
  std::printf("codec.size_mb %.1f\n", static_cast<double>(bytes.size()) / 1e6);
  std::printf("codec.decode_ms %.1f\n", decode);
  std::printf("codec.encode_ms %.1f\n", encode);
  std::printf("codec.decode_vs_protobuf %.2f\n", theirDecode / decode);
  std::printf("codec.encode_vs_protobuf %.2f\n", theirEncode / encode);
  std::printf("codec.link_ms %.1f\n", link);
}
