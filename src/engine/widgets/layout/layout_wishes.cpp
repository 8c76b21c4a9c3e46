/*
 * Gives each wish a setting of the same name, so a new field must be added here before it can be
 * set.
 */
#include "engine/widgets/layout/layout_wishes.h"

#include "engine/templates/settings.h"

namespace vorn {

void LayoutWishes::Declare(Settings& settings) {
  settings.Add("place", place);
  settings.Add("margin", margin);
  settings.Add("grow", grow);
  settings.Add("alignSelf", alignSelf);
  settings.Add("minWidth", minWidth);
  settings.Add("maxWidth", maxWidth);
  settings.Add("minHeight", minHeight);
  settings.Add("maxHeight", maxHeight);
}

}  // namespace vorn
