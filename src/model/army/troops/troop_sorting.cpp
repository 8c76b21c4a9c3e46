/*
 * Sorts troops by turning each into an entry with ready-made keys, sorting the entries and writing
 * the troops back. One comparison serves all sort types: the selected troop, then a text in the
 * order of the player's language, then two numbers from high to low. A sort type only decides
 * which keys are filled, and keys left alone come out equal and pass the decision on.
 */
#include "model/army/troops/troop_sorting.h"

#include <unicode/coll.h>

#include <algorithm>
#include <memory>
#include <stdexcept>

#include "config/entities/entity_common.h"
#include "config/entities/same_record.h"
#include "config/entities/troops.h"
#include "foundation/text/lang.h"
#include "model/army/troops/power_level.h"
#include "records/config/entity.h"

namespace vorn {
namespace {

// The keys are worked out once for each troop, so the many comparisons of a sort don't repeat the
// power calculation or the translation.
struct Entry {
  const config::TroopTemplate* troop;
  bool selected;
  std::string text;  // ascending, as the player's language has it
  int32_t first;     // then these, the highest first
  int32_t second;
};

std::unique_ptr<icu::Collator> MakeTextOrder() {
  const std::string language(Lang::CurrentLanguage());
  UErrorCode error = U_ZERO_ERROR;
  std::unique_ptr<icu::Collator> order(
      icu::Collator::createInstance(icu::Locale(language.c_str()), error));
  // A language without rules of its own isn't a failure: ICU then falls back to its general rules
  // and reports just a warning.
  if (U_FAILURE(error)) throw std::runtime_error("The rules for the order of texts are missing.");
  order->setAttribute(UCOL_NUMERIC_COLLATION, UCOL_ON, error);  // "Mark 2" before "Mark 10"
  return order;
}

// Entries equal in every key give false both ways, as the sort requires. By stars, 5 stars with
// power 900 goes before 4 stars with 1200, and before 5 stars with 700.
bool GoesBefore(const icu::Collator& textOrder, const Entry& a, const Entry& b) {
  if (a.selected != b.selected) return a.selected;
  UErrorCode error = U_ZERO_ERROR;
  const UCollationResult order = textOrder.compareUTF8(a.text, b.text, error);
  if (order != UCOL_EQUAL) return order == UCOL_LESS;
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
  // Reached only by a value that is none of the enumerators.
  return {};
}

TroopList SortTroops(const PlayerProfile& player, TroopList troops, TroopSortType sortType,
                     const config::TroopTemplate* selectedTroop) {
  std::vector<Entry> entries;
  for (const config::TroopTemplate* troop : troops) {
    const int32_t power = GetTroopPower(player, troop);
    const int32_t stars = GetStarRating(troop);
    // These keys already suit sorting by power, and by class too, where power decides among troops
    // of the same class.
    Entry entry{troop, selectedTroop && SameRecord(troop, selectedTroop), {}, power, 0};
    if (sortType == TroopSortType::StarRating) {
      entry.first = stars;
      entry.second = power;
    } else if (sortType == TroopSortType::Name_Alphabetical) {
      entry.text = Lang::Tran(GetName(troop));
      entry.first = stars;
    } else if (sortType == TroopSortType::Class_Alphabetical) {
      const config::TroopClass* troopClass = GetTroopClass(troop);
      // A troop without a class keeps an empty text and so comes before the named classes.
      if (troopClass) entry.text = Lang::Tran(troopClass->name);
    }
    entries.push_back(std::move(entry));
  }
  const std::unique_ptr<icu::Collator> textOrder = MakeTextOrder();
  // Troops with equal keys stay in the order in which the caller passed them.
  std::stable_sort(entries.begin(), entries.end(),
                   [&](const Entry& a, const Entry& b) { return GoesBefore(*textOrder, a, b); });
  // The parameter is the function's own copy and has as many elements as there are entries, so it
  // can be overwritten in place.
  std::transform(entries.begin(), entries.end(), troops.begin(),
                 [](const Entry& entry) { return entry.troop; });
  return troops;
}

}  // namespace vorn
