/*
 * Decides whether the building that the player has selected fits the selector of a scripted step.
 * Both sides are selectors, but they play different parts: what the wanted one leaves open is not
 * tested, while the actual one has to supply whatever is asked for.
 */
#include "config/operations/client_context.h"

#include "foundation/logging/logger.h"
#include "records/config/entity.h"
#include "records/record.h"

namespace vorn {
namespace {

std::string ToText(const config::BuildingSelector* selector) {
  return selector ? veskel::ToJson(*selector) : "null";
}

// Only the wanted side can waive the test: an actual DontCare fails against a wanted True.
bool Matches(config::BooleanOrDontCare wanted, config::BooleanOrDontCare actual) {
  return wanted == config::BooleanOrDontCare::DontCare || wanted == actual;
}

bool Matches(const config::BuildingSelector& wanted, const config::BuildingSelector& actual) {
  if (wanted.upgradePath() && wanted.upgradePath_id != actual.upgradePath_id) return false;
  if (!Matches(wanted.underConstruction, actual.underConstruction)) return false;
  if (!Matches(wanted.readyToFinish, actual.readyToFinish)) return false;
  if (!wanted.levelRange) return true;
  // The actual range must lie wholly inside the wanted one: 3 to 5 admits 4 to 4 but not 4 to 6.
  return actual.levelRange && actual.levelRange->min >= wanted.levelRange->min &&
         actual.levelRange->max <= wanted.levelRange->max;
}

}  // namespace

bool MatchesClientContext(const config::BuildingSelector* selector,
                          const config::BuildingSelector* clientContextSelector) {
  Logger::InfoCh(LogChannels::Actions, "Testing selector", ToText(selector),
                 "against client context", ToText(clientContextSelector));
  // If either is null, the pointers are equal only when both are.
  if (!selector || !clientContextSelector) return selector == clientContextSelector;
  return Matches(*selector, *clientContextSelector);
}

}  // namespace vorn
