// The game's texts in English.
#pragma once

#include <string>
#include <string_view>

#include "records/config/lang.h"

namespace vorn {

class Texts {
 public:
  explicit Texts(langconfig::LangConfig config);
  Texts(const Texts&) = delete;
  Texts& operator=(const Texts&) = delete;

  // The key itself where there is no text.
  std::string Get(std::string_view key) const;

 private:
  langconfig::LangConfig config_;
};

}  // namespace vorn
