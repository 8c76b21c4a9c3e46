// Shows and hides an object softly.
#pragma once

namespace vorn {

class SceneObject;

// A fade under way turns round. With 0 s it is at once, and the next one starts from there. An
// object without a widget or a panel gets a widget to fade.
void SetActiveFading(SceneObject& object, bool active, float seconds);

}  // namespace vorn
