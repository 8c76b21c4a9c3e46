#include "ui/requirements/requirement_switch_active.h"

#include <utility>

#include "config/access/config.h"
#include "engine/templates/settings.h"
#include "foundation/logging/logger.h"
#include "model/requirements/predicate_cache.h"
#include "session/session.h"
#include "ui/visibility/fading.h"

namespace vorn {
namespace {

constexpr int32_t kNoPredicateError = 45;

}  // namespace

void RequirementSwitchActive::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("requirementId", requirementId_);
  settings.Add("inverted", inverted_);
  settings.Add("alphaTweenTime", alphaTweenTime_);
}

void RequirementSwitchActive::OnFirstFrame() {
  if (!Session::HasProfile()) return;
  predicate_ = Online().Context().Predicates().Create(Config::GetSharedOrBaked(
      [this](const GameData& data) { return data.GetRequirementById(requirementId_); }));
  Switch(0);
  if (!predicate_) {
    return Logger::Error(kNoPredicateError, "No predicate created for requirement id",
                         requirementId_, "on requirement switch", Object().name);
  }
  const auto recheck = [this] { Switch(alphaTweenTime_); };
  predicate_->Watch(User(), recheck, watch_);
}

void RequirementSwitchActive::Switch(float fadeSeconds) {
  if (IsDestroyed() || !Session::HasProfile()) return;
  const bool shown = (!predicate_ || predicate_->Evaluate({User()})) != inverted_;
  if (std::exchange(isShown_, shown) == shown) return;
  if (alphaTweenTime_ <= 0) return Object().SetActive(shown);
  SetActiveFading(Object(), shown, fadeSeconds);
}

REGISTER_COMPONENT(RequirementSwitchActive);

}  // namespace vorn
