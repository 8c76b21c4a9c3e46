// What the shop's bundles of resources are for this player.
#pragma once

#include "records/config/meta.h"

namespace vorn {

class PlayerProfile;

// An amount of 0 is not for sale: the bundle fills a part of a storage that the player doesn't
// have.
config::Resource GetPurchaseResource(const PlayerProfile& profile,
                                     const config::ResourceBundle& bundle);
config::Resource GetSpendResource(const PlayerProfile& profile,
                                  const config::ResourceBundle& bundle);

}  // namespace vorn
