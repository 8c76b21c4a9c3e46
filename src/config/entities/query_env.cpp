/*
 * Gives the default texts, which know no translation and answer with the fallback or the marked
 * id.
 */
#include "config/entities/query_env.h"

namespace vorn {

const EntityTexts& EntityTexts::None() {
  // One shared object, built on first use, to which each QueryEnv points until given other texts.
  static const EntityTexts none;
  return none;
}

bool EntityTexts::HasTran(std::string_view) const {
  return false;
}

std::string EntityTexts::Tran(std::string_view id, Replacements replacements,
                              std::optional<std::string_view> fallback, bool) const {
  if (id.empty()) return {};
  if (fallback) return Lang::ReplaceString(*fallback, replacements);
  return "*" + std::string(id) + "*";
}

std::string_view EntityTexts::CurrentLanguage() const {
  return Lang::kFallbackLanguage;
}

}  // namespace vorn
