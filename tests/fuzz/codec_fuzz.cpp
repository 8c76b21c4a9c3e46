// Arbitrary bytes as records: the first byte chooses the type. Whatever can be read has to survive
// being copied, shown, written and read again.
#include <cstdint>
#include <cstdlib>
#include <iterator>
#include <optional>
#include <string>
#include <string_view>

#include "foundation/codec/wire_error.h"
#include "records/config/game.h"
#include "records/net/base_ops.h"
#include "records/record.h"

namespace {

using veskel::RecordType;

void Require(bool holds) {
  if (!holds) std::abort();
}

class Record {
 public:
  Record(const RecordType& named, std::string_view bytes)
      : Record(named.IsFamily() ? veskel::ChooseKind(named, bytes) : named) {
    veskel::ReadRecord(type_, record_, bytes);
  }
  Record(const Record& other)
      : type_(other.type_), record_(veskel::CopyRecord(other.type_, other.record_)) {}
  Record& operator=(const Record&) = delete;
  ~Record() { veskel::DestroyRecord(type_, record_); }

  std::string Bytes() const { return veskel::WriteRecord(type_, record_); }
  std::string Json() const { return veskel::RecordToJson(type_, record_); }

 private:
  explicit Record(const RecordType& type) : type_(type), record_(veskel::CreateRecord(type)) {}

  const RecordType& type_;
  void* record_;
};

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static const RecordType* const types[] = {
      &vorn::config::GameConfig::kType, &vorn::commands::RespSync::kType,
      &vorn::config::BaseAction::kType, &vorn::config::RequirementTemplate::kType,
      &vorn::config::BuildingTemplate::kType};
  if (size == 0) return 0;
  const RecordType& type = *types[data[0] % std::size(types)];
  const std::string_view bytes(reinterpret_cast<const char*>(data) + 1, size - 1);
  std::optional<Record> read;
  try {
    read.emplace(type, bytes);
  } catch (const veskel::WireError&) {
    return 0;
  }
  const std::string written = read->Bytes();
  Require(Record(*read).Bytes() == written);
  // An empty text that is not written comes back as its default, but then everything stays.
  const Record again(type, written);
  const std::string settled = again.Bytes();
  const Record last(type, settled);
  Require(last.Bytes() == settled);
  Require(last.Json() == again.Json());
  return 0;
}
