/*
 * Registers the concrete tweeners as components, so that a template can name them.
 */
#include "engine/tweens/tweeners.h"

namespace vorn {

REGISTER_COMPONENT(TweenPosition);
REGISTER_COMPONENT(TweenScale);
REGISTER_COMPONENT(TweenRotation);
REGISTER_COMPONENT(TweenRotationQuat);
REGISTER_COMPONENT(TweenAlpha);
REGISTER_COMPONENT(TweenFieldOfView);

}  // namespace vorn
