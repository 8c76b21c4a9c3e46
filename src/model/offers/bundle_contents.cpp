/*
 * Lists what a bundle holds, first as items with quantities and then as text with a line for each.
 * The text is built from the list, so both show the items in the bundle's order.
 */
#include "model/offers/bundle_contents.h"

#include "config/operations/rewards.h"
#include "foundation/math/rounding.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/rewards/reward_details.h"
#include "records/config/meta.h"

namespace vorn {

std::vector<ItemCounts> MakeDistinctItems(const config::InAppPurchaseBundle& bundle) {
  std::vector<ItemCounts> entries;
  for (const config::InAppPurchaseBundleItem* item : bundle.items()) {
    if (!item) continue;
    // Only the last entry is compared, by address: A, A, B, A gives three entries, not two.
    if (entries.empty() || entries.back().item != item) entries.push_back({item, 0});
    int32_t& quantity = entries.back().quantity;
    // Each listing adds its reward's quantity, so an item listed twice with 5 ends up at 10.
    quantity = Saturate(quantity + GetQuantity(item->reward.get()));
  }
  return entries;
}

std::string AutoGenerateBundleDescription(const PlayerProfile& player,
                                          const config::InAppPurchaseBundle& bundle,
                                          std::string_view lineFormatId) {
  std::vector<std::string> names;
  for (const auto& [item, quantity] : MakeDistinctItems(bundle)) {
    const auto details = RewardDetailsFactory::Create(player, item->reward.get());
    if (!details) continue;
    names.push_back(AddXQuantityToString(details->name, quantity, /*reverseIt=*/false,
                                         /*evenForOneItem=*/false));
  }

  const std::string prefix = Lang::Tran("autogenerate-bundle-contents-prefix", "+ ");
  std::string text;
  for (const std::string& name : names) {
    // First and last are told by address, so two equal names don't confuse it; a loop by value
    // would. With the default texts, A, B and C become "A", "+ B" and "+ C" on three lines.
    text += Lang::Tran(lineFormatId,
                       {{"prefix", &name == &names.front() ? "" : prefix.c_str()},
                        {"item", name},
                        {"postfix", &name == &names.back() ? "" : "\n"}},
                       "[prefix][item][postfix]");
  }
  return text;
}

}  // namespace vorn
