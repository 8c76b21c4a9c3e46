/*
 * Starts the service after consent and holds its latest text in data_ until it can be handled.
 * Data may arrive before the home base is shown, so the callback processes it at once only after
 * the first UpdateAttributionIfAvailable; that call processes what has waited. Process empties
 * data_, so a text is handled once.
 */
#include "platform/attribution/attribution.h"

#include <nlohmann/json.hpp>
#include <utility>

#include "foundation/logging/logger.h"
#include "model/profile/user_profile.h"
#include "net/commands/rewards/promo_codes.h"
#include "net/commands/session/settings_commands.h"
#include "platform/attribution/stand_in_attribution_sdk.h"
#include "session/client.h"
#include "session/session.h"

namespace vorn {

void Attribution::Init() {
  const Client& client = Client::Instance();
  if (sdk_ || !client.settings.gdprDialogCompleted.Get()) return;
  sdk_ = IfLocal<StandInAttributionSdk>();
  if (!sdk_) return;
  sdk_->ReportConversion(client.app.conversionCodeAndroid);
  Logger::InfoCh(LogChannels::Analytics, "Reported conversion", client.app.conversionCodeAndroid);
  sdk_->Init(client.app.attributionAppIDAndroid, [this](const std::string& data) {
    data_ = data;
    if (haveCheckedAttribution_) Process();
  });
}

void Attribution::AcceptedGDPR() {
  Init();
  if (sdk_) sdk_->GrantConsent();
}

void Attribution::UpdateAttributionIfAvailable() {
  if (!sdk_) return;
  // exchange gives the former value and sets the flag, so the service is asked for its data on the
  // first call alone, and then only if the callback has brought none.
  if (!std::exchange(haveCheckedAttribution_, true) && data_.empty()) {
    data_ = sdk_->AttributionData();
  }
  Process();
}

std::optional<std::string> Attribution::GetDeviceId() const {
  return sdk_ ? std::optional(sdk_->DeviceId()) : std::nullopt;
}

// What comes during a restart waits for the next home base.
void Attribution::Process() {
  // Returns before data_ is emptied, so the text is still there for a later call.
  if (!Session::HasProfile() || !User().IsFilled() || Session::Instance().IsStopped()) return;
  const std::string data = std::exchange(data_, {});
  // With exceptions off, empty or malformed text yields a value that is no object, and ends here.
  nlohmann::json record = nlohmann::json::parse(data, nullptr, /*allow_exceptions=*/false);
  if (!record.is_object()) return;
  // A missing code, or one that isn't a string, gives a null pointer, and the server is still told
  // of the source.
  if (const auto* code = record["promoCode"].get_ptr<const std::string*>();
      code && IsPromoCode(*code)) {
    redemptions_.push_back(PromoCodes::Redeem(Online(), *code, [](RedeemPromoCodeResult) {}));
  }
  UpdateKochavaAttributionCommand::CreateAndEnqueue(Online(), data);
}

}  // namespace vorn
