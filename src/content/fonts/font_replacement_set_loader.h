// Puts the FontReplacementSet in force that a record of the config names. If its bundle isn't
// loaded yet, that happens behind the loading curtain. No record of the
// demo names one: the login loads those of the player's language.
#pragma once

#include <functional>

#include "records/forward.h"

namespace vorn::FontReplacementSetLoader {

// `complete` is called once, also when the fonts stay as they were.
void Load(const config::MavelAsset* customFont, std::function<void()> complete);

}  // namespace vorn::FontReplacementSetLoader
