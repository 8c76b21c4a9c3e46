// The demo game with some records more, written as in demo/config.
#pragma once

#include <memory>
#include <string_view>

#include "config/game_data.h"
#include "records/support/text_records.h"
#include "system/files/packaged_resources.h"

namespace vorn {

inline std::unique_ptr<GameData> DemoGameWith(std::string_view moreConfig) {
  return GameData::FromBytes(TextToBytes(config::GameConfig::kType, moreConfig,
                                         PackagedResources().Read("gameconfig").value()));
}

}  // namespace vorn
