#include "model/army/troops/troop_sorting.h"

#include <algorithm>

#include "config/entities/entity_common.h"
#include "config/entities/same_record.h"
#include "config/entities/troops.h"
#include "config/operations/natural_sort.h"
#include "foundation/text/lang.h"
#include "model/army/troops/power_level.h"
#include "records/config/entity.h"

namespace vorn {
namespace {

struct Entry {
  const config::TroopTemplate* troop;
  bool selected;
  std::string text;  // ascending
  int32_t first;     // then these, the highest first
  int32_t second;
};

bool GoesBefore(const Entry& a, const Entry& b) {
  if (a.selected != b.selected) return a.selected;
  if (const auto order = NaturalSortCompare(a.text, b.text); order != 0) return order < 0;
  return a.first != b.first ? a.first > b.first : a.second > b.second;
}

}  // namespace

std::string GetTran(TroopSortType sortType) {
  switch (sortType) {
    case TroopSortType::Power:
      return Lang::Tran("TroopSortType_Power");
    case TroopSortType::StarRating:
      return Lang::Tran("TroopSortType_StarRating");
    case TroopSortType::Name_Alphabetical:
      return Lang::Tran("TroopSortType_Name_Alphabetical");
    case TroopSortType::Class_Alphabetical:
      return Lang::Tran("TroopSortType_Class_Alphabetical");
  }
  return {};
}

TroopList SortTroops(const PlayerProfile& player, TroopList troops, TroopSortType sortType,
                     const config::TroopTemplate* selectedTroop) {
  std::vector<Entry> entries;
  for (const config::TroopTemplate* troop : troops) {
    const int32_t power = GetTroopPower(player, troop);
    const int32_t stars = GetStarRating(troop);
    Entry entry{troop, selectedTroop && SameRecord(troop, selectedTroop), {}, power, 0};
    if (sortType == TroopSortType::StarRating) {
      entry.first = stars;
      entry.second = power;
    } else if (sortType == TroopSortType::Name_Alphabetical) {
      entry.text = Lang::Tran(GetName(troop));
      entry.first = stars;
    } else if (sortType == TroopSortType::Class_Alphabetical) {
      const config::TroopClass* troopClass = GetTroopClass(troop);
      if (troopClass) entry.text = Lang::Tran(troopClass->name);
    }
    entries.push_back(std::move(entry));
  }
  std::stable_sort(entries.begin(), entries.end(), GoesBefore);
  std::transform(entries.begin(), entries.end(), troops.begin(),
                 [](const Entry& entry) { return entry.troop; });
  return troops;
}

}  // namespace vorn
