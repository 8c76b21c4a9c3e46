// A config database with gaps: what a client or the gateway gets when an operator has taken
// something out, or has not yet put it in. The bytes go in as they were packed and come out ready
// to be read or published.
//
//   const std::string whole = PackagedResources().ReadRequired("gameconfig");
//   const auto& type = config::GameConfig::kType;
//   for (const veskel::Field& table : TablesOf(type)) {
//     auto poorer = veskel::FromBytes<config::GameConfig>(
//         WithoutTable(whole, table, Gap::EverySecondEntry));
//   }
//   const std::string holed = WithHoles(type, whole, seed);  // the same holes for the same seed
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "records/record_type.h"

namespace vorn {

// All lists of the database, as the schema has them.
std::vector<veskel::Field> TablesOf(const veskel::RecordType& database);

enum class Gap { WholeTable, EverySecondEntry };

std::string WithoutTable(std::string_view bytes, const veskel::Field& table, Gap gap);

// Every entry of a table that has this id.
std::string WithoutRecord(const veskel::RecordType& database, std::string_view bytes,
                          std::string_view id);

// One in so many goes, by chance; 0: none.
struct Holes {
  uint32_t tables = 30;
  uint32_t records = 60;  // an entry of a table, or a record further down
  uint32_t fields = 300;  // a number, text or flag falls back to its default
};

// What is optional anywhere in the database may be missing. Every record that stays keeps its id
// and its kind.
std::string WithHoles(const veskel::RecordType& database, std::string_view bytes, uint32_t seed,
                      const Holes& holes = {});

}  // namespace vorn
