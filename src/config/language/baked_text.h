// The handful of texts that start-up shows before it may touch anything else, such as those of the
// consent dialog. They are those that the packaged language config lists as `bakedTexts`.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "records/forward.h"

namespace vorn {

class BakedText {
 public:
  // Made for one start: another language takes a restart. Of two texts for one thing the first
  // counts, and the second is logged.
  BakedText(const langconfig::LangConfig& packaged, std::string_view language);

  std::string GetBakedText(std::string_view id, std::string_view backup = {}) const;

 private:
  std::map<std::string, std::string, std::less<>> texts_;
};

}  // namespace vorn
