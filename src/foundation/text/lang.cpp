#include "foundation/text/lang.h"

#include <atomic>

namespace vorn::Lang {
namespace {

std::atomic<const ITranslator*> installed = nullptr;

}  // namespace

std::string Tran(std::string_view id, Replacements replacements,
                 std::optional<std::string_view> fallback) {
  if (const ITranslator* translator = installed) {
    return translator->Tran(id, replacements, fallback);
  }
  return ReplaceString(fallback.value_or(""), replacements);
}

std::string ReplaceString(std::string_view text, Replacements replacements) {
  std::string result(text);
  for (const auto& [name, value] : replacements) {
    for (size_t start = 0; (start = result.find('[', start)) != std::string::npos;) {
      const auto rest = std::string_view(result).substr(start + 1);
      if (rest.starts_with(name) && rest.substr(name.size()).starts_with(']')) {
        result.replace(start, name.size() + 2, value);
        start += value.size();
      } else {
        ++start;
      }
    }
  }
  return result;
}

void SetTranslator(const ITranslator* translator) {
  installed = translator;
}

}  // namespace vorn::Lang
