#include "ui/links/legal_pages.h"

#include "foundation/text/lang.h"
#include "session/client.h"

namespace vorn {
namespace {

void OpenLegalPage(std::string url, std::string_view textKey, std::string_view builtInUrl) {
  if (url.empty()) url = Lang::Tran(textKey, builtInUrl);
  if (!url.empty()) Client::Instance().urlOpener.Open(url);
}

}  // namespace

void TermsOfUse::Open(const std::string& overrideUrl) {
  OpenLegalPage(overrideUrl, "terms-of-use-url", kBuiltInUrl);
}

void PrivacyPolicy::Open(const std::string& overrideUrl) {
  OpenLegalPage(overrideUrl, "privacy-policy-button-url", kBuiltInUrl);
}

}  // namespace vorn
