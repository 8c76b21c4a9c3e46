// The game's texts in English.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "records/config/lang.h"
#include "records/record.h"

namespace vorn {

class Texts {
 public:
  // Registers and links the member after the move, not the argument, which has been moved from by
  // then.
  explicit Texts(langconfig::LangConfig config) : config_(std::move(config)) {
    veskel::VeskelRoot root;
    root.Register(config_);
    veskel::Link(config_, root);
  }
  // Declaring these leaves the class without a move too, so `config_` stays the very object that
  // was registered and linked.
  Texts(const Texts&) = delete;
  Texts& operator=(const Texts&) = delete;

  // Gives nothing both for an unknown key and for a translation without an "en" entry. An English
  // text that is empty still counts as found.
  std::optional<std::string> Find(std::string_view key) const {
    if (const langconfig::Translation* translation = config_.GetTranslationById(key)) {
      for (const auto& text : translation->extensions) {
        if (text.key == "en") return text.value;
      }
    }
    return std::nullopt;
  }
  // The key itself where there is no text.
  std::string Get(std::string_view key) const { return Find(key).value_or(std::string(key)); }

 private:
  langconfig::LangConfig config_;
};

}  // namespace vorn
