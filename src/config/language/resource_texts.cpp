/*
 * Builds language keys from the lower-cased name of a resource type and looks up the name to show
 * through Lang.
 */
#include "config/language/resource_texts.h"

#include "foundation/text/lang.h"
#include "foundation/text/letter_case.h"
#include "foundation/text/number_text.h"

namespace vorn {

std::string GetResourceNameId(config::ResourceType type) {
  return "resource-" + ToLower(Name(type));
}

// Extends the key of the name, so "resource-gold" gives "resource-gold-description" and both
// change together.
std::string GetResourceDescId(config::ResourceType type) {
  return GetResourceNameId(type) + "-description";
}

std::string GetResourceName(config::ResourceType type) {
  return Lang::Tran(GetResourceNameId(type));
}

std::string GetResourceString(config::ResourceType type, int32_t amount) {
  return AddCommasToNumber(amount) + " " + GetResourceName(type);
}

}  // namespace vorn
