// A label beside the user's battle stones or raid tokens: when the next one comes, or that he has
// all that he can hold.
//
//   <label style="small"><StoneCountdownLabel resource="stones" hideFullMessage="true"/></label>
#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "foundation/text/lang.h"
#include "foundation/time/time_span_text.h"
#include "model/events/points_event_config.h"
#include "model/profile/user_profile.h"
#include "session/session.h"
#include "ui/labels/own_label.h"
#include "ui/symbols/resource_looks.h"

namespace vorn {
namespace {

using config::ResourceType;

class StoneCountdownLabel : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Add("label", label_);
    settings.Add("resource", type_);
    settings.Add("hideFullMessage", hideFullMessage_);
  }
  void OnRead(Reading& /*reading*/) override { BindOwnLabel(label_, *this); }

 private:
  void OnFirstFrame() override { OnFrame(); }
  void OnFrame() override {
    if (Session::HasProfile()) label_->SetText(IsFull() ? FullText() : RemainingText());
  }

  bool IsToken() const { return type_ == ResourceType::AllianceRaidToken; }
  static const PointsEventConfig& Events() { return Online().Context().PointsEvents(); }

  bool IsFull() const {
    const int32_t cap = IsToken() ? Events().GetAllianceRaidTokenCap()
                                  : User().resources.GetCap(type_, /*hardCap=*/true);
    return User().resources.Get(type_) >= cap;
  }

  std::string FullText() const {
    if (hideFullMessage_ || (IsToken() && !Events().DoRaidTokensRegen())) return {};
    return Lang::Tran(IsToken() ? "allianceraidtoken-full" : "stone-full", "FULL");
  }

  // Nothing once it is due, until it is there, and where none will come.
  std::string RemainingText() const {
    const TimeSpan remaining = NextHarvestTime() - Online().Context().Now();
    if (remaining < TimeSpan::zero()) return {};
    return Lang::Tran("stone-next", {{"time", CreateFriendlyTimeSpanString(remaining)}}, "[time]");
  }

  DateTime NextHarvestTime() const {
    const auto& since = User().profileExtra;
    if (!IsToken()) {
      return UnixMsToDateTime(since.stonesHarvestTime) +
             std::chrono::seconds(Data().Globals().stoneRechargeTimeSeconds);
    }
    if (!Events().DoRaidTokensRegen()) return kMinDateTime;
    return UnixMsToDateTime(since.allianceRaidTokenHarvestTime) +
           std::chrono::seconds(Events().SecondsToRaidTokenRegen());
  }

  Handle<Label> label_;  // left out: its own
  ResourceType type_ = ResourceType::Stones;
  bool hideFullMessage_ = false;
};
REGISTER_COMPONENT(StoneCountdownLabel);

}  // namespace
}  // namespace vorn
