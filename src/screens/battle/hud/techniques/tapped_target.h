// What a pixel means while a technique is aimed. Players tap what they see, which stands up from the
// ground that lies under the pixel.
#pragma once

#include "foundation/math/vector2.h"
#include "foundation/math/vector3.h"

namespace vorn {

class TechniqueTapController;
class TileEntity;
class Widget;

// Whom the aimed technique could hit, as seen there. Null for none.
const TileEntity* FindTargetInSight(const TechniqueTapController& aim, Vector2 pixel);
// Where it goes for a tap there, which has hit that ground [tiles].
Vector3 AimedGround(const TechniqueTapController& aim, Vector2 pixel, Vector3 tapped);
// Whether the widget hides the target or the mark over it.
bool IsBehind(const TileEntity& target, const Widget& widget);

}  // namespace vorn
