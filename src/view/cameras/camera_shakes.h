// The world's camera shakes as for a building that falls.
#pragma once

#include "records/config/enums.h"

namespace vorn {

void ShakeWorldCamera(config::ScreenShakeScale scale);
void ShakeWorldCamera(float intensityFactor, float timeFactor);  // 1 and 1 are a low shake

}  // namespace vorn
