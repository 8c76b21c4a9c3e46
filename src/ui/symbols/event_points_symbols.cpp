/*
 * Shows event points in two ways: as an icon with an amount, and as an icon with the name of the
 * points. An amount goes into number_, whose drawing callback writes the number it shows at that
 * moment, so a count runs through the label. With auto the user's points are followed from the
 * first frame on.
 */
#include "ui/symbols/event_points_symbols.h"

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/number_text.h"
#include "model/events/points_event_config.h"
#include "model/events/user_event_points.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/resource_looks.h"

namespace vorn {

// ---- EventPointsAmountSymbol ----

void EventPointsAmountSymbol::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("icon", icon_);
  settings.Add("amountLabel", amountLabel_);
  settings.Add("auto", auto_);
}

void EventPointsAmountSymbol::SetAmount(int32_t amount, Animated animated) {
  if (animated == Animated::kNo) return number_.Set(amount);
  number_.CountTo(amount, Data().UIConfig().resourceAnimation);
}

void EventPointsAmountSymbol::OnEnabled() {
  // Without a session the icon stays as the template has it; the amount is drawn all the same.
  if (Session::Find()) ShowResourceIcon(icon_, config::ResourceType::EventPoints);
  Draw();
}

void EventPointsAmountSymbol::OnFirstFrame() {
  if (!auto_ || !Session::HasProfile()) return;
  UserEventPoints& points = User().EventPoints();
  // The number sent along is not used: the one to display is asked for anew.
  Listen(points.changed,
         [this, &points](int32_t) { SetAmount(points.EventPointsRaidDisplay(), Animated::kYes); });
  // The first amount is set at once, later ones are counted to.
  SetAmount(points.EventPointsRaidDisplay());
}

void EventPointsAmountSymbol::Draw() {
  PopulateUtil::Activate(amountLabel_, AddCommasToNumber(number_.Shown()));
}

REGISTER_COMPONENT(EventPointsAmountSymbol);

// ---- EventPointsDetail ----

void EventPointsDetail::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("icon", icon_);
  settings.Add("nameLabel", nameLabel_);
}

void EventPointsDetail::OnFirstFrame() {
  if (!Session::Find()) return;
  // The last battle of an event may end after it.
  const auto* event = Online().Context().PointsEvents().GetCurrentVisiblePointsEvent();
  if (!event || !event->pointsVisual) return;
  ShowEventPointsIcon(icon_, event);
  PopulateUtil::Tran(nameLabel_, event->pointsVisual->name);
}

REGISTER_COMPONENT(EventPointsDetail);

}  // namespace vorn
